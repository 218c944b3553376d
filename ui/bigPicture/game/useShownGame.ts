import { useLayoutEffect } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { Id } from '../../../common/records'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import {
  bigPictureGameHref,
  dashboardSectionHref,
  indexFromQuery,
  isDashboardSectionId,
  pathTrimmed,
  systemGridHref,
} from '../../state/bigPicture/BigPictureRoutes'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'

/**
 * Which game the page shows. Neighbours and related games take the place of the one in the address, which stays as it is:
 * it tells where the page was opened from.
 */
export function useShownGame() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  const addressId = query.get('id')
  const [gameId, gameIdSet, gameIdGet] = useLiveState(addressId)

  useLayoutEffect(() => {
    gameIdSet(addressId)
    if (addressId) useNavHistoryStore.getState().setAnchorGameId(addressId)
  }, [addressId, gameIdSet])

  /** Shows another game in place; "back" returns to this one. */
  const relatedShow = (relatedId: Id, systemCode: string) => {
    const id = gameIdGet()
    if (id)
      useNavHistoryStore.getState().pushNavHistory(bigPictureGameHref({ id, code: systemCode, gi: query.get('gi') }))
    gameIdSet(relatedId)
  }

  const back = () => {
    const entry = useNavHistoryStore.getState().popNavHistory()
    const [path = '', search] = entry?.split('?') ?? []
    const entryId = new URLSearchParams(search).get('id')
    const section = query.get('ds')
    const code = query.get('code')
    if (entry && pathTrimmed(path) === '/bigPicture/game' && entryId) gameIdSet(entryId)
    else if (entry?.startsWith('/bigPicture')) navigate(entry, { replace: true })
    else if (query.get('from') === 'dashboard' && isDashboardSectionId(section))
      navigate(dashboardSectionHref(section, indexFromQuery(query.get('dsi'))), { replace: true })
    else if (code) navigate(systemGridHref(code, query.get('gi') || 0), { replace: true })
    else navigate('/bigPicture', { replace: true })
  }

  /** Leads back to the game that is shown. */
  const placeHref = () => {
    const place = new URLSearchParams(query)
    place.set('id', gameIdGet() ?? '')
    return `/bigPicture/game?${place}`
  }

  /** Returns to the game that the page was opened for, past all games that came after it. */
  const anchorReturn = () => {
    const { anchorGameId, history, clearNavHistory } = useNavHistoryStore.getState()
    if (!anchorGameId || history.length === 0) return back()
    clearNavHistory()
    gameIdSet(anchorGameId)
  }
  return { gameId, gameIdSet, relatedShow, back, anchorReturn, placeHref }
}
