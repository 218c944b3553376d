/*
 * Runs the sign-in, account and profile endpoints over HTTP against one running service. The tests
 * share that service and its data, so accounts and codes made by one are still there for the next.
 * Most of the device flow is played from both sides: the test polls as the computer and also posts
 * the form that a person would send from the page.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'

let service: ServiceForTests
beforeAll(async () => {
  service = await serviceForTests()
})
afterAll(() => service.stop())

test('a device code waits, is approved on its page, and then gives a token that works', async () => {
  // The client name carries markup so that the page can be checked for showing it as text, not as
  // a tag.
  const { body: code } = await service.call('POST', '/auth/device/code', { body: { clientName: '<b>Desk</b>' } })
  const poll = async () =>
    (await service.call('POST', '/auth/device/token', { body: { deviceCode: code.deviceCode } })).body
  expect(await poll()).toEqual({ status: 'pending', interval: code.interval })

  const page = await (await fetch(code.verificationUriComplete)).text()
  expect(page).toContain(code.userCode)
  expect(page).not.toContain('<b>Desk</b>')
  // Picks the value of the form control that stands directly before Robin Player's picture and
  // name, which is the account id the page expects back.
  const robin = /value="([^"]+)"[^>]*>\s*<img[^>]*>\s*<span><b>Robin Player/.exec(page)?.[1]
  const approve = new URLSearchParams({ code: code.userCode, account: robin! })
  expect(await (await fetch(code.verificationUri, { method: 'POST', body: approve })).text()).toContain('Robin Player')

  // This poll uses the code up: it yields the token, and the same request two lines on answers
  // expired.
  const { access_token: token } = await poll()
  expect(await service.get('/account/profile', {}, token)).toMatchObject({ name: 'Robin Player', type: 'USER' })
  expect(await poll()).toEqual({ status: 'expired' })
})

test('the sign-in page leads back into accounts made here, and into one with a password only with that', async () => {
  const owner = { name: 'Owner', email: 'owner@example.org', password: 'long enough' }
  const { body: session } = await service.call('POST', '/account/create', { body: owner })
  const { id } = await service.get('/account/profile', {}, session.access_token)
  // Runs a whole device sign-in with the given form fields and returns the profile it leads to, or
  // undefined when the page did not approve the code and the poll brought no token.
  const playerAfter = async (choice: Record<string, string>) => {
    const { body: code } = await service.call('POST', '/auth/device/code', { body: { clientName: 'Desk' } })
    const body = new URLSearchParams({ code: code.userCode, ...choice })
    await fetch(code.verificationUri, { method: 'POST', body })
    const { body: answer } = await service.call('POST', '/auth/device/token', { body: { deviceCode: code.deviceCode } })
    return answer.access_token && (await service.get('/account/profile', {}, answer.access_token))
  }
  // The owner has a password, so choosing the account by its id alone must not approve the code.
  expect(await playerAfter({ account: id })).toBeUndefined()
  const login = { account: 'password', identifier: owner.email }
  expect(await playerAfter({ ...login, password: 'a guess' })).toBeUndefined()
  expect(await playerAfter({ ...login, password: owner.password })).toMatchObject({ id })
  // Guest is made on the page without a password, which is why its id alone is enough to return to
  // it on the next line.
  const made = await playerAfter({ account: 'new', name: 'Guest' })
  expect(await playerAfter({ account: made.id })).toMatchObject({ id: made.id, name: 'Guest' })
})

// Each row is one request and the status it must get. An unknown device code is no error: polling
// answers normally with the status expired, hence 201.
test.each([
  { case: 'no token', method: 'GET', path: '/account/profile', token: 'null', status: 401 },
  { case: 'a wrong password', method: 'POST', path: '/account/login', token: 'null', status: 400 },
  { case: 'an unknown device code', method: 'POST', path: '/auth/device/token', token: 'null', status: 201 },
  {
    case: 'a file of another account',
    method: 'GET',
    path: '/account/file-data/someone',
    token: 'dev-new',
    status: 404,
  },
  { case: 'refused credentials', method: 'PUT', path: '/account/update', token: 'dev-new', status: 400 },
])('$case answers $status', async ({ method, path, token, status }) => {
  // One body serves all the rows; each endpoint reads only its own fields, such as identifier and
  // password for the login or raUsername and raPassword for the update.
  const body = { identifier: 'player@vantor.example', password: 'guess', raUsername: 'demo', raPassword: 'guess' }
  const answer = await service.call(method, path, { token, body })
  expect(answer.status).toBe(status)
  if (status >= 400) expect(answer.body).toMatchObject({ statusCode: status, error: expect.any(String) })
})

// The three fields each break one rule, and the matched list must have exactly three entries: no
// name, an email without @, and a password of 5 characters where 8 are needed.
test('a refused sign-up lists its reasons, and no password is ever shown', async () => {
  const body = { name: '', email: 'nobody', password: 'short' }
  const refused = await service.call('POST', '/account/create', { body })
  expect(refused).toMatchObject({
    status: 400,
    body: { message: [expect.any(String), expect.any(String), expect.any(String)] },
  })
  const calls = await service.get('/_test/requests')
  // The pattern hits any logged password that does not begin with three asterisks, so one unmasked
  // value among the recorded calls fails the test.
  expect(JSON.stringify(calls)).not.toMatch(/"password":"(?!\*\*\*)/)
})

// The first bytes are written as latin1 because \x89 has to stay a single byte; as UTF-8 it would
// become two.
test('a picture that is sent becomes the face of the profile, byte for byte', async () => {
  // Line breaks and dashes inside the picture look like the borders between the parts of the upload.
  const bytes = Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    Buffer.from('\r\n--\r\n------\r\n\r\n'),
    Buffer.alloc(999, 7),
  ])
  const body = new FormData()
  body.set('file', new Blob([bytes], { type: 'image/png' }), 'me.png')
  const { body: answer } = await service.call('POST', '/account/profile/avatar', { body })
  // The avatar answer and the profile must give the same address, and fetching it must return the
  // very bytes that were sent.
  expect((await service.get('/account/profile')).thumb).toBe(answer.thumb)
  expect(Buffer.from(await (await fetch(answer.thumb)).arrayBuffer()).equals(bytes)).toBe(true)
})

// Sending 1.0.0 twice and then 1.1.0 leaves one change to announce. The first read reports it and
// the second no longer does, so the two reads must run one after the other.
test('release notes are announced once after the version has changed', async () => {
  const isNew = async () => (await service.get('/account/apps')).results[0].isNew
  for (const version of ['1.0.0', '1.0.0', '1.1.0']) await service.call('PUT', '/account/apps', { body: { version } })
  expect([await isNew(), await isNew()]).toEqual([true, false])
})
