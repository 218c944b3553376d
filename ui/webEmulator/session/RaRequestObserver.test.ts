import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { accountStoresClear } from '../../state/account/accountStores'
import { ipcStandIn } from '../../testing/ipcStandIn'
import {
  onRaAchievementAwarded,
  onRaLogin,
  onRaMediaFetched,
  onRaRefused,
  onRaSessionStart,
  raObserverInstall,
  raObserverUninstall,
} from './RaRequestObserver'

const SITE = 'https://ra.example/dorequest.php'
const siteAnswer = vi.fn(async () => new Response('{"Success":true}'))

let told: unknown[] = []
let subscriptions: (() => void)[] = []
const listen = () => {
  const note = (event: unknown) => void told.push(event)
  subscriptions = [onRaAchievementAwarded, onRaSessionStart, onRaLogin, onRaMediaFetched].map((on) => on(note))
}

beforeEach(() => {
  ipcStandIn()
  vi.stubGlobal('fetch', siteAnswer)
  raObserverInstall()
  listen()
  told = []
})

afterEach(() => {
  for (const end of subscriptions) end()
  raObserverUninstall()
  vi.unstubAllGlobals()
})

const award = { r: 'awardachievement', u: 'demo', a: '123', h: '1' }
const badge = 'https://media.ra.example/Badge'

test.each<{ why: string; url?: string; body?: unknown; status?: number; answer?: object | string; events: unknown[] }>([
  { why: 'an award', body: award, events: [{ raAchievementId: 123, hardcore: true }] },
  { why: 'an award that the site has refused', body: award, status: 500, events: [] },
  { why: 'an award answered by another page', body: award, answer: '<html>', events: [] },
  {
    why: 'an award that the site had already',
    body: award,
    answer: { Success: false, Error: 'User already has it' },
    events: [{ raAchievementId: 123, hardcore: true }],
  },
  { why: 'an award at another site', url: 'https://notra.example/dorequest.php', body: award, events: [] },
  {
    why: 'a refusal with a good HTTP status',
    body: { r: 'startsession', i: '7' },
    answer: { Success: false },
    events: [{ command: 'startsession', raGameId: 7, statusCode: 200, supported: false }],
  },
  {
    why: 'a session that the address asks for',
    url: `${SITE}?r=achievementsets&g=0&game=9`,
    answer: { Success: true },
    events: [{ command: 'achievementsets', raGameId: 9, statusCode: 200, supported: true }],
  },
  {
    why: 'a refused sign-in',
    body: { r: 'login2' },
    status: 401,
    answer: '<html>',
    events: [{ statusCode: 401, success: false }],
  },
  { why: 'a badge', url: `${badge}/123_lock.png`, events: [{ imageUrl: `${badge}/123_lock.png` }] },
  { why: 'the badge of nothing', url: `${badge}/00000_lock.png`, events: [] },
])('$why: told are $events', async ({ url = SITE, body, status = 200, answer = { Success: true }, events }) => {
  const text = typeof answer === 'string' ? answer : JSON.stringify(answer)
  siteAnswer.mockResolvedValueOnce(new Response(text, { status }))
  const response = await fetch(url, { method: 'POST', body: body ? new URLSearchParams(body as never) : undefined })
  expect(told).toEqual(events)
  expect(await response.text()).toBe(text)
})

test.each([
  { status: 401, answer: '<html>', isRefused: true },
  { status: 200, answer: '{"Success":false}', isRefused: true },
  { status: 200, answer: '{"Success":true}', isRefused: false },
  { status: 503, answer: '<html>', isRefused: false },
])('a sign-in answered with $status $answer ends hardcore: $isRefused', async ({ status, answer, isRefused }) => {
  const sign = async () => {
    siteAnswer.mockResolvedValueOnce(new Response(answer, { status }))
    await fetch(SITE, { method: 'POST', body: 'r=login2' })
  }
  await sign()
  const onRefused = vi.fn()
  const end = onRaRefused(onRefused)
  expect(onRefused).not.toHaveBeenCalled()
  await sign()
  end()
  expect(onRefused).toHaveBeenCalledTimes(Number(isRefused))
})

test('what happens before anybody listens is told to the first listener: the last twenty', async () => {
  for (const end of subscriptions) end()
  for (let a = 1; a <= 25; a++) await fetch(SITE, { method: 'POST', body: `r=awardachievement&a=${a}&h=0` })
  listen()
  expect(told).toEqual(Array.from({ length: 20 }, (_, at) => ({ raAchievementId: at + 6, hardcore: false })))
  told = []
  for (const end of subscriptions) end()
  listen()
  expect(told).toEqual([])
})

test('what one player has earned is never told to the next', async () => {
  const award = () => fetch(SITE, { method: 'POST', body: 'r=awardachievement&a=5&h=0' })
  for (const end of subscriptions) end()
  await award()
  const late = award()
  accountStoresClear()
  await late
  listen()
  expect(told).toEqual([])
})

test('one end undoes two beginnings, and leaves alone what somebody else has put there since', () => {
  const observed = fetch
  const { open } = XMLHttpRequest.prototype
  raObserverInstall()
  expect(fetch).toBe(observed)
  const other = vi.fn()
  vi.stubGlobal('fetch', other)
  raObserverUninstall()
  expect(fetch).toBe(other)
  expect(XMLHttpRequest.prototype.open).not.toBe(open)
})
