import { hostname } from 'node:os'
import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { isServiceFailure, SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
import { loggerGet } from '../system/LoggerApi'
import { RecordingService } from './testing/recordingService'

const service = new RecordingService()
const events: unknown[][] = []
beforeAll(() => service.start())
beforeEach(() => {
  vi.restoreAllMocks()
  service.reset()
  events.length = 0
  service.base.setMainWindow({ isDestroyed: false, eventSend: (...values) => void events.push(values) })
})
afterAll(() => service.stop())

const own = { computerName: 'den', os: 'LINUX' }

test('every verb says who is asking, and a record made for another system keeps its name', async () => {
  const { base } = service
  const record = { os: 'WEB', computerName: 'other', list: [{ a: 1 }], none: null }
  const sent = { ...record, computerName: 'den' }
  await base._apiGet('/a', record)
  await base._apiGet('/a', { os: '' })
  await base._apiPost('/a', record)
  await base._apiPut('/a')
  await base._apiPatch('/a', record)
  await base._apiDelete('/a', record)
  expect(service.calls.map(({ call, query, body }) => [call, query, body])).toEqual([
    ['GET /a', { os: 'WEB', computerName: 'den', list: '[{"a":1}]' }, undefined],
    ['GET /a', own, undefined],
    ['POST /a', undefined, sent],
    ['PUT /a', undefined, own],
    ['PATCH /a', { computerName: 'den', os: 'WEB' }, record],
    ['DELETE /a', undefined, sent],
  ])
})

test.each([
  ['PUT', 'reset', 4],
  ['PUT', 'closed', 4],
  ['PUT', 'slow', 1],
  // A POST is not repeated, because the service may have made its record already.
  ['POST', 'reset', 1],
  ['POST', 'closed', 1],
  // A PUT that switches something is not repeated: arriving twice, it would undo itself.
  ['PUT', 'reset', 1, { isRepeatable: false }],
] as const)('a %s whose connection is %s is sent %i times, then counts as failed', async (...example) => {
  const [verb, kind, attempts, options = {}] = example
  const errorLog = vi.spyOn(loggerGet(), 'error')
  service.answerBy((_, request) => {
    if (kind === 'reset') request.socket.resetAndDestroy()
    if (kind === 'closed') request.socket.destroy()
  })
  const timeoutMs = kind === 'slow' ? 200 : undefined
  const answer = await service.base._apiCall({ path: '/a', verb, body: {}, timeoutMs, ...options })
  expect(answer).toEqual({ message: 'An error occurred', error: true })
  expect(service.calls).toHaveLength(attempts)
  expect(errorLog).toHaveBeenCalledOnce()
  expect(errorLog.mock.lastCall?.[0]).toMatch(
    new RegExp(`^API call error: .+ ${verb} http.+/a status=n/a params=null response=null$`),
  )
})

test('a player waits once for a silent service to read from, and as long as needed for what it is sent', async () => {
  const { base } = service
  service.answerBy((response, { method }) => {
    if (method === 'POST') setTimeout(() => response.end('{"ok":1}'), 300)
  })
  const answers = await base.readsLimit(() => Promise.all([base._apiGet('/a'), base._apiPost('/a')]), 100)
  expect(answers).toEqual([{ message: 'An error occurred', error: true }, { ok: 1 }])

  // For a minute after a wait in vain, the player does not wait for the service again, until it answers.
  const begun = performance.now()
  await base.readsLimit(() => base._apiGet('/a'), 60_000)
  expect(performance.now() - begun).toBeLessThan(5000)
  expect(base.waitGet(60_000, 'UPLOAD')).toBeLessThan(1000)
  service.answerWith({})
  await base._apiGet('/a')
  expect(base.waitGet(60_000)).toBe(60_000)
  base.silenceNote('UPLOAD')
  expect(base.waitGet(60_000)).toBe(60_000)
  expect(base.waitGet(60_000, 'UPLOAD')).toBeLessThan(1000)
})

test('background work gives up on a silent service, but not while an answer still comes in', async () => {
  const { base } = service
  service.answerBy(async (response, { url }) => {
    response.flushHeaders()
    if (url?.startsWith('/silent')) return
    for (const piece of ['[1', ',2', ',3', ']']) {
      await delay(900)
      response.write(piece)
    }
    response.end()
  })
  // Timers of `fetch` are up to a second late.
  const limits = { read: 2000, readAgain: 100, write: 2000, writeAgain: 2000 }
  const failureMs = async (call: () => Promise<unknown>) => {
    const begun = performance.now()
    expect(await base.jobRun(call, limits)).toBe(SERVICE_FAILURE_FALLBACK)
    return performance.now() - begun
  }
  const slow = base.jobRun(() => base._apiPost('/slow'), limits)
  const researched = base.jobRun(() => base._apiPost('/slow', {}, false, 2000), { ...limits, write: 100 })
  const times = await Promise.all([failureMs(() => base._apiGet('/silent')), failureMs(() => base._apiPut('/silent'))])
  expect(Math.min(...times)).toBeGreaterThan(1900)
  expect(await failureMs(() => base._apiGet('/silent'))).toBeLessThan(1900)
  expect(await Promise.all([slow, researched])).toEqual([
    [1, 2, 3],
    [1, 2, 3],
  ])
  expect(service.calls.filter(({ call }) => call === 'PUT /silent')).toHaveLength(1)
})

test('a long list is sent in pieces, so that a slow line does not count as silence', async () => {
  const sent = vi.spyOn(globalThis, 'fetch')
  const list = Array.from({ length: 20_000 }, () => 'Pokémon')
  await service.base._apiPost('/a', { list })
  const body = sent.mock.lastCall![1]!.body as Blob
  for await (const { length } of body.stream()) expect(length).toBeLessThan(200_000)
  expect(JSON.parse(await body.text()).list).toEqual(list)
})

const later = (seconds: number) => new Date(Date.parse('2020-01-01') + 1000 * seconds).toUTCString()

interface CallTooMany {
  answer: string
  headers?: Record<string, string>
  verb?: 'GET' | 'POST'
  isRepeatable?: boolean
  status?: number
  /** Null for work that nobody waits for. */
  limitMs?: number | null
  isSignedOut?: boolean
}

test.each<CallTooMany>([
  { answer: 'repeated' },
  { answer: 'repeated, whatever the clocks say', headers: { Date: later(0), 'Retry-After': later(1) } },
  { answer: 'repeated when it makes its record only once', verb: 'POST', isRepeatable: true },
  { answer: 'repeated when a job sends something', verb: 'POST', limitMs: null },
  { answer: 'refused when a job sends a save', verb: 'POST' },
  { answer: 'refused when that takes an hour', headers: { 'Retry-After': '3600' } },
  { answer: 'refused when the player waits for something else', limitMs: 1500, headers: { 'Retry-After': '1' } },
  { answer: 'refused when another player has signed in', isSignedOut: true },
  { answer: 'repeated when the service starts anew and says how long', status: 503, headers: { 'Retry-After': '1' } },
  { answer: 'refused when it only starts anew', status: 503 },
  {
    answer: 'refused when it starts anew and may have made the record',
    status: 503,
    headers: { 'Retry-After': '1' },
    verb: 'POST',
    limitMs: null,
  },
])('a call too many is $answer', async ({ answer: expected, status = 429, ...example }) => {
  const { headers, limitMs = 60_000, isSignedOut, ...request } = example
  const { base } = service
  service.answerBy((response) => {
    if (service.calls.length > 1) return response.end('{"ok":1}')
    if (isSignedOut) setTimeout(() => Object.assign(service.stored, { TOKEN: 'of another player' }), 100)
    response.writeHead(status, headers).end('{"message":"Later"}')
  })
  const call = () => base._apiCall({ path: '/a', ...request })
  const answer = await base.jobRun(() => (limitMs ? base.readsLimit(call, limitMs) : call()))
  const isRepeated = expected.startsWith('repeated')
  expect(answer).toEqual(isRepeated ? { ok: 1 } : expect.objectContaining({ statusCode: status }))
  expect(service.calls).toHaveLength(isRepeated ? 2 : 1)
})

test('a POST that never reached the service is sent again', async () => {
  const cause = Object.assign(new Error('getaddrinfo EAI_AGAIN'), { code: 'EAI_AGAIN', syscall: 'getaddrinfo' })
  vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('fetch failed', { cause }))
  service.answerWith({ id: 'new' })
  expect(await service.base._apiPost('/a')).toEqual({ id: 'new' })
  expect(service.calls).toHaveLength(1)
})

