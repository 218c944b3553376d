import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useGridRows } from '../kit/covers/useGridRows'
import { Spinner } from '../kit/Spinner'
import { type BigPictureGridMetrics, bigPictureGridMetrics } from './gridMetrics'
import { scrollTopFor, useSmoothScroll } from './useSmoothScroll'

export interface GridCardSize {
  width: number
  coverHeight: number
}

export interface BigPictureCardGridProps {
  count: number
  /** The screen keeps the index, usually with `useGridPage`. */
  selectedIndex: number
  /** The selected card is marked only while the grid has the focus. */
  isFocused: boolean
  /** Keep the function the same (useCallback) while the cards stay the same: a new one draws them all anew. */
  renderCard: (index: number, isHighlighted: boolean, size: GridCardSize) => ReactNode
  /** How many cards fit beside and below each other, whenever that changes. */
  onMetricsChange?: (metrics: BigPictureGridMetrics) => void
  /** The cards in view, whenever the grid is scrolled or changes its size. */
  onVisibleRange?: (first: number, last: number, scrollTop: number) => void
  /** Where a returning player left off; the selected card comes into view all the same. */
  initialScrollTop?: number
  /** For cards of another shape. */
  metricsGet?: typeof bigPictureGridMetrics
  /** More cards are on their way. */
  isLoadingMore?: boolean
}

const nothing = () => undefined
const SIZES_UNKNOWN = bigPictureGridMetrics(0, 0)

/**
 * Cards in rows as wide as the television, of which only those near the view exist. It follows the selected card and
 * takes no input itself.
 */
export function BigPictureCardGrid({
  count,
  selectedIndex,
  isFocused,
  renderCard,
  onMetricsChange = nothing,
  onVisibleRange,
  initialScrollTop = 0,
  metricsGet = bigPictureGridMetrics,
  isLoadingMore = false,
}: BigPictureCardGridProps) {
  const [metrics, setMetrics] = useState<BigPictureGridMetrics | null>(null)
  const { cardWidth, coverHeight, cardHeight, gapPx } = metrics ?? SIZES_UNKNOWN
  const grid = useGridRows({
    count,
    cellWidth: cardWidth,
    cellHeight: cardHeight,
    gap: gapPx,
    initialScrollTop,
    onVisibleRange,
  })
  const { scrollerRef, cellsRef, columns, rowsCount, rowHeight, rows } = grid
  const scrollTo = useSmoothScroll(scrollerRef)

  const latestOnMetrics = useRef(onMetricsChange)
  latestOnMetrics.current = onMetricsChange
  useLayoutEffect(() => {
    const scroller = scrollerRef.current!
    const measure = () => {
      if (scroller.clientWidth === 0) return
      const measured = metricsGet(scroller.clientWidth, scroller.clientHeight)
      setMetrics((held) => (JSON.stringify(held) === JSON.stringify(measured) ? held : measured))
      latestOnMetrics.current(measured)
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(scroller)
    return () => observer.disconnect()
  }, [scrollerRef, metricsGet])

  const selectedRow = Math.floor(selectedIndex / columns)
  const isShown = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the view follows when the selection changes its row, and not after the player has scrolled.
  useLayoutEffect(() => {
    const scroller = scrollerRef.current!
    const cells = cellsRef.current!
    if (count === 0 || columns !== metrics?.columns) return
    const top = cells.offsetTop + selectedRow * rowHeight
    const end = selectedRow === 0 ? 0 : scrollTopFor(scroller, top, top + cardHeight)
    if (isShown.current) scrollTo(end)
    else scroller.scrollTop = end
    isShown.current = true
  }, [selectedRow, rowHeight, columns, count > 0, isFocused])

  const rowNumbers = []
  for (let row = rows.first; row <= Math.min(rows.last, rowsCount - 1); row++) rowNumbers.push(row)
  return (
    <div ref={scrollerRef} className="bp-grid" onScroll={grid.onScroll}>
      <div ref={cellsRef} className="relative" style={{ height: Math.max(0, rowsCount * rowHeight - gapPx) }}>
        {rowNumbers.map((row) => (
          <CardRow
            key={row}
            first={row * columns}
            end={Math.min(count, (row + 1) * columns)}
            top={row * rowHeight}
            gap={gapPx}
            cardWidth={cardWidth}
            coverHeight={coverHeight}
            highlightedIndex={isFocused && row === selectedRow ? selectedIndex : -1}
            renderCard={renderCard}
          />
        ))}
      </div>
      {isLoadingMore && <Spinner size={30} className="py-4" />}
    </div>
  )
}

interface CardRowProps {
  /** The indices of its cards: from `first` to before `end`. */
  first: number
  end: number
  top: number
  gap: number
  cardWidth: number
  coverHeight: number
  highlightedIndex: number
  renderCard: BigPictureCardGridProps['renderCard']
}

const CardRow = memo(function CardRow({ first, end, top, gap, cardWidth, coverHeight, ...row }: CardRowProps) {
  const indices = Array.from({ length: end - first }, (_, at) => first + at)
  return (
    <div className="absolute left-0 flex" style={{ top, gap }}>
      {indices.map((index) => (
        <div key={index} className="shrink-0" style={{ width: cardWidth }}>
          {row.renderCard(index, index === row.highlightedIndex, { width: cardWidth, coverHeight })}
        </div>
      ))}
    </div>
  )
})
