import { useEffect } from 'react'

/** Keeps the wizard open when the player goes back or forward in the window's history. */
export function useHistoryLock(): void {
  useEffect(() => {
    const { state } = window.history
    const { href } = window.location
    // The capture phase comes before the router's listener, which would unmount the wizard and lose its state.
    const onPopState = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      window.history.pushState(state, '', href)
    }
    window.addEventListener('popstate', onPopState, { capture: true })
    return () => window.removeEventListener('popstate', onPopState, { capture: true })
  }, [])
}
