import { useEffect, useMemo, useRef, useState } from 'react'
import { useTrackerDataStore, useTrackerNumbers } from '../../webEmulator/session/TrackerDataStore'
import { CRAWKY_FOREST, golvelliusScreenArea, golvelliusScreenCell, SCREEN_COLS } from './golvelliusTables'

const NONE: readonly number[] = []

/** Every screen that was walked in this game file. */
export function useGolvelliusVisitedScreens(screen: number, isPlaying: boolean): ReadonlySet<number> {
  const stored = useTrackerNumbers('golvellius', 'visitedScreenIndices')
  // A game that is not in the library has no place where it could be stored.
  const [seen, setSeen] = useState(NONE)
  const previous = useRef(-1)
  useEffect(() => {
    if (!isPlaying || !golvelliusScreenCell(screen)) return
    const from = previous.current
    previous.current = screen
    // Between two places the game's memory says 0, too.
    if (screen === 0 && from !== 1 && from !== SCREEN_COLS) return
    setSeen((current) => (current.includes(screen) ? current : [...current, screen]))
    useTrackerDataStore.getState().golvelliusAddVisitedScreen(screen)
  }, [screen, isPlaying])
  return useMemo(() => golvelliusScreensWalked([...stored, ...seen]), [stored, seen])
}

/** Screen 0 counts only for who has been near it. */
export function golvelliusScreensWalked(recorded: readonly number[]): Set<number> {
  const screens = new Set(recorded)
  const isNear = recorded.some((screen) => screen !== 0 && golvelliusScreenArea(screen) === CRAWKY_FOREST)
  if (!isNear) screens.delete(0)
  return screens
}
