/*
 * Plays games against a fake service and a fake clock, and checks which plays and minutes are
 * posted. A restart of the program is a second `runStart` on the same temporary folder, so
 * whatever the second run knows has come through the store. Most of the first runs get a failure
 * as the answer, which leaves their counts pending for the next run. The session token is shared
 * by the runs and can change in the middle of a test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { StorageKey } from '../../common/enumerations'
import { SERVICE_FAILURE_FALLBACK, SESSION_EXPIRED } from '../../common/serviceAnswer'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { LocalStorageApi } from '../stores/LocalStorageApi'
import { PlayStatsApi } from './PlayStatsApi'

/**
 * Taken from the constructor, so that the fake follows the signature that PlayStatsApi expects.
 */
type Sync = ConstructorParameters<typeof PlayStatsApi>[1]['playStatsSync']

/** The session tokens of two players. Signing in again brings a new one. */
const accounts: Record<string, string> = { ada1: 'ada', ada2: 'ada', ben1: 'ben' }

/**
 * Read anew at each call of `authTokenGet`, so an assignment signs a player in or out during a
 * run.
 */
let token: string | null
let folder = ''
beforeEach(() => {
  token = 'ada1'
  folder = folderTemporary()
  vi.useFakeTimers({ now: 1_000_000 })
})
afterEach(() => void vi.useRealTimers())

/** A run of the program on the same user-data folder, with what the service is sent. */
function runStart(answer: () => unknown = () => ({ processed: 1 })) {
  // One item for each request, holding a pair for each entry in it.
  const sent: [plays: number, minutes: number][][] = []
  const playStatsSync = vi.fn(async ({ entries }: Parameters<Sync>[0]) => {
    sent.push(entries.map((entry) => [entry.timesPlayedIncrement, entry.minutesPlayedIncrement]))
    return answer()
  })
  const store = new LocalStorageApi(folder)
  const base = {
    computerName: 'den',
    authTokenGet: () => token,
    sessionHold: (): (<Answer>(run: () => Answer) => Answer) => (run) => run(),
    // Both of Ada's tokens lead to the same id, which lets her counts outlive a new sign-in.
    _apiGet: async () => (token ? { id: accounts[token] } : SESSION_EXPIRED),
  }
  const stats = new PlayStatsApi(base, { playStatsSync: playStatsSync as unknown as Sync }, store)
  stats.start()
  return { stats, store, sent }
}

// The tick at 60 seconds counts one minute, and the end of the game rounds the last second up to
// another.
test('a game of 61 seconds without the service is posted once, after the next start', async () => {
  const first = runStart(() => SERVICE_FAILURE_FALLBACK)
  first.stats.gameStarted('zelda')
  await vi.advanceTimersByTimeAsync(61_000)
  first.stats.gameEnded('zelda')
  await first.stats.stop()
  expect(first.sent.length).toBeGreaterThan(0)

  const second = runStart()
  // Long enough for five more timed flushes, which must find nothing left to send.
  await vi.advanceTimersByTimeAsync(600_000)
  expect(second.sent).toEqual([[[1, 2]]])
})

test('a game still open when the program was killed is not counted on after the next start', async () => {
  const first = runStart(() => SERVICE_FAILURE_FALLBACK)
  first.stats.gameStarted('zelda')
  await vi.advanceTimersByTimeAsync(60_000)
  // Stands for the kill: neither `gameEnded` nor `stop` runs, and the first run ticks no more. The
  // minute counted at 60 seconds is already stored.
  vi.clearAllTimers()

  const second = runStart()
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(second.sent).toEqual([[[1, 1]]])
})

test('a game that runs on while the program is restarted is one play, and each of its minutes counts', async () => {
  const first = runStart(() => SERVICE_FAILURE_FALLBACK)
  first.stats.gameStarted('zelda')
  await vi.advanceTimersByTimeAsync(90_000)
  await first.stats.stop()
  // The game runs on for this minute while the program is closed.
  await vi.advanceTimersByTimeAsync(60_000)

  const second = runStart()
  // No session of this game was left open, so nothing is resumed.
  second.stats.gameResumed('tetris')
  second.stats.gameResumed('zelda')
  await vi.advanceTimersByTimeAsync(600_000)
  second.stats.gameEnded('zelda')
  await vi.advanceTimersByTimeAsync(0)
  expect(second.sent[0]).toEqual([[1, 1]])
  // From start to end 750 seconds pass, 12.5 minutes, and the started one counts in full: 13.
  expect(second.sent.flat().reduce((sum, [, minutes]) => sum + minutes, 0)).toBe(13)
})

