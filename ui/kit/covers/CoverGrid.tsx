import { memo, type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { cellMove, type GridGeometry, type GridMove, gridColumns, type RowRange, rowsBetween } from './gridGeometry'

export interface CoverGridHandle {
  /** Shows a cell and gives it the focus, also one that is far out of view. */
  cellFocus(index: number): void
  scrollTo(top: number): void
}

export interface CoverGridProps {
  count: number
  /** In pixels, as the height, which includes what stands below the picture. */
  cellWidth: number
  cellHeight: number
  gap?: number
  /** Lets the cells grow until they fill their row: as much in height for each pixel in width, 4/3 for a 3:4 picture. */
  growth?: number
  /** Keep the function the same (useCallback) while the cells stay the same: a new one draws them all anew. */
  renderCell: (index: number) => ReactNode
  /** The cells in view, whenever the grid is scrolled or changes its size. */
  onVisibleRange?: (first: number, last: number, scrollTop: number) => void
  /** Where a returning player left off. */
  initialScrollTop?: number
  /** Scrolls with the cells, above them. */
  header?: ReactNode
  className?: string
  ref?: Ref<CoverGridHandle>
}

// Covers beyond the view are loaded before the player gets there.
const ROWS_AHEAD = 3

// What a simulated page without sizes shows.
const HEIGHT_UNKNOWN = 800

const MOVES = new Set<string>(['moveUp', 'moveDown', 'moveLeft', 'moveRight'] satisfies GridMove[])

/**
 * Equal cells in rows, of which only those near the view exist, so that ten thousand are as quick as ten. The focus
 * belongs to an index: arrow keys and gamepad move it from cell to cell, also to rows that did not exist yet, and it is
 * still there when its row comes back into view.
 */
export function CoverGrid({
  count,
  cellWidth: cellWidthLeast,
  cellHeight: cellHeightLeast,
  gap = 24,
  growth,
  renderCell,
  onVisibleRange,
  initialScrollTop = 0,
  header,
  className = '',
  ref,
}: CoverGridProps) {
  const scrollerRef = useRef<HTMLDivElement>(null)
  const cellsRef = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  const [range, setRange] = useState<RowRange>({ first: 0, last: 0 })
  const [focusIndex, setFocusIndex] = useState<number | null>(null)
  const isRestored = useRef(false)

  const columns = gridColumns(width, cellWidthLeast, gap)
  const grown = growth === undefined || width === 0 ? 0 : (width - (columns - 1) * gap) / columns - cellWidthLeast
  const cellWidth = cellWidthLeast + grown
  const cellHeight = cellHeightLeast + grown * (growth ?? 0)
  const geometry: GridGeometry = { count, columns, rowHeight: cellHeight + gap }
  const { rowHeight } = geometry
  const rowsCount = Math.ceil(count / columns)

  const viewRead = () => {
    const scroller = scrollerRef.current
    const cells = cellsRef.current
    if (!scroller || !cells || count === 0) return
    const top = scroller.scrollTop - cells.offsetTop
    const bottom = top + (scroller.clientHeight || HEIGHT_UNKNOWN)
    const seen = rowsBetween(geometry, top, bottom)
    const first = Math.max(0, seen.first - ROWS_AHEAD)
    const last = Math.min(rowsCount - 1, seen.last + ROWS_AHEAD)
    setRange((range) => (range.first === first && range.last === last ? range : { first, last }))
    onVisibleRange?.(seen.first * columns, Math.min(count, (seen.last + 1) * columns) - 1, scroller.scrollTop)
  }
  const viewReadLatest = useRef(viewRead)
  viewReadLatest.current = viewRead

  useLayoutEffect(() => {
    const cells = cellsRef.current!
    const scroller = scrollerRef.current!
    const sizeRead = () => {
      setWidth(cells.clientWidth)
      viewReadLatest.current()
    }
    sizeRead()
    const observer = new ResizeObserver(sizeRead)
    observer.observe(cells)
    observer.observe(scroller)
    return () => observer.disconnect()
  }, [])

  // The same games stay in view when the window or the size of the covers changes.
  const firstSeen = useRef({ index: 0, rowHeight, columns })
  useLayoutEffect(() => {
    const scroller = scrollerRef.current!
    const before = firstSeen.current
    if (!isRestored.current && count > 0 && width > 0) {
      isRestored.current = true
      scroller.scrollTop = initialScrollTop
    } else if (isRestored.current && (before.columns !== columns || before.rowHeight !== rowHeight)) {
      const row = Math.floor(scroller.scrollTop / before.rowHeight)
      const within = scroller.scrollTop / before.rowHeight - row
      scroller.scrollTop = (Math.floor((row * before.columns) / columns) + within) * rowHeight
    }
    firstSeen.current = { index: 0, rowHeight, columns }
    viewReadLatest.current()
  }, [count, width, columns, rowHeight, initialScrollTop])

  const cellFocus = (index: number) => {
    flushSync(() => setFocusIndex(index))
    const cell = cellsRef.current?.querySelector<HTMLElement>(`[data-cell="${index}"]`)
    if (!cell) return
    cellTarget(cell).focus({ focusVisible: true, preventScroll: true } as FocusOptions)
    cell.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }

  useInputScope((action, device) => {
    const holder = focusHolder()
    const cell = holder?.closest<HTMLElement>('[data-cell]')
    if (!holder || !cell || !MOVES.has(action) || !cellsRef.current?.contains(cell)) return false
    // Arrows scroll the page until the Tab key or a gamepad has placed the focus.
    if (device === 'keyboard' && !holder.matches(':focus-visible')) return false
    const next = cellMove(geometry, Number(cell.dataset.cell), action as GridMove)
    if (next === null) return false
    cellFocus(next)
    return true
  })

  useImperativeHandle(ref, () => ({
    cellFocus,
    scrollTo: (top) => scrollerRef.current?.scrollTo({ top }),
  }))

  const rows = rowsShown(range, rowsCount, focusIndex === null ? null : Math.floor(focusIndex / columns))
  return (
    <div ref={scrollerRef} className={`cover-grid ${className}`} onScroll={viewRead}>
      {header}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only follows the focus of its cells. */}
      <div
        ref={cellsRef}
        className="cover-grid-cells"
        style={{ height: Math.max(0, rowsCount * rowHeight - gap) }}
        onFocus={({ target }) => {
          const cell = target.closest<HTMLElement>('[data-cell]')
          if (cell) setFocusIndex(Number(cell.dataset.cell))
        }}
        onBlur={({ relatedTarget, currentTarget }) => {
          // Another window in front takes the focus only for a while.
          if (document.hasFocus() && !currentTarget.contains(relatedTarget)) setFocusIndex(null)
        }}
      >
        {rows.map((row) => (
          <GridRow
            key={row}
            first={row * columns}
            end={Math.min(count, (row + 1) * columns)}
            top={row * rowHeight}
            cellWidth={cellWidth}
            cellHeight={cellHeight}
            gap={gap}
            focusIndex={focusIndex !== null && Math.floor(focusIndex / columns) === row ? focusIndex : null}
            renderCell={renderCell}
          />
        ))}
      </div>
    </div>
  )
}

