/*
 * Draws the player's games of a system as a grid of cards and keeps the screen around it informed.
 * The games come page by page from the provider above. After each render the total, the measured
 * columns and rows and the lookup of a game go into the shared ref, where the handling of input
 * reads them. In return the card grid reports which cards are visible, and that decides which
 * pages are loaded and which scroll position is saved. A failure, the loading and the two kinds of
 * empty list each take the place of the grid.
 */
import { type RefObject, useCallback, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import type { Id, UserGame } from '../../../common/records'
import { BigPictureCardGrid } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureMessage } from '../../bigPictureKit/BigPictureMessage'
import { BigPictureGameCard } from '../../bigPictureKit/cards'
import { Spinner } from '../../kit/Spinner'
import { pagesAround } from '../../state/games/PagedGames'
import { usePagedUserGames } from '../../state/games/PagedUserGamesProvider'
import { FILTERS_NONE, FILTERS_UNMATCHED, isNarrowed } from '../../state/games/SystemFilters'
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'

/** What the screen around the grid has to know to move the selection in it. */
export interface GridState {
  total: number
  columns: number
  visibleRows: number
  gameGet(index: number): UserGame | undefined
  /** For a list that is empty only because of its filters. */
  filtersClear?: () => void
}

/**
 * Stands in until the grid has measured itself, and again after it is gone. Its total of 0 keeps
 * the selection from moving to a card.
 */
export const GRID_STATE_UNKNOWN: GridState = { total: 0, columns: 6, visibleRows: 4, gameGet: () => undefined }

interface SystemGameGridProps {
  selectedIndex: number
  isFocused: boolean
  stateRef: RefObject<GridState>
  onTotalChange: (total: number) => void
  /** The list has loaded, and there is nothing in it that could be selected. */
  onEmpty: () => void
  onGameClick: (gameId: Id, index: number) => void
}

/** Every game that the player has of a system. */
export function SystemGameGrid({
  selectedIndex,
  isFocused,
  stateRef,
  onTotalChange,
  onEmpty,
  onGameClick,
}: SystemGameGridProps) {
  const games = usePagedUserGames()
  const { total, loading, error, getGameAtIndex, limit } = games
  const [{ columns, visibleRows }, setMetrics] = useState(GRID_STATE_UNKNOWN)
  const systemCode = useSystemCode()
  // An empty list is blamed on the filters only once it has loaded without an error; before that a
  // total of 0 says nothing.
  const isFilteredOut = isNarrowed(useSystemFilters(systemCode)) && total === 0 && !loading && error === null
  const filtersClear = () => useSystemFiltersStore.getState().updateSystemFilters(systemCode, FILTERS_NONE)
  // Has no dependency list on purpose: the ref has to match the latest render, including functions
  // that are new each time.
  useLayoutEffect(() => {
    stateRef.current = {
      total,
      columns,
      visibleRows,
      gameGet: getGameAtIndex,
      filtersClear: isFilteredOut ? filtersClear : undefined,
    }
  })
  useLayoutEffect(() => onTotalChange(total), [total, onTotalChange])
  const isEmpty = total === 0 && !loading && error === null && !isFilteredOut
  // Reads the newest state while the effect below runs only for a change of loading or total. When
  // the filters are cleared, the list is no longer filtered out, but the total can still be 0 with
  // no loading begun. Telling the screen at that moment would send the player away from games that
  // are about to appear.
  const emptyTell = useEffectEvent(() => {
    if (isEmpty) onEmpty()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: not at a change of the filters, which still has to load.
  useEffect(() => emptyTell(), [loading, total])
  useLayoutEffect(
    () => () => {
      // Without this, a press after the grid has gone would still find its old total and games.
      stateRef.current = GRID_STATE_UNKNOWN
    },
    [stateRef],
  )

  // Kept the same between renders until the lookup or the click handler changes.
  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: { width: number }) => (
      <BigPictureGameCard
        userGame={getGameAtIndex(index)}
        index={index}
        isHighlighted={isHighlighted}
        width={width}
        onGameClick={onGameClick}
      />
    ),
    [getGameAtIndex, onGameClick],
  )
  const onVisibleRange = (first: number, last: number, scrollTop: number) => {
    // During the first load the reported range is ignored, so that it neither replaces the saved
    // scroll position nor requests pages.
    if (games.isInitialLoading()) return
    // Pages count from 1. With a limit of 50, index 49 is on page 1 and index 50 on page 2.
    const page = (index: number) => Math.floor(index / limit) + 1
    games.saveScrollState(scrollTop, page(first))
    games.loadPages(pagesAround(page(first), page(last)))
  }

  if (error !== null) return <BigPictureMessage isFailure title="Your games could not be loaded" text={error} />
  if (loading) return <Spinner isLate size={48} className="flex-1" />
  if (isFilteredOut)
    return (
      <BigPictureMessage
        title="No games found"
        text={FILTERS_UNMATCHED}
        action={
          <button
            type="button"
            tabIndex={-1}
            className="bp-action"
            data-highlighted={isFocused || undefined}
            onClick={filtersClear}
          >
            Clear filters
          </button>
        }
      />
    )
  // Filters have been dealt with above, so here the system really has no games to show.
  if (total === 0) return <BigPictureMessage title="No games found for this system" />
  return (
    <BigPictureCardGrid
      count={total}
      selectedIndex={selectedIndex}
      isFocused={isFocused}
      renderCard={renderCard}
      onMetricsChange={(metrics) => setMetrics((held) => ({ ...held, ...metrics }))}
      onVisibleRange={onVisibleRange}
      initialScrollTop={games.getSavedScrollOffset()}
    />
  )
}