test('a minute counted while a request is under way goes with the next one', async () => {
  let acknowledge: (answer: unknown) => void = () => {}
  const { stats, sent } = runStart(() => new Promise((resolve) => (acknowledge = resolve)))
  stats.gameStarted('zelda')
  const flush = stats.flush()
  await vi.advanceTimersByTimeAsync(60_000)
  // Returns at once, because the first flush still waits for its answer.
  await stats.flush()
  expect(sent).toEqual([[[1, 0]]])
  acknowledge({ processed: 1 })
  await flush
  // Not awaited, since nobody acknowledges this second request and the test would hang.
  stats.flush()
  await vi.advanceTimersByTimeAsync(0)
  expect(sent[1]).toEqual([[0, 1]])
})

test('a night of sleep with a game open counts half an hour a tick', () => {
  const { stats, store } = runStart(() => SERVICE_FAILURE_FALLBACK)
  stats.gameEnded('never started')
  expect(store.hasKey(StorageKey.PLAY_STATS_SYNC)).toBe(false)
  stats.gameStarted('zelda')
  // Moves the clock without firing timers, as sleep does; the ticks are then made by hand.
  vi.setSystemTime(Date.now() + 2 * 3_600_000)
  const minutes = [1, 2, 3, 4, 5].map(() => {
    stats.sessionsTick()
    const { pending } = store.get(StorageKey.PLAY_STATS_SYNC) as { pending: Record<string, Record<string, number>> }
    return Object.values(pending)[0].minutesPlayedIncrement
  })
  // Each tick takes at most 30 of the 120 minutes and leaves the rest to the next one. The fifth
  // finds nothing more.
  expect(minutes).toEqual([30, 60, 90, 120, 120])
})

test('a full disk keeps nobody from playing, and what was played is counted', async () => {
  const { stats, store, sent } = runStart()
  // Each attempt to store fails while the game runs, so the counts live in memory alone.
  const set = vi.spyOn(store, 'set').mockImplementation(() => {
    throw new Error('ENOSPC: no space left on device')
  })
  stats.gameStarted('zelda')
  await vi.advanceTimersByTimeAsync(61_000)
  stats.gameEnded('zelda')
  set.mockRestore()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(sent).toEqual([[[1, 2]]])
})

test('what a player has left behind is sent when that player is back, and never for another one', async () => {
  const first = runStart(() => SERVICE_FAILURE_FALLBACK)
  first.stats.gameStarted('zelda')
  await vi.advanceTimersByTimeAsync(180_000)
  token = null
  // Nobody is signed in, so this play belongs to no one and is not counted.
  first.stats.gameStarted('tetris')
  await first.stats.stop()

  const second = runStart()
  token = 'ben1'
  second.stats.gameStarted('zelda')
  second.stats.gameEnded('zelda')
  await vi.advanceTimersByTimeAsync(600_000)
  // Ben's play of the same game goes out without Ada's counts, which stay pending under her id.
  expect(second.sent).toEqual([[[1, 0]]])
  token = 'ada2'
  await vi.advanceTimersByTimeAsync(600_000)
  expect(second.sent.slice(1)).toEqual([[[1, 3]]])
})

test('a damaged entry costs only itself', async () => {
  const game = { player: 'ada', gameId: 'zelda', computerName: 'den' }
  const entry = { ...game, timesPlayedIncrement: 2, minutesPlayedIncrement: 5 }
  const damaged = [null, 'x', [], { ...entry, gameId: 7 }, { ...entry, minutesPlayedIncrement: 'many' }]
  // The keys lack the player, but loading builds new ones from the fields of each entry.
  const pending = Object.fromEntries([...damaged, entry].map((value, index) => [`game${index}::den`, value]))
  // Must be stored before `runStart`, because the constructor of PlayStatsApi loads the state.
  new LocalStorageApi(folder).set(StorageKey.PLAY_STATS_SYNC, { version: 1, pending, activeSessions: 3 })
  const { sent } = runStart()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(sent).toEqual([[[2, 5]]])
})
