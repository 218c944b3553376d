/*
 * Drives the achievement endpoints over HTTP against one running service: lookups, a player's
 * progress, unlocks sent by a core, imported hub and event pages, and the site's own login. The
 * service starts once and its store is shared, so what one test unlocks or imports is still there
 * for the later ones. Queries go through one helper that signs in as dev-player unless told
 * otherwise, while core and site calls are sent to the bare origin. The unlock tests compare the
 * answers of the same query before and after the change.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'

let service: ServiceForTests
beforeAll(async () => {
  service = await serviceForTests()
})
afterAll(() => service.stop())

const demo = { raUsername: 'Demo' }
const get = (path: string, query = {}, token = 'dev-player') => service.get(`/retro-achievements/${path}`, query, token)

/** As a running core calls the site. */
async function core(fields: Record<string, string>) {
  const response = await fetch(`${service.origin}/dorequest.php`, { method: 'POST', body: new URLSearchParams(fields) })
  return (await response.json()) as { Token: string; HardcoreUnlocks: object[] }
}

test('a file of the library is found by its hash, and its game by number', async () => {
  const { data } = await service.get('/account/files', { systemCode: 'NES', title: 'Metroid', limit: 1 }, 'dev-player')
  // The digest leaves out the first 16 bytes of the file; over the whole file it would be a
  // different hash.
  const hash = createHash('md5').update(readFileSync(data[0].path).subarray(16)).digest('hex')
  // A hex digest is in lower case, so sending capitals checks that the lookup does not depend on
  // case.
  const found = await get('hash-lookup', { hash: hash.toUpperCase() })
  expect(found).toMatchObject({ raGameId: 1487, pendingHydration: false, raGame: { gameId: data[0].gameId } })
  expect(await get('game-lookup', { raGameId: 1487 })).toEqual(found)
  expect(await get('hash-lookup', { hash: 'unknown' })).toMatchObject({ raGame: null, achievements: [] })
})

test('progress is whole over its pages, and nobody else’s', async () => {
  const all = await get('user-completion-progress', { ...demo, o: 0, c: 500 })
  // Four pages of 60 reach 240 entries. If the player's list grew beyond that, the comparison
  // would fail.
  const pages = await Promise.all([0, 60, 120, 180].map((o) => get('user-completion-progress', { ...demo, o, c: 60 })))
  expect(pages.flatMap((page) => page.results)).toEqual(all.results)
  const awards = new Set(all.results.map((entry: { highestAwardKind: string }) => entry.highestAwardKind))
  // Comparing sets demands that each of the five values, null included, occurs at least once and
  // no other does.
  expect(awards).toEqual(new Set(['mastered', 'completed', 'beaten-hardcore', 'beaten-softcore', null]))
  expect(await get('user-completion-progress', { raUsername: 'nobody' })).toEqual({ results: [], total: 0 })
  expect(await get('user-recent-achievements', { raUsername: 'nobody', recentMinutes: 9999 })).toEqual([])
})

test('an achievement earned in a core counts in grid, recent list and the player’s own achievements', async () => {
  expect(await core({ r: 'login2', u: 'demo', p: 'wrong' })).toMatchObject({ Success: false, Status: 401 })
  const { Token: t } = await core({ r: 'login2', u: 'demo', p: 'demo-key' })
  const [game] = (await get('user-completion-progress', { ...demo, c: 1 })).results
  const grid = () => get('user-game-achievement-grid', { ...demo, raGameId: game.gameId })
  const before = await grid()
  // Awarding one that is already earned could not raise the count below, so one without a date is
  // picked.
  const wanted = before.achievements.find((achievement: { dateEarned: string }) => !achievement.dateEarned)
  const a = String(wanted.id)
  // The forged call goes first: the count of exactly one more below then also shows that it earned
  // nothing.
  expect(await core({ r: 'awardachievement', u: 'demo', t: 'forged', a, h: '1' })).toMatchObject({ Success: false })
  expect(await core({ r: 'awardachievement', u: 'demo', t, a, h: '1' })).toMatchObject({ Success: true })

  expect((await grid()).numAwardedToUser).toBe(before.numAwardedToUser + 1)
  const { HardcoreUnlocks } = await core({ r: 'startsession', u: 'demo', t, g: String(game.gameId) })
  expect(HardcoreUnlocks).toContainEqual({ ID: wanted.id, When: expect.any(Number) })
  // toMatchObject compares the length of arrays, too, so nothing else may have been earned in the
  // last five minutes.
  expect(await get('user-recent-achievements', { ...demo, recentMinutes: 5 })).toMatchObject([{ title: wanted.title }])
  // Run twice because the second run must not list the same unlock again.
  for (let i = 0; i < 2; i++)
    await service.call('POST', '/retro-achievements/sync-user-achievements', { body: demo, token: 'dev-player' })
  const { items } = await service.get('/account/achievements/recent', { days: 7, limit: 50 }, 'dev-player')
  expect(items.filter((item: { title: string }) => item.title === wanted.title)).toHaveLength(1)
})

