/*
 * Checks the polling for unlocks and the search for the player's rank on a fake clock with a
 * simulated core. The unlocks come from the list earned, which a test extends to let the player
 * earn something, and the cards that were shown are collected in shown. The store keeps its state
 * in the module, so it is cleared around each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { AchievementUnlock } from '../../../common/records'
import { answerLater } from '../../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { accountStoresClear } from '../account/accountStores'
import { globalRankLoader, unlockPollingStart, unlockShowSet, unlocksPoll } from './AchievementsStore'
import { usageEventRecord } from './usageEvents'

const event = { uid: 'library-search', source: UsageEventSource.APP, event: UsageEventType.LIBRARY_SEARCH }

let earned: string[]
let shown: string[]
let core: IpcStandIn
const unlocksGet = () => ({ unlocks: earned.map((id) => ({ id }) as AchievementUnlock) })
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const callsOf = (method: Parameters<typeof core.callsOf<'apiVantor'>>[1]) => core.callsOf('apiVantor', method).length

beforeEach(() => {
  vi.useFakeTimers()
  accountStoresClear()
  ;[earned, shown] = [['old'], []]
  core = ipcStandIn({
    apiBase: { eventCreate: () => null },
    apiVantor: {
      accountAchievementUnlocksGet: unlocksGet,
      accountAchievementsGet: () => ({ catalog: [], progression: null }),
    },
  })
  unlockShowSet(({ id }) => shown.push(id))
})
// Clearing the store stops its polling interval, which belongs to the fake clock and so has to go
// before the real one returns.
afterEach(() => {
  accountStoresClear()
  vi.useRealTimers()
})

test('seven unlocks come as five cards and two, and what the player had before as none', async () => {
  unlockPollingStart()
  await wait(29_000)
  // Polls run at 0, 30, 60 and 90 seconds. The first only learns 'old', the second shows five
  // cards, the third the other two. Only the second finds new unlocks, so the achievements load
  // once.
  earned.push(...'abcdefg')
  await wait(1000)
  expect(shown).toEqual([...'abcde'])
  await wait(60_000)
  expect(shown).toEqual([...'abcdefg'])
  expect([callsOf('accountAchievementUnlocksGet'), callsOf('accountAchievementsGet')]).toEqual([4, 1])
})

test('what an evaluation unlocks is shown at once, though an older poll is still under way', async () => {
  await unlocksPoll()
  const late = answerLater<ReturnType<typeof unlocksGet>>()
  core.answersAdd({ apiVantor: { accountAchievementUnlocksGet: late.answer } })
  const pollOlder = unlocksPoll()
  core.answersAdd({
    apiVantor: {
      accountAchievementUnlocksGet: unlocksGet,
      accountAchievementsEvaluate: () => earned.push('search'),
    },
  })
  await usageEventRecord(event)
  await wait(400)
  expect(shown).toEqual(['search'])
  // If this older, empty list were taken, the next poll would find 'search' new again and show it
  // twice.
  late.resolve({ unlocks: [] })
  await pollOlder
  await unlocksPoll()
  expect(shown).toEqual(['search'])
})

test('an unlock that arrives after its player has signed out is shown to nobody', async () => {
  await unlocksPoll()
  const late = answerLater<ReturnType<typeof unlocksGet>>()
  core.answersAdd({ apiVantor: { accountAchievementUnlocksGet: late.answer } })
  const poll = unlocksPoll()
  accountStoresClear()
  late.resolve({ unlocks: [{ id: 'late' } as AchievementUnlock] })
  await poll
  core.answersAdd({ apiVantor: { accountAchievementUnlocksGet: unlocksGet } })
  // For the store this is the first look after the sign-out, so it only learns what is there.
  await unlocksPoll()
  expect(shown).toEqual([])
})

test.each<{ periods: string[]; place: unknown }>([
  { periods: ['ALL_TIME', '30D'], place: { rank: 3, period: 'ALL_TIME' } },
  { periods: ['30D', '7D'], place: { rank: 3, period: '30D' } },
  { periods: [], place: null },
])('a player on the boards $periods has the place $place', async ({ periods, place }) => {
  core.answersAdd({
    apiVantor: {
      // The player is 7 on the listed boards and 8 on the others. The id is a number here and a
      // string in the load, and both must match.
      accountLeaderboardGet: ({ period = '' } = {}) =>
        ({ results: [{ userId: periods.includes(period) ? 7 : 8, rank: 3 }] }) as never,
    },
  })
  expect(await globalRankLoader.load('7')).toEqual(place)
})

test('an unlock can change the rank, which is then asked for anew', async () => {
  let rank = 5
  core.answersAdd({ apiVantor: { accountLeaderboardGet: () => ({ results: [{ userId: 7, rank }] }) as never } })
  await unlocksPoll()
  await globalRankLoader.load('7')
  rank = 4
  earned.push('new')
  await unlocksPoll()
  // The poll starts the reloads without waiting for them, so they get a turn to finish.
  await wait(0)
  expect(globalRankLoader.stateGet('7').value).toMatchObject({ rank: 4 })
})
