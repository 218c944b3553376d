/*
 * Runs the achievement, leaderboard and profile endpoints against one service that all tests
 * share. The first test needs an account without unlocks and changes it step by step, so the order
 * of its calls matters. The others only read, and rely on the accounts, games and collections that
 * the service starts with.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type ServiceForTests, serviceForTests } from '../../testing/serviceForTests'

let service: ServiceForTests
beforeAll(async () => {
  // A fixed clock keeps the 7 and 30 day windows over the same records on every run.
  service = await serviceForTests({ now: () => new Date('2026-05-01T12:00:00Z') })
})
afterAll(() => service.stop())

const token = 'dev-player'
const idOf = async (of: string) => (await service.get('/account/profile', {}, of)).id

test('what a player does becomes an unlock, points and a place on the leaderboard', async () => {
  const unlocks = async () => (await service.get('/account/achievements/unlocks')).unlocks
  const rank = async () => (await service.get(`/account/users/${await idOf('dev-new')}/profile`)).rank
  expect([await unlocks(), await rank()]).toEqual([[], null])
  const before = await service.get('/account/achievements')
  // Level 2 starts at 25 * 2 * 1 = 50 points, so an account with none lacks all 50.
  expect(before.progression).toMatchObject({ level: 1, levelTier: 'WHITE BELT', xpTotal: 0, xpToNextLevel: 50 })

  await service.call('POST', '/account/events', { body: { uid: 'library-search', event: 'LIBRARY_SEARCH' } })
  // The second evaluation must add nothing, which the empty rest of the list below confirms.
  for (const _ of [1, 2]) await service.call('POST', '/account/achievements/evaluate')
  const [unlock, ...others] = await unlocks()
  expect([unlock.title, others]).toEqual(['Needle, Haystack', []])
  // Skipping the evaluation shows that the unlock was stored by the calls above, not by this read.
  const { catalog, progression } = await service.get('/account/achievements', { skipStaleEval: 1 })
  expect(catalog.find((item: { id: string }) => item.id === unlock.id)).toMatchObject({
    unlocked: true,
    progressValue: 1,
  })
  expect(progression).toMatchObject({ xpTotal: unlock.points, xpTotal7d: unlock.points, achievementsCountVantor: 1 })
  expect((await service.get('/account/achievements/recent')).items).toMatchObject([{ points: 10, source: 'VANTOR' }])
  expect(await rank()).toBeGreaterThan(25)
  expect((await fetch(unlock.iconUrl)).headers.get('content-type')).toBe('image/svg+xml')
})

test('each period of the leaderboard has its own order', async () => {
  const board = async (period: string) => (await service.get('/account/leaderboard', { period, limit: 100 })).results
  const [all, month] = [await board('ALL_TIME'), await board('30D')]
  for (const entries of [all, month]) {
    const xp = entries.map((entry: { xp: number }) => entry.xp)
    // The copy matters: sort works in place, and sorting xp itself would compare the array with
    // itself.
    expect(xp).toEqual([...xp].sort((a, b) => b - a))
  }
  expect(all.length).toBeGreaterThan(30)
  // The highest level has no next one, hence null.
  expect(all[0]).toMatchObject({ rank: 1, levelTier: 'BLACK BELT', xpToNextLevel: null })
  expect(month[0].userId).not.toBe(all[0].userId)
  expect((await service.call('GET', '/account/leaderboard', { query: { period: 'YEAR' } })).status).toBe(400)
})

test('a profile shows what its owner plays and keeps, but not where', async () => {
  const id = await idOf(token)
  const profile = await service.get(`/account/users/${id}/profile`)
  expect(profile.user).not.toHaveProperty('email')
  expect(profile.recentlyPlayed).toHaveLength(8)
  // Another viewer gets the games without their files; the owner's token below brings the file
  // back.
  expect(profile.recentlyPlayed.flatMap((game: { userFiles: unknown[] }) => game.userFiles)).toEqual([])
  expect(profile.latestCollection.collectionGames.length).toBeGreaterThan(0)
  expect(profile.playlists[0].nowPlaying.trackTitle).toBeTruthy()

  const own = await service.get(`/account/users/${id}/profile`, {}, token)
  expect(own.recentlyPlayed[0].userFiles).toHaveLength(1)
  const next = await service.get(`/account/users/${id}/recently-played`, { page: 2, limit: 8 })
  // A full second page of 8 needs at least 16 recently played games.
  expect(next).toMatchObject({ total: profile.library.recentlyPlayedCount, items: { length: 8 } })
  expect(next.items[0].id).not.toBe(profile.recentlyPlayed[0].id)
  const [{ systemCode, gameCount }] = profile.library.favoritesBySystem
  const favorites = await service.get(`/account/users/${id}/favorites`, { systemCode, limit: 2 })
  // gameCount covers all favorites of the system, while the two array entries prove that limit cut
  // the list.
  expect(favorites).toMatchObject({ gameCount, collectionGames: [{ game: { systemCode } }, {}] })

  const collection = profile.collections.at(-1)
  expect(await service.get(`/account/users/${id}/collections/${collection.id}`)).toEqual({
    collectionGames: [],
    gameCount: 0,
  })
  // The collection exists but belongs to someone else, so this path must fail just as an unknown
  // user does.
  const wrong = `/account/users/${await idOf('dev-new')}/collections/${collection.id}`
  for (const path of [wrong, '/account/users/nobody/profile'])
    expect((await service.call('GET', path)).status).toBe(404)
})
