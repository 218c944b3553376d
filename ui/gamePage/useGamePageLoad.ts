import { useEffect, useRef, useState } from 'react'
import type { Id } from '../../common/records'
import { type NavDirection, useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { useGameShown } from '../state/gameDetails/useGameShown'

/** Loads the game of the page with its albums. */
export function useGamePageLoad(gameId: Id | null) {
  const shown = useGameShown(gameId)
  const hasFailed = shown.error !== null
  useEffect(() => {
    if (gameId && !hasFailed) void useGameDetailsStore.getState().fetchGameAlbums(gameId)
  }, [gameId, hasFailed])
  return { ...shown, transitionClass: useStepTransition(gameId) }
}

const EXIT_MS = 180
const ENTER_MS = 260

const transitionClasses = {
  exiting: { next: 'game-exit-left', prev: 'game-exit-right' },
  entering: { next: 'game-enter-from-right', prev: 'game-enter-from-left' },
}

interface StepTransition {
  phase: keyof typeof transitionClasses
  direction: NavDirection
}

/** The page leaves to one side and comes back from the other when the player steps to a neighbour of the game. */
function useStepTransition(gameId: Id | null): string {
  const [transition, setTransition] = useState<StepTransition | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    const direction = gameId && useGameDetailsStore.getState().takeNavDirection()
    if (!direction) return
    clearTimeout(timer.current)
    setTransition({ phase: 'exiting', direction })
    timer.current = setTimeout(() => {
      setTransition({ phase: 'entering', direction })
      timer.current = setTimeout(() => setTransition(null), ENTER_MS)
    }, EXIT_MS)
  }, [gameId])
  useEffect(() => () => clearTimeout(timer.current), [])
  return transition ? transitionClasses[transition.phase][transition.direction] : ''
}
