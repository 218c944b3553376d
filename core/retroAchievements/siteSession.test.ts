import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { loggerGet } from '../system/LoggerApi'
import { raWebLoginAndAchievementDelete } from './siteSession'

interface Answer {
  status?: number
  headers?: Record<string, string | string[]>
  body?: string
}

/** A small site that lets in whoever sends its form's token and the right password, both with its cookie. */
const siteAnswers: Record<string, (request: IncomingMessage, form: URLSearchParams) => Answer> = {
  'GET /login': () => ({
    headers: { 'Set-Cookie': ['seen=1; Path=/', 'nonsense'] },
    body: '<form><input value="form token" type="hidden" NAME="_token"><input name="username"></form>',
  }),
  'POST /login': ({ headers }, form) => {
    const isRight = headers.cookie === 'seen=1' && String(form) === '_token=form+token&username=ada&password=se%26cret'
    const cookies = ['Site_Session=s1; HttpOnly', 'XSRF-TOKEN=a%3Db; Path=/', 'seen=2']
    if (isRight) return { status: 302, headers: { Location: 'home', 'Set-Cookie': cookies } }
    return { status: 422, body: `<meta name="csrf-token" content="new token"><p>No ${form.get('password')}, ada` }
  },
  'GET /home': () => ({ headers: { 'Set-Cookie': 'XSRF-TOKEN=c%3Dd' } }),
  'DELETE /internal-api/user/achievement/7': ({ headers }) => {
    const isRight = headers.cookie === 'seen=2; Site_Session=s1; XSRF-TOKEN=c%3Dd' && headers['x-xsrf-token'] === 'c=d'
    return { status: isRight ? 200 : 419, body: '{"deleted":true}' }
  },
}

let answers = siteAnswers
let calls: string[] = []
const server = createServer(async (request, response) => {
  const call = `${request.method} ${request.url}`
  calls.push(call)
  const { status = 200, headers = {}, body = '' } = answers[call](request, new URLSearchParams(await text(request)))
  response.writeHead(status, headers).end(body)
})
const logger = loggerGet()

beforeAll(() => new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve)))
beforeEach(() => {
  answers = siteAnswers
  calls = []
})
afterEach(() => vi.restoreAllMocks())
afterAll(() => server.close())

const portGet = () => (server.address() as AddressInfo).port
const unlockDelete = (password = 'se&cret', achievementId = 7) =>
  raWebLoginAndAchievementDelete({ username: 'ada', password, achievementId }, `http://127.0.0.1:${portGet()}`)

test('an unlock is deleted in a session of its own', async () => {
  expect(await unlockDelete()).toEqual({ ok: true, status: 200, data: { deleted: true } })
  expect(calls).toEqual(['GET /login', 'POST /login', 'GET /home', 'DELETE /internal-api/user/achievement/7'])
})

test.each<[string, string, Answer, object]>([
  ['GET /login', 'blocks', { status: 503 }, { status: 503, loginError: expect.stringContaining('blocked') }],
  ['GET /login', 'fails', { status: 500 }, { status: 500, loginError: 'GET /login failed: HTTP 500' }],
  [
    'GET /login',
    'has no token',
    { status: 302, body: 'x' },
    { status: 0, loginError: expect.stringContaining('CSRF') },
  ],
  [
    'POST /login',
    'gives no script token',
    { headers: { 'Set-Cookie': 'session=1' } },
    { status: 0, loginError: expect.stringContaining('XSRF-TOKEN') },
  ],
  ['DELETE /internal-api/user/achievement/7', 'says nothing', { status: 404 }, { status: 404, error: 'HTTP 404' }],
  [
    'DELETE /internal-api/user/achievement/7',
    'refuses',
    { status: 403, body: '{"message":"no"}' },
    { status: 403, error: '{"message":"no"}' },
  ],
])('when %s %s, the answer says so and nothing more is asked', async (call, _what, answer, expected) => {
  answers = { ...siteAnswers, [call]: () => answer }
  expect(await unlockDelete()).toEqual({ ok: false, ...expected })
  expect(calls.at(-1)).toBe(call)
})

test('the session never follows a redirect to another origin', async () => {
  const headers = { Location: `http://localhost:${portGet()}/home`, 'Set-Cookie': 'session=1' }
  answers = { ...siteAnswers, 'POST /login': () => ({ status: 302, headers }) }
  expect(await unlockDelete()).toMatchObject({ ok: false, status: 302, loginError: expect.stringContaining('another') })
  expect(calls).toEqual(['GET /login', 'POST /login'])
})

test('a failed sign-in is logged without what is secret', async () => {
  const warn = vi.spyOn(logger, 'warn')
  expect(await unlockDelete('typo')).toMatchObject({ ok: false, status: 422 })
  expect(warn.mock.calls).toEqual([
    ['[raWebInternal] login may have failed; no session cookie. status=422 body=No …, ada'],
  ])
})

test('an id that would lead to another address is refused before anything is asked', async () => {
  await expect(unlockDelete('se&cret', '../9' as never)).rejects.toThrow('is no achievement id')
  expect(calls).toEqual([])
})
