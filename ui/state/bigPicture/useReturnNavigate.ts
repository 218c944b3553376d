import { useCallback } from 'react'
import { useNavigate } from 'react-router'
import { useNavHistoryStore } from '../navigation/NavHistoryStore'
import { screenLeave } from '../navigation/screenPlaces'

/**
 * Opens a location, from which "back" leads to `returnHref`: that names the card that the player leaves, which the address
 * of the screen does not.
 */
export function useReturnNavigate(): (href: string, returnHref: string) => void {
  const navigate = useNavigate()
  return useCallback(
    (href, returnHref) => {
      const { pushNavHistory, clearForwardHistory } = useNavHistoryStore.getState()
      pushNavHistory(returnHref)
      clearForwardHistory()
      screenLeave(returnHref, href)
      navigate(href)
    },
    [navigate],
  )
}