test('an imported page fills the hub for everybody; another page or an empty one changes nothing', async () => {
  const [hub, event] = await get('desktop-import/pages')
  // Just the path of the listed address is used, so the page is fetched from the test service.
  const html = await (await fetch(`${service.origin}${new URL(hub.url).pathname}`)).text()
  const send = (page: typeof hub, sourceUrl: string, text: string) =>
    service.call('POST', `/retro-achievements/desktop-import/pages/${page.key}`, { body: { sourceUrl, html: text } })
  const before = await get('weekly-hub')
  // First the right page from a wrong address, then the right address with a page that has no
  // games: either is refused.
  expect((await send(hub, 'https://elsewhere.example/hub/20314', html)).status).toBe(400)
  expect((await send(hub, hub.url, '<a href="/login">Sign in</a>')).status).toBe(400)
  expect(await get('weekly-hub')).toEqual(before)

  // Neither link names a system, so the SNES expected below has to come from the service's own
  // knowledge of game 77.
  const own = '<a class="x" href="https://site.example/game/77"><img></a><a href="/game/77">Super Metroid</a>'
  expect((await send(hub, hub.url, html + own)).body).toEqual({ gameCount: 10 })
  const after = await get('weekly-hub')
  expect(after).toMatchObject({ summary: { hubGameCount: 10 }, hub: { isStale: false }, hasRaCredentials: true })
  expect(after.games.at(-1)).toMatchObject({ raGameId: 77, title: 'Super Metroid', systemCode: 'SNES' })
  // The imported hub is shared by the accounts, but how much of it is in the library is counted
  // for each.
  expect((await get('weekly-hub', {}, 'dev-new')).summary).toEqual({ hubGameCount: 10, inLibraryCount: 0 })

  const eventHtml = await (await fetch(`${service.origin}${new URL(event.url).pathname}`)).text()
  // The address may carry a title and a slash after the listed one and still counts as the same
  // page.
  expect((await send(event, `${event.url}-a-title/`, eventHtml)).body).toEqual({ entryCount: 9 })
  const { groups } = await get('active-events')
  const filled = groups.find((group: { slug: string }) => group.slug === 'aotw-1')
  expect(filled.achievements).toHaveLength(9)
  expect(Date.parse(filled.achievements[0].expiresAt)).toBeGreaterThan(Date.now())
})

test('an unlock is taken back through the site’s own login', async () => {
  // If redirects were followed, the headers read below would be those of the next page, not of the
  // login answer.
  const site = (path: string, init?: RequestInit) => fetch(service.origin + path, { redirect: 'manual', ...init })
  const token = /name="_token" value="([^"]+)"/.exec(await (await site('/login')).text())![1]!
  const signIn = (password: string) =>
    site('/login', { method: 'POST', body: new URLSearchParams({ _token: token, user: 'demo', password }) })
  expect((await signIn('wrong')).headers.get('set-cookie')).toBeNull()
  // A Cookie header takes name and value alone, so the attributes after the first semicolon are
  // cut off.
  const Cookie = (await signIn('demo-key')).headers.get('set-cookie')!.split(';')[0]!
  const progress = () => get('user-game-progress', { ...demo, raGameId: 1487 })
  const [id] = Object.keys((await progress()).unlocks)
  const remove = (headers: Record<string, string>) =>
    site(`/internal-api/user/achievement/${id}`, { method: 'DELETE', headers })
  // The form token without the session cookie is not enough to remove anything.
  expect((await remove({ 'X-Xsrf-Token': token })).status).toBe(401)
  expect((await remove({ Cookie, 'X-Xsrf-Token': token })).status).toBe(200)
  expect((await progress()).unlocks).not.toHaveProperty(id!)
})
