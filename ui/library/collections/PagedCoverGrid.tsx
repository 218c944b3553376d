/*
 * Shows a paged list as a grid of covers and asks for the next page as the player nears the end.
 * The caller supplies the list state and the card drawing; the grid reports which cells are
 * visible, and that report drives both loading and the caller's scroll handler. An empty or failed
 * list gives way to a notice, while a failure further down leaves the loaded covers standing.
 */
import { type ReactNode, useCallback, useRef } from 'react'
import type { Id } from '../../../common/records'
import { TextButton } from '../../kit/ComponentKit'
import { CoverCard } from '../../kit/covers/CoverCard'
import { CoverGrid } from '../../kit/covers/CoverGrid'
import { LoadFailure } from '../../kit/LoadFailure'
import type { PagedListShown } from '../../state/loader/usePagedList'

interface PagedCoverGridProps<Item> {
  list: Pick<PagedListShown<Item>, 'items' | 'isLoading' | 'isLoadingMore' | 'error' | 'loadMore' | 'retry'>
  /** Draws the card of an item. Keep it the same (useCallback). */
  renderItem: (item: Item) => ReactNode
  cellWidth: number
  cellHeight: number
  growth?: number
  aspectRatio: string
  /** Cards that stand for the first page while it is on its way. */
  placeholders: number
  /** In the place of the list when its first page fails. */
  failureTitle: string
  empty: ReactNode
  /** Scrolls with the covers, above them. */
  header?: ReactNode
  initialScrollTop?: number
  onScroll?: (scrollTop: number) => void
}

/** A list of covers that loads on as the player scrolls. */
export function PagedCoverGrid<Item extends { id: Id }>({
  list: { items, isLoading, isLoadingMore, error, loadMore, retry },
  renderItem,
  aspectRatio,
  placeholders,
  failureTitle,
  empty,
  header,
  onScroll,
  ...grid
}: PagedCoverGridProps<Item>) {
  // Renewed on each render so that the range callback, which is created once, still sees the
  // current count and functions.
  const latest = useRef({ count: 0, loadMore, onScroll })
  latest.current = { count: items.length, loadMore, onScroll }

  const renderCell = useCallback(
    (index: number) => {
      // While the first page is on its way the cells have no items behind them, and a loading card
      // is drawn instead.
      const item = items[index]
      if (item) return renderItem(item)
      return <CoverCard isLoading picture={null} title="" aspectRatio={aspectRatio} onOpen={() => undefined} />
    },
    [items, renderItem, aspectRatio],
  )
  // Stays the same function for the life of the grid, as everything that changes comes from the
  // ref.
  const onVisibleRange = useCallback((first: number, last: number, scrollTop: number) => {
    const { count, loadMore, onScroll } = latest.current
    onScroll?.(scrollTop)
    // Loads ahead by one more visible range. With 48 items and cells 0 to 20 in view, 40 is short
    // of 48 and nothing happens; at 10 to 30 it is 50 and the next page is asked for. Further
    // scrolling there calls `loadMore` again, so it has to bear repeated calls.
    const isNearEnd = last + (last - first) >= count
    if (isNearEnd) loadMore()
  }, [])

  // Without items an error takes the place of the list at once, but the empty notice waits until
  // loading is over.
  if (items.length === 0 && (error !== undefined || !isLoading)) {
    const notice = error === undefined ? empty : <LoadFailure title={failureTitle} text={error} onRetry={retry} />
    // The header stays above the notice, so a shelf with its own matches does not vanish along
    // with an empty list.
    if (!header) return notice
    return (
      <div className="cover-grid">
        {header}
        {notice}
      </div>
    )
  }
  return (
    <>
      <CoverGrid
        {...grid}
        header={header}
        count={isLoading ? placeholders : items.length}
        renderCell={renderCell}
        onVisibleRange={onVisibleRange}
      />
      {(isLoadingMore || error !== undefined) && (
        <p
          role="status"
          className="pointer-events-none absolute inset-x-0 bottom-4 mx-auto w-fit rounded-full bg-elevated px-4 py-2 text-compact shadow-floating"
        >
          {isLoadingMore ? (
            'Loading more…'
          ) : (
            <>
              {error}{' '}
              <TextButton className="pointer-events-auto" onClick={retry}>
                Try again
              </TextButton>
            </>
          )}
        </p>
      )}
    </>
  )
}