/** The row that holds the focus exists wherever it is: a focus on nothing would start from the top again. */
function rowsShown({ first, last }: RowRange, rowsCount: number, focusRow: number | null): number[] {
  const rows = []
  for (let row = first; row <= Math.min(last, rowsCount - 1); row++) rows.push(row)
  if (focusRow !== null && focusRow < rowsCount && (focusRow < first || focusRow > last)) rows.push(focusRow)
  return rows
}

/** What takes the focus in a cell; the cell itself while there is nothing in it to press. */
const cellTarget = (cell: HTMLElement) => cell.querySelector<HTMLElement>('button, a[href], [tabindex="0"]') ?? cell

interface GridRowProps {
  first: number
  end: number
  top: number
  cellWidth: number
  cellHeight: number
  gap: number
  /** Of the cell in this row that has the focus. */
  focusIndex: number | null
  renderCell: (index: number) => ReactNode
}

const GridRow = memo(function GridRow({
  first,
  end,
  top,
  cellWidth,
  cellHeight,
  gap,
  focusIndex,
  renderCell,
}: GridRowProps) {
  const ref = useRef<HTMLDivElement>(null)

  // What had the focus may be gone: a game has taken the place of its loading card.
  useLayoutEffect(() => {
    if (focusIndex === null || focusHolder()) return
    const cell = ref.current?.querySelector<HTMLElement>(`[data-cell="${focusIndex}"]`)
    if (cell) cellTarget(cell).focus({ focusVisible: true, preventScroll: true } as FocusOptions)
  })

  const indices = Array.from({ length: end - first }, (_, at) => first + at)
  return (
    <div ref={ref} className="cover-grid-row" style={{ transform: `translateY(${top}px)`, gap }}>
      {indices.map((index) => (
        <div
          key={index}
          data-cell={index}
          tabIndex={-1}
          className="cover-grid-cell"
          style={{ width: cellWidth, height: cellHeight }}
        >
          {renderCell(index)}
        </div>
      ))}
    </div>
  )
})
