import { useEffect, useRef } from 'react'

/** Whoever still plays presses faster than this. */
const PAUSE_MS = 500

/**
 * For what comes up while the player presses the buttons of a game, and must not be closed by them. Returns a function
 * that takes note of a press and tells whether there was none for half a second before it. The game also needs keys that
 * are no input actions, so the release of any key counts as a press, too.
 */
export function usePressPause(): () => boolean {
  // Presses before the component came up are unknown.
  const pressedAt = useRef(Number.POSITIVE_INFINITY)
  useEffect(() => {
    pressedAt.current = performance.now()
    const onRelease = () => {
      pressedAt.current = performance.now()
    }
    window.addEventListener('keyup', onRelease, { capture: true })
    return () => window.removeEventListener('keyup', onRelease, { capture: true })
  }, [])
  return () => {
    const pauseMs = performance.now() - pressedAt.current
    pressedAt.current = performance.now()
    return pauseMs > PAUSE_MS
  }
}