test('a POST that makes a record only once is sent again when its answer was lost', async () => {
  service.answerBy((response, request) => {
    if (service.calls.length === 1) request.socket.resetAndDestroy()
    else response.end('{"id":"known"}')
  })
  expect(await service.base._apiPost('/a', {}, true)).toEqual({ id: 'known' })
})

test('a deletion whose answer was lost is done, and one of a record that never existed is refused', async () => {
  const missing = { statusCode: 404, message: 'Not found' }
  service.answerBy((response, request) => {
    if (service.calls.length === 1) request.socket.resetAndDestroy()
    else response.writeHead(404).end(JSON.stringify(missing))
  })
  expect(await service.base._apiDelete('/a')).toEqual({})
  expect(await service.base._apiDelete('/a')).toEqual(missing)
})

test('a lost connection is made good by the next attempt, with the token of that moment', async () => {
  service.answerBy((response, request) => {
    service.stored.TOKEN = 'newer'
    if (service.calls.length === 1) request.socket.resetAndDestroy()
    else response.end('{"ok":1}')
  })
  expect(await service.base._apiGet('/a')).toEqual({ ok: 1 })
  expect(service.calls.map(({ authorization }) => authorization)).toEqual(['Bearer secret', 'Bearer newer'])
})

test('an expired session is told once, and only to a window that stands', async () => {
  const expired = { statusCode: 401, message: 'Session expired' }
  service.stored = {}
  service.answerWith({ statusCode: 401, message: 'Unauthorized' }, 401)
  expect(await service.base._apiGet('/a')).toEqual(expired)
  expect(service.calls.map(({ authorization }) => authorization)).toEqual(['Bearer null'])
  expect(events).toEqual([['auth-error', expired]])
  service.answerBy((response) => {
    service.stored.TOKEN = 'newer'
    response.writeHead(401).end('{"statusCode":401}')
  })
  expect(await service.base._apiGet('/a')).toEqual(expired)
  expect(events).toHaveLength(1)
  service.base.setMainWindow({ isDestroyed: true, eventSend: () => expect.unreachable() })
  expect(await service.base._apiGet('/a')).toEqual(expired)
})

