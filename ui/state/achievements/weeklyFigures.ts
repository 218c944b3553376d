import type { RaCompletionEntry } from '../../../common/records'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import {
  RA_FIRST_PAGE,
  RA_RECENT_MINUTES_DEFAULT,
  raRecentAchievementsLoader,
  raUserProgressLoader,
} from './RaUserStore'
import { raAnswerOrThrow } from './raAnswer'
import { playJamLoader } from './raEvents'
import { raCompletionPercent, raProgressStatus } from './raProgress'

const FIGURES_FAILED = 'Error loading Vantor Pulse stats'
const NEAR_COMPLETION_PERCENT = 75

interface Earned {
  points?: number
}

/** What the player has earned in the last seven days, and how many of his games are nearly done. */
export const weeklyFiguresLoader = keyedLoaderCreate(FIGURES_FAILED, async () => {
  // After a game, loading the hub makes the service read the new unlocks. If it fails, older unlocks are counted.
  await playJamLoader.load().catch(() => undefined)
  const recentGet = ipc.apiVantor.accountAchievementsRecentGet({ days: 7, limit: 50 })
  const [recent, raUnlocks, raGames] = await Promise.all([
    raAnswerOrThrow(recentGet, FIGURES_FAILED),
    raRecentAchievementsLoader.load(RA_RECENT_MINUTES_DEFAULT, { force: true }),
    raUserProgressLoader.load(RA_FIRST_PAGE, { force: true }),
  ])
  const items = recent?.items ?? []
  // The service's own list also has unlocks of RetroAchievements, but not all.
  const earned: Earned[] = raUnlocks ? [...raUnlocks, ...items.filter(({ source }) => source === 'VANTOR')] : items
  return {
    pointsThisWeek: earned.reduce((sum, { points }) => sum + (points ?? 0), 0),
    achievementsThisWeek: earned.length,
    gamesNearCompletion: (raGames?.results ?? []).filter(isNearCompletion).length,
  }
})

const isNearCompletion = (game: RaCompletionEntry) =>
  raProgressStatus(game) === 'in-progress' && raCompletionPercent(game) >= NEAR_COMPLETION_PERCENT
