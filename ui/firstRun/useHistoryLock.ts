import { useEffect } from 'react'

/** Keeps the player on the screen when he goes back or forward in the window's history. */
export function useHistoryLock(): void {
  useEffect(() => {
    const { state } = window.history
    const { href } = window.location
    // In the capture phase, so that the router never hears of it and the screen keeps all that it holds.
    const onPopState = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      window.history.pushState(state, '', href)
    }
    window.addEventListener('popstate', onPopState, { capture: true })
    return () => window.removeEventListener('popstate', onPopState, { capture: true })
  }, [])
}
