import { useCallback, useMemo } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useNavHistoryStore } from './NavHistoryStore'
import { screenLeave } from './screenPlaces'

/** The state of a location that "back" has led to. */
export interface BackState {
  isBack?: boolean
}

/**
 * Moves through the in-app history. `navigate` opens a location and remembers the one left; `back` and `forward` put
 * the remembered location in the place of the shown one, and answer false when there is none.
 */
export function useHistoryNavigate() {
  const navigateTo = useNavigate()
  const { pathname, search } = useLocation()
  const current = `${pathname}${search}`

  const navigate = useCallback(
    (href: string) => {
      if (current !== href) {
        const { pushNavHistory, clearForwardHistory } = useNavHistoryStore.getState()
        pushNavHistory(current)
        clearForwardHistory()
      }
      screenLeave(current, href)
      navigateTo(href)
    },
    [current, navigateTo],
  )

  const back = useCallback(() => {
    const { popNavHistory, pushForwardHistory } = useNavHistoryStore.getState()
    const location = popNavHistory()
    if (location === null) return false
    pushForwardHistory(current)
    navigateTo(location, { replace: true, state: { isBack: true } satisfies BackState })
    return true
  }, [current, navigateTo])

  const forward = useCallback(() => {
    const { popForwardHistory, pushNavHistory } = useNavHistoryStore.getState()
    const location = popForwardHistory()
    if (location === null) return false
    pushNavHistory(current)
    navigateTo(location, { replace: true })
    return true
  }, [current, navigateTo])

  return useMemo(() => ({ navigate, back, forward }), [navigate, back, forward])
}
