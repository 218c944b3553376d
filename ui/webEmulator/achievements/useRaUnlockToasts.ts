/*
 * Turns the unlocks that a core reports into toasts and drops those already shown or earned
 * earlier. It listens only once the achievement list and a first answer about the player's
 * progress are there. Each report is then checked against the toasts told so far and the loaded
 * progress, and a new one is shown and marked in that progress.
 */
import { useEffect, useRef } from 'react'
import { raGameProgressLoader, raUnlockMarkLocal } from '../../state/achievements/RaGameProgressStore'
import { useLoaded } from '../../state/loader/useLoaded'
import { onRaAchievementAwarded } from '../session/RaRequestObserver'
import { raToastShow } from './raToastShow'
import type { RunningRaGame } from './useRunningRaGame'

/** Shows a toast for every unlock, once for softcore and once for hardcore. */
export function useRaUnlockToasts({ raGameId, achievements }: RunningRaGame): void {
  const { value: progress, error } = useLoaded(raGameProgressLoader, raGameId || null)
  const answeredId = useRef<number>(undefined)
  // An error counts as an answer too, or a refused load would hold back every toast.
  if (progress !== undefined || error !== undefined) answeredId.current = raGameId
  // Unlocks wait for the first answer about the player's progress, so that old ones are not shown. Later loads hold up
  // none.
  const isKnown = achievements !== undefined && answeredId.current === raGameId

  useEffect(() => {
    if (!isKnown) return
    // Empty again whenever the effect restarts. Earlier unlocks are then recognised by the
    // progress alone.
    const told = new Set<string>()
    return onRaAchievementAwarded(({ raAchievementId, hardcore }) => {
      const achievement = achievements?.find((known) => known.raAchievementId === raAchievementId)
      if (!achievement) return
      const [id, hardcoreId] = [`ra-unlock-${raAchievementId}`, `ra-unlock-${raAchievementId}-hc`]
      // Read at each report rather than taken from the render, so that marks made since then
      // count.
      const unlock = raGameProgressLoader.stateGet(raGameId).value?.unlocks[raAchievementId]
      const hasHardcore = told.has(hardcoreId) || Boolean(unlock?.earnedAtHardcore)
      // Hardcore implies softcore, but not the reverse: a softcore report after a hardcore one is
      // dropped, while a hardcore report after a softcore one still gets its toast.
      const isEarned = hasHardcore || told.has(id) || Boolean(unlock?.earnedAt)
      if (hardcore ? hasHardcore : isEarned) return

      const { title, description, points, badgeName } = achievement
      const bannerLabel = hardcore && isEarned ? 'Hardcore Earned!' : undefined
      const toastId = hardcore ? hardcoreId : id
      told.add(toastId)
      raToastShow({ title, description, points, badgeName, hardcore, bannerLabel }, { id: toastId })
      raUnlockMarkLocal(raGameId, raAchievementId, hardcore)
    })
  }, [isKnown, achievements, raGameId])
}
