import type { RaUserGameProgress } from '../../../common/records'
import { type KeyedLoader, keyedLoaderCreate } from '../loader/keyedLoader'
import { raUserAnswerOrThrow } from './raAnswer'

/**
 * The player's unlocks in a game, by its RetroAchievements id; null when he has saved no user name. The in-app emulator
 * adds to them what it sees being earned.
 */
export const raGameProgressLoader: KeyedLoader<number, RaUserGameProgress | null> = keyedLoaderCreate(
  '[RaGameProgressStore] Progress not loaded',
  async (raGameId: number) => {
    const request = ipc.apiVantor.raUserGameProgress(raGameId)
    const progress = await raUserAnswerOrThrow(request, 'Could not load achievement progress.')
    return progress && { ...progress, unlocks: progress.unlocks ?? {} }
  },
)

/** Records an unlock that the service may not know yet. Nothing happens for a game whose progress nobody has asked for. */
export function raUnlockMarkLocal(raGameId: number, achievementId: number, hardcore: boolean): void {
  const { value: progress, isLoading, error } = raGameProgressLoader.stateGet(raGameId)
  if (progress) {
    const changed = progressWithUnlock(progress, achievementId, hardcore)
    if (changed !== progress) raGameProgressLoader.valueSet(raGameId, changed)
  } else if (isLoading || error !== undefined) {
    // The answer under way may be older than the unlock. The loader logs and keeps a failure.
    raGameProgressLoader.load(raGameId, { force: true }).catch(() => undefined)
  }
}

function progressWithUnlock(progress: RaUserGameProgress, achievementId: number, hardcore: boolean) {
  const known = progress.unlocks[achievementId]
  const isNew = !known?.earnedAt && !known?.earnedAtHardcore
  const isNewHardcore = hardcore && !known?.earnedAtHardcore
  if (!isNew && !isNewHardcore) return progress
  const now = new Date().toISOString()
  const unlock = {
    earnedAt: known?.earnedAt ?? now,
    earnedAtHardcore: known?.earnedAtHardcore ?? (hardcore ? now : null),
  }
  return {
    ...progress,
    numAwardedToUser: progress.numAwardedToUser + Number(isNew),
    numAwardedToUserHardcore: progress.numAwardedToUserHardcore + Number(isNewHardcore),
    unlocks: { ...progress.unlocks, [achievementId]: unlock },
  }
}