test('work goes on in the name of the player who began it, and its refusal ends no later session', async () => {
  const asBegun = service.base.sessionHold()
  service.stored.TOKEN = 'of another player'
  service.answerWith({ statusCode: 401 }, 401)
  expect(await asBegun(() => service.base._apiGet('/a'))).toMatchObject({ statusCode: 401 })
  expect(service.calls.map(({ authorization }) => authorization)).toEqual(['Bearer secret'])
  expect(events).toEqual([])
})

test.each([
  [500, 'its own words', { statusCode: 400, message: ['a'] }, { statusCode: 400, message: ['a'] }],
  [500, 'no body', '', { message: 'An error occurred', error: true }],
  [
    413,
    'a page of text',
    '<html>Too large</html>',
    { statusCode: 413, message: expect.stringContaining('unexpected') },
  ],
  [500, 'a record without a status', { reason: 'x' }, { statusCode: 500, reason: 'x' }],
  [502, 'the words of a catalogue', { statusCode: 502, message: 'No such game' }, { message: 'No such game' }],
])('a %i with %s is a refusal', async (status, _, body, expected) => {
  service.answerWith(body, status)
  const answer = await service.base._apiGet('/a')
  expect(answer).toMatchObject(expected)
  expect(isServiceFailure(answer)).toBe(true)
})

test.each([
  [502, { message: 'Bad gateway' }],
  [503, { statusCode: 503, message: 'Service Unavailable' }],
  [504, ''],
  [522, '<html>The server does not answer</html>'],
  [404, '404 page not found'],
  [404, { message: 'Not Found' }],
])('a gateway that answers %i with %j says that the service is away', async (status, body) => {
  service.answerWith(body, status)
  // Sent again, a POST could make a second record.
  expect(await service.base._apiPost('/a')).toEqual({ ...SERVICE_FAILURE_FALLBACK, statusCode: 503 })
  expect(service.calls).toHaveLength(1)
})

test('the sign-in page of a network stands for no answer of the service', async () => {
  service.answerWith('\n<!doctype html><title>Welcome to the hotel</title>')
  const answers = [
    service.base._apiGet('/a'),
    service.base._apiPost('/a'),
    service.base.logsUpload(new Uint8Array([1])),
  ]
  for (const answer of await Promise.all(answers)) expect(answer).toEqual(SERVICE_FAILURE_FALLBACK)
  service.answerWith('plain words')
  expect(await service.base._apiGet('/a')).toBe('plain words')
})

test('a long refusal is cut in the log', async () => {
  const errorLog = vi.spyOn(loggerGet(), 'error')
  service.answerWith({ statusCode: 404, message: 'x'.repeat(2000) }, 404)
  await service.base._apiGet('/a', { b: 1 })
  const shown = `{"statusCode":404,"message":"${'x'.repeat(471)}…`
  expect(errorLog.mock.lastCall?.[0]).toContain(
    `status=404 params={"b":1,"computerName":"den","os":"LINUX"} response=${shown}`,
  )
})

test('logs are uploaded as a file, and a refusal comes back', async () => {
  const bytes = new Uint8Array([1, 2, 3])
  service.answerWith({ url: 'x' })
  expect(await service.base.logsUpload(bytes)).toEqual({ url: 'x' })
  expect(service.calls[0]).toMatchObject({ call: 'POST /account/logs-upload', authorization: 'Bearer secret' })
  expect(service.calls[0].body).toContain('name="file"; filename="logs.gz"')
  service.answerWith('no json', 413)
  expect(await service.base.logsUpload(bytes)).toEqual({ statusCode: 413, message: 'Payload Too Large' })
})

test('the computer keeps its host name', async () => {
  await service.base.init()
  expect(service.base.computerName).toBe(hostname().trim())
})
