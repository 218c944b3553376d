// The player's own achievements, those that this program's service gives: the list with his level, his place among all
// players, and what he has just unlocked. What he has at RetroAchievements is in RaUserStore.ts.
import type { AchievementUnlock, Id, XpLeaderboardEntry } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { answerWithin } from '../loader/answerWithin'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { useLoaded } from '../loader/useLoaded'
import { raAnswerOrThrow } from './raAnswer'

export type LeaderboardPeriod = 'ALL_TIME' | '30D' | '7D'

const ACHIEVEMENTS_FAILED = 'Failed to load Vantor achievements.'
const LEADERBOARD_FAILED = 'Failed to load leaderboard.'
const LEADERBOARD_ROWS = 100

/** Long enough that the player can open one page after the other without a request for each. */
const FRESH_MS = 60_000
const POLL_INTERVAL_MS = 30_000
/** More cards than this would cover the screen; the others follow with the next polls. */
const UNLOCKS_SHOWN_AT_ONCE = 5

export const achievementsLoader = keyedLoaderCreate('[AchievementsStore] Achievements not loaded', async () => {
  const answer = await raAnswerOrThrow(ipc.apiVantor.accountAchievementsGet(), ACHIEVEMENTS_FAILED)
  if (!Array.isArray(answer?.catalog) || answer.progression === undefined) throw new Error(ACHIEVEMENTS_FAILED)
  return answer
})

export const useAchievements = () => useLoaded(achievementsLoader, undefined, { maxAgeMs: FRESH_MS })

/** The best players of a period, in the order of their ranks. */
export const leaderboardLoader = keyedLoaderCreate(
  '[AchievementsStore] Leaderboard not loaded',
  async (period: LeaderboardPeriod): Promise<XpLeaderboardEntry[]> => {
    const query = { period, limit: LEADERBOARD_ROWS }
    const board = await raAnswerOrThrow(ipc.apiVantor.accountLeaderboardGet(query), LEADERBOARD_FAILED)
    if (!Array.isArray(board?.results)) throw new Error(LEADERBOARD_FAILED)
    return board.results
  },
)

/** The player's place on the first leaderboard that lists him; null when none does. */
export const globalRankLoader = keyedLoaderCreate('[AchievementsStore] Rank not loaded', async (userId: Id) => {
  for (const period of ['ALL_TIME', '30D', '7D'] as const) {
    const entries = await leaderboardLoader.load(period, { maxAgeMs: FRESH_MS })
    const own = entries.find((entry) => String(entry.userId) === String(userId))
    if (own) return { rank: own.rank, period }
  }
  return null
})

export const useGlobalRank = (userId: Id | null) => useLoaded(globalRankLoader, userId, { maxAgeMs: FRESH_MS })

/** The unlocks of which the player has been told, or which he had when he signed in. Null until they are known. */
let baseline: Set<Id> | null = null
let pollUnderWay: Promise<void> | null = null
let pollTimer: ReturnType<typeof setInterval> | undefined
const unlocksToShow = new Map<Id, AchievementUnlock>()
let unlockShow: ((unlock: AchievementUnlock) => void) | null = null

/** Registers the function that shows an unlock. Unlocks wait until there is one. The answer takes it away again. */
export function unlockShowSet(show: (unlock: AchievementUnlock) => void): () => void {
  unlockShow = show
  return () => {
    if (unlockShow === show) unlockShow = null
  }
}

/** Looks for new unlocks now and every 30 seconds, until the player signs out. */
export function unlockPollingStart(): void {
  if (pollTimer !== undefined) return
  pollTimer = setInterval(() => void unlocksPoll(), POLL_INTERVAL_MS)
  void unlocksPoll()
}

/**
 * Shows the unlocks that came since the last look. The first look only learns which there are. Joins a poll that is under
 * way, unless `force` says that its answer may be older than the unlock that is expected.
 */
export function unlocksPoll({ force = false } = {}): Promise<void> {
  if (pollUnderWay && !force) return pollUnderWay
  const isCurrentAccount = accountGuard()
  const poll = answerWithin(ipc.apiVantor.accountAchievementUnlocksGet())
    .then((answer) => {
      // Only the answer to the latest poll counts: an older list would remove unlocks that the store already has.
      if (!isCurrentAccount() || pollUnderWay !== poll) return
      if (isServiceFailure(answer) || !Array.isArray(answer?.unlocks)) throw new Error('The service refused.')
      unlocksTake(answer.unlocks)
    })
    .catch((error) => console.error('[AchievementsStore] Unlocks not loaded:', error))
    .finally(() => {
      if (pollUnderWay === poll) pollUnderWay = null
    })
  pollUnderWay = poll
  return poll
}

function unlocksTake(unlocks: AchievementUnlock[]) {
  const unlocksNew = baseline ? unlocks.filter(({ id }) => !baseline?.has(id)) : []
  baseline = new Set(unlocks.map(({ id }) => id))
  for (const unlock of unlocksNew) unlocksToShow.set(unlock.id, unlock)
  if (unlockShow) {
    for (const unlock of [...unlocksToShow.values()].slice(0, UNLOCKS_SHOWN_AT_ONCE)) {
      unlocksToShow.delete(unlock.id)
      unlockShow(unlock)
    }
  }
  if (unlocksNew.length === 0) return
  // The loader logs and keeps a failure.
  achievementsLoader.load(undefined, { force: true }).catch(() => undefined)
  // The rank is read from the leaderboards, so they come first.
  leaderboardLoader.reload()
  globalRankLoader.reload()
}

/** Call it before what may unlock an achievement: unlocks in the first answer count as old, and are never shown. */
export const ensureUnlockBaselineSeeded = async (): Promise<void> => {
  if (!baseline) await unlocksPoll()
}

accountStoreRegister(() => {
  clearInterval(pollTimer)
  pollTimer = undefined
  baseline = null
  pollUnderWay = null
  unlocksToShow.clear()
})
