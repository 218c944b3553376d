// The player's progress at RetroAchievements. Every loader returns null when he has saved no RetroAchievements user
// name.
import type { RaAchievementGrid, RaCompletionEntry } from '../../../common/records'
import { type KeyedLoader, keyedLoaderCreate } from '../loader/keyedLoader'
import { useLoaded } from '../loader/useLoaded'
import { raUserAnswerOrThrow } from './raAnswer'

/** One week in minutes. */
export const RA_RECENT_MINUTES_DEFAULT = 10_080
export const RA_COMPLETION_PAGE_SIZE = 200

interface PageKey {
  offset: number
  count: number
}

export const RA_FIRST_PAGE: PageKey = { offset: 0, count: RA_COMPLETION_PAGE_SIZE }

const PROGRESS_FAILED = 'Failed to load RetroAchievements completion progress.'
const RECENT_FAILED = 'Failed to load RetroAchievements recent unlocks.'
const GRID_FAILED = 'Could not load achievement list.'

/** A page of the list of games that he has unlocks in. */
export const raUserProgressLoader = keyedLoaderCreate(
  '[RaUserStore] Completion progress not loaded',
  async ({ offset, count }: PageKey) => {
    const page = await raUserAnswerOrThrow(ipc.apiVantor.raUserCompletionProgress(offset, count), PROGRESS_FAILED)
    if (page && !Array.isArray(page.results)) throw new Error(PROGRESS_FAILED)
    return page && { results: page.results, total: page.total ?? page.results.length }
  },
)

/** The player's unlocks of the last minutes; the key is their number. */
export const raRecentAchievementsLoader = keyedLoaderCreate(
  '[RaUserStore] Recent unlocks not loaded',
  async (minutes: number) => {
    const unlocks = await raUserAnswerOrThrow(ipc.apiVantor.raUserRecentAchievements(minutes), RECENT_FAILED)
    if (unlocks && !Array.isArray(unlocks)) throw new Error(RECENT_FAILED)
    return unlocks
  },
)

/** The achievements of a game, by its RetroAchievements id, with the dates of his unlocks. */
export const raGameGridLoader: KeyedLoader<number, RaAchievementGrid | null> = keyedLoaderCreate(
  '[RaUserStore] Achievement list not loaded',
  async (raGameId: number) => {
    const grid = await raUserAnswerOrThrow(ipc.apiVantor.raUserGameAchievementGrid(raGameId), GRID_FAILED)
    const achievements = grid?.achievements ?? []
    if (!Array.isArray(achievements)) throw new Error(GRID_FAILED)
    return grid && { ...grid, achievements }
  },
)

/** The player's RetroAchievements points for the title bar. Null until they are loaded, and without a user name. */
export function useRaTotalPoints(): number | null {
  const { value: page } = useLoaded(raUserProgressLoader, RA_FIRST_PAGE)
  return page ? page.results.reduce((sum, entry) => sum + pointsOf(entry), 0) : null
}

const pointsOf = ({ pointsEarned, numAwarded }: RaCompletionEntry) =>
  Number.isFinite(pointsEarned) ? pointsEarned : (numAwarded ?? 0)

/** Loads the points of the title bar again. The old number stays meanwhile, and when the load fails. */
export function raTotalPointsRefresh(): void {
  raUserProgressLoader.load(RA_FIRST_PAGE, { force: true }).catch(() => undefined)
}
