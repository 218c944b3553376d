/*
 * Joins a game's achievement list with the player's separately loaded unlocks, so that an unlock
 * recorded on this computer shows before the list is loaded again. The hook reads both from their
 * loaders and merges them into earned and locked achievements with counts and points. Loading,
 * failure and a missing user name are judged by the list alone. When play ends, the loaders are
 * made to load again.
 */
import { useEffect, useRef } from 'react'
import type { RaAchievementGrid, RaUserGameProgress } from '../../../common/records'
import { useLoaded } from '../loader/useLoaded'
import { useGamePlay } from '../play/GamePlayProvider'
import { raGameProgressLoader } from './RaGameProgressStore'
import { raGameGridLoader } from './RaUserStore'
import { type RaGridAchievement, raUnlockTime } from './raProgress'

export interface GameAchievements {
  earned: RaGridAchievement[]
  locked: RaGridAchievement[]
  unlockedCount: number
  totalCount: number
  earnedPoints: number
  totalPoints: number
}

/** A game's achievements as the player has them. With `isLive`, what he earns in the running game counts at once. */
export function useGameAchievements(raGameId: number | null, isLive = true) {
  const grid = useLoaded(raGameGridLoader, raGameId)
  const progress = useLoaded(raGameProgressLoader, isLive ? raGameId : null)
  useLoadAfterPlay(raGameId, isLive)
  return {
    achievements: achievementsOf(grid.value, progress.value),
    isKnown: Boolean(grid.value),
    hasNoCredentials: grid.value === null,
    isLoading: grid.isLoading && grid.value === undefined,
    error: grid.error,
    retry: () => {
      grid.retry()
      progress.retry()
    },
  }
}

/** Emulators beside the window do not report unlocks, so they are loaded again when the game ends. */
function useLoadAfterPlay(raGameId: number | null, isLive: boolean) {
  const { isGamePlaying } = useGamePlay()
  const wasPlaying = useRef(isGamePlaying)
  useEffect(() => {
    // Only the step from playing to not playing counts. Another game id or isLive runs the effect
    // again, but finds the ref already up to date.
    const hasEnded = wasPlaying.current && !isGamePlaying
    // Must come before the early return. Otherwise a game that ended while the id was null would
    // still count as running and cause a load once an id arrives.
    wasPlaying.current = isGamePlaying
    if (!hasEnded || raGameId === null) return
    // The loaders log and keep a failure.
    for (const loader of isLive ? [raGameGridLoader, raGameProgressLoader] : [raGameGridLoader])
      loader.load(raGameId, { force: true }).catch(() => undefined)
  }, [isGamePlaying, raGameId, isLive])
}

export function achievementsOf(
  grid: RaAchievementGrid | null | undefined,
  progress?: RaUserGameProgress | null,
): GameAchievements {
  const all = (grid?.achievements ?? []).map((achievement) => {
    // An unlock known to either source counts. Where the progress has no date, the one in the list
    // stays, so a softcore unlock there does not hide a hardcore date here.
    const unlock = progress?.unlocks[achievement.id]
    return {
      ...achievement,
      dateEarned: unlock?.earnedAt ?? achievement.dateEarned,
      dateEarnedHardcore: unlock?.earnedAtHardcore ?? achievement.dateEarnedHardcore,
    }
  })
  const earned = all.filter((achievement) => raUnlockTime(achievement) !== null)
  const points = (achievements: RaGridAchievement[]) => achievements.reduce((sum, { points }) => sum + (points || 0), 0)
  // The counts prefer the progress, since raUnlockMarkLocal raises them there: with 5 in the
  // progress and 4 in the list, 5 is shown. They may therefore differ from the length of the
  // earned list, which is the last resort.
  return {
    earned,
    locked: all.filter((achievement) => raUnlockTime(achievement) === null),
    unlockedCount: progress?.numAwardedToUser ?? grid?.numAwardedToUser ?? earned.length,
    totalCount: progress?.numAchievements ?? grid?.numAchievements ?? all.length,
    earnedPoints: points(earned),
    totalPoints: points(all),
  }
}
