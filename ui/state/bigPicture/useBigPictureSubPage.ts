import { useCallback, useMemo } from 'react'
import { useNavigate } from 'react-router'
import type { InputAction } from '../../input/InputBus'
import { useNavHistoryStore } from '../navigation/NavHistoryStore'
import { BIG_PICTURE_DASHBOARD_ROUTE } from './BigPictureRoutes'

/** The way back from a page of the TV mode: to where it was opened, else to the dashboard. */
export function useBigPictureSubPage() {
  const navigate = useNavigate()

  const navigateToDashboard = useCallback(() => {
    const { popNavHistory } = useNavHistoryStore.getState()
    const shown = `${window.location.pathname}${window.location.search}`
    let location = popNavHistory()
    // At its end, a quiz or a reward opens this page anew. The history then has it twice, and one "back" passes both.
    while (location === shown) location = popNavHistory()
    navigate(location?.startsWith('/bigPicture') ? location : BIG_PICTURE_DASHBOARD_ROUTE, { replace: true })
  }, [navigate])

  /** For the page's input handler: returns whether the action was one that leads back. */
  const handleSubPageInput = useCallback(
    (action: InputAction): boolean => {
      if (action !== 'back' && action !== 'returnToAnchor') return false
      navigateToDashboard()
      return true
    },
    [navigateToDashboard],
  )

  return useMemo(() => ({ navigateToDashboard, handleSubPageInput }), [navigateToDashboard, handleSubPageInput])
}
