/*
 * Shows the games of one system and turns the player's actions into moves of the selection, opened
 * games and dialogs. The home screen calls in through the body ref, and the grid reports its size
 * and its games through a second ref, which is read afresh at each press. The selected index
 * starts from the address or, failing that, from the stored filters record, and it is written back
 * to that record after a short pause.
 */
import { useCallback, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import type { SystemCodeType } from '../../../common/enumerations'
import type { Id } from '../../../common/records'
import { gridMoves, isGridMove } from '../../bigPictureKit/useGridNavigation'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import type { InputAction } from '../../input/InputBus'
import { bigPictureGameHref, indexFromQuery, systemGridHref } from '../../state/bigPicture/BigPictureRoutes'
import { useReturnNavigate } from '../../state/bigPicture/useReturnNavigate'
import { PagedUserGamesProvider } from '../../state/games/PagedUserGamesProvider'
import { useSystemFiltersAreLoaded, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import type { HomeBodyProps } from './HomeBody'
import { GRID_STATE_UNKNOWN, type GridState, SystemGameGrid } from './SystemGameGrid'
import { FilterGamesModal, SortByModal } from './SystemModals'

interface SystemBodyProps extends HomeBodyProps {
  systemCode: SystemCodeType
}

const DIALOGS: Partial<Record<InputAction, 'sort' | 'filter'>> = { sortOpen: 'sort', filterOpen: 'filter' }

/** The games of one system. Takes a `key` of its own for each system. */
export function SystemBody({ systemCode, isFocused, bodyRef, onLeave }: SystemBodyProps) {
  const returnNavigate = useReturnNavigate()
  const [selectedIndex, selectedIndexSet, selectedIndexGet] = useSelectedGame(systemCode)
  const [dialog, setDialog] = useState<'sort' | 'filter' | null>(null)
  // A ref instead of state: the grid writes to it after each of its renders, and a press reads the
  // newest values without another render here.
  const gridRef = useRef<GridState>(GRID_STATE_UNKNOWN)

  const gameOpen = useCallback(
    (gameId: Id, index: number) =>
      returnNavigate(
        bigPictureGameHref({ id: gameId, code: systemCode, gi: index }),
        systemGridHref(systemCode, index),
      ),
    [systemCode, returnNavigate],
  )
  const onTotalChange = useCallback(
    (total: number) => {
      // A shorter list pulls the selection back to its last card: index 41 with a total of 30
      // becomes 29. A total of 0 changes nothing, so the place survives until there are cards
      // again.
      if (total > 0 && selectedIndexGet() >= total) selectedIndexSet(total - 1)
    },
    [selectedIndexGet, selectedIndexSet],
  )

  const actionHandle = (action: InputAction): boolean => {
    const { total, columns, visibleRows, gameGet, filtersClear } = gridRef.current
    const index = selectedIndexGet()
    // One page is what the grid shows at once: 4 rows of 6 columns make a step of 24 cards.
    const page = visibleRows * columns
    if (isGridMove(action)) {
      const next = gridMoves(columns, total)[action](index)
      // A negative result means that there is no card in that direction. Only upwards does that
      // lead out of the grid.
      if (next >= 0) selectedIndexSet(next)
      else if (action === 'moveUp') onLeave()
      // A move counts as handled even at an edge where nothing changed.
      return true
    }
    switch (action) {
      case 'tabPrev':
        selectedIndexSet(Math.max(0, index - page))
        return true
      case 'tabNext':
        // With an empty list the upper bound would be -1, which must not become the selection.
        if (total > 0) selectedIndexSet(Math.min(total - 1, index + page))
        return true
      case 'back':
      case 'returnToAnchor':
        onLeave()
        return true
      case 'confirm': {
        const gameId = gameGet(index)?.gameId
        // It is set only while the filters hide every game. There is no card to open then, so
        // confirm does what the button "Clear filters" does. Otherwise a card without a loaded
        // game does nothing.
        if (filtersClear) filtersClear()
        else if (gameId) gameOpen(gameId, index)
        return true
      }
      default:
        return false
    }
  }
  const dialogOpen = (action: InputAction): boolean => {
    const wanted = DIALOGS[action]
    if (wanted) setDialog(wanted)
    // Tells the caller whether the action belongs to a dialog here, whether or not the dialog was
    // open before.
    return wanted !== undefined
  }
  useImperativeHandle(bodyRef, () => ({
    // A list that its filters have emptied can still take the focus, because the button that
    // clears them has to be reachable.
    canFocus: () => gridRef.current.total > 0 || gridRef.current.filtersClear !== undefined,
    actionHandle,
    dialogOpen,
    placeHref: () => systemGridHref(systemCode, selectedIndexGet()),
  }))
  const dialogClose = () => setDialog(null)

  return (
    <PagedUserGamesProvider scrollPersistence="bigPicture">
      <SystemGameGrid
        selectedIndex={selectedIndex}
        isFocused={isFocused}
        stateRef={gridRef}
        onTotalChange={onTotalChange}
        onEmpty={onLeave}
        onGameClick={gameOpen}
      />
      {dialog === 'filter' && <FilterGamesModal systemCode={systemCode} onClose={dialogClose} />}
      {dialog === 'sort' && (
        <SortByModal
          systemCode={systemCode}
          onClose={dialogClose}
          onApply={() => {
            dialogClose()
            // The old index would stand on some other game in the new order, so the selection
            // starts again at the first card.
            selectedIndexSet(0)
          }}
        />
      )}
    </PagedUserGamesProvider>
  )
}

const SAVE_DELAY_MS = 300

/** The selected card of the system. It is stored, so that the player finds it again after a restart. */
function useSelectedGame(systemCode: SystemCodeType) {
  const [query] = useSearchParams()
  // The index in the address counts only together with the zone of the games. It then takes
  // precedence over the stored one.
  const arrival = query.get('zone') === 'games' ? indexFromQuery(query.get('gi')) : null
  const areFiltersLoaded = useSystemFiltersAreLoaded(systemCode)
  const storedGet = () => useSystemFiltersStore.getState().getFilters(systemCode).bigPictureSelectedGameIndex
  const [index, indexSet, indexGet] = useLiveState(() => arrival ?? storedGet())
  // Until the stored card is there, card 0 is only a guess, which must not be stored in its place.
  const isKnown = useRef(arrival !== null || areFiltersLoaded)

  useLayoutEffect(() => {
    if (arrival !== null) indexSet(arrival)
  }, [arrival, indexSet])
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the arrival of the stored record counts.
  useLayoutEffect(() => {
    // Runs its body once at most. A place that came with the address, or a record that was there
    // at the start, is not overwritten by a later load.
    if (!areFiltersLoaded || isKnown.current) return
    isKnown.current = true
    indexSet(storedGet())
  }, [areFiltersLoaded])

  // The save that is still due, or undefined when everything has been written.
  const save = useRef<() => void>(undefined)
  useEffect(() => {
    // With an arrival the index is known before the record has loaded. The save still waits for
    // the record, and the effect runs again as soon as it is there.
    if (!isKnown.current || !areFiltersLoaded) return
    save.current = () => {
      // Cleared before writing, so that leaving the screen after the timer has fired does not
      // write a second time.
      save.current = undefined
      useSystemFiltersStore.getState().updateSystemFilters(systemCode, { bigPictureSelectedGameIndex: index })
    }
    const timer = setTimeout(() => save.current?.(), SAVE_DELAY_MS)
    // Stops the timer but leaves the due save in the ref. Five quick moves thus end in one write,
    // that of the last index.
    return () => clearTimeout(timer)
  }, [index, systemCode, areFiltersLoaded])
  // On leaving within the delay, the timer is gone but the save is still due, and it is done here.
  useEffect(() => () => save.current?.(), [])

  return [index, indexSet, indexGet] as const
}
