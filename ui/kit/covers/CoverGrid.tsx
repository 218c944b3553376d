import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { type GlideToken, scrollGlide } from '../glide'
import { cellElement, GridRow } from './GridRow'
import { cellMove, type GridMove, type RowRange } from './gridGeometry'
import { useGridRows } from './useGridRows'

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
  /** As many cells in each row, whatever their width. Needs `growth`. */
  targetColumns?: number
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

const MOVES = new Set<string>(['moveUp', 'moveDown', 'moveLeft', 'moveRight'] satisfies GridMove[])

/**
 * Equal cells in rows, of which only those near the view exist, so that ten thousand are as quick as ten. The focus
 * belongs to an index: arrow keys and gamepad move it from cell to cell, also to rows that did not exist yet, and it is
 * still there when its row comes back into view.
 */
export function CoverGrid({
  count,
  cellWidth,
  cellHeight,
  gap = 24,
  growth,
  targetColumns,
  renderCell,
  onVisibleRange,
  initialScrollTop = 0,
  header,
  className = '',
  ref,
}: CoverGridProps) {
  const grid = useGridRows({
    count,
    cellWidth,
    cellHeight,
    gap,
    growth,
    targetColumns,
    initialScrollTop,
    onVisibleRange,
  })
  const { scrollerRef, cellsRef, columns, rowsCount, rowHeight } = grid
  const [focusIndex, setFocusIndex] = useState<number | null>(null)
  const glide = useRef<GlideToken>({ cancelled: false })

  const cellFocus = (index: number) => {
    flushSync(() => setFocusIndex(index))
    const element = cellsRef.current && cellElement(cellsRef.current, index)
    if (!element) return
    element.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
    rowShow(Math.floor(index / columns))
  }

  /** Scrolls until the row stands clear of the edges, with a part of the next one to tell that the grid goes on. */
  const rowShow = (row: number) => {
    const scroller = scrollerRef.current!
    const top = cellsRef.current!.offsetTop + row * rowHeight
    const margin = Math.max(gap, Math.min(rowHeight / 3, (scroller.clientHeight - rowHeight) / 2))
    const lowest = row === 0 ? 0 : top - margin
    const highest = top + rowHeight + margin - scroller.clientHeight
    glide.current.cancelled = true
    glide.current = { cancelled: false }
    scrollGlide(scroller, 'scrollTop', Math.min(Math.max(scroller.scrollTop, highest), lowest), glide.current)
  }

  useInputScope((action, device) => {
    const holder = focusHolder()
    const cell = holder?.closest<HTMLElement>('[data-cell]')
    if (!holder || !cell || !MOVES.has(action) || !cellsRef.current?.contains(cell)) return false
    // Arrows scroll the page until the Tab key or a gamepad has placed the focus.
    if (device === 'keyboard' && !holder.matches(':focus-visible')) return false
    const next = cellMove({ count, columns }, Number(cell.dataset.cell), action as GridMove)
    if (next === null) return false
    cellFocus(next)
    return true
  })

  useImperativeHandle(ref, () => ({
    cellFocus,
    scrollTo: (top) => scrollerRef.current?.scrollTo({ top }),
  }))

  const focusRow = focusIndex === null ? null : Math.floor(focusIndex / columns)
  return (
    <div ref={scrollerRef} className={`cover-grid ${className}`} onScroll={grid.onScroll}>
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
          // The focus is not lost when another window comes to the front.
          if (document.hasFocus() && !currentTarget.contains(relatedTarget)) setFocusIndex(null)
        }}
      >
        {rowNumbers(grid.rows, rowsCount, focusRow).map((row) => (
          <GridRow
            key={row}
            first={row * columns}
            end={Math.min(count, (row + 1) * columns)}
            top={row * rowHeight}
            cellWidth={grid.cellWidth}
            cellHeight={grid.cellHeight}
            gap={gap}
            focusIndex={row === focusRow ? focusIndex : null}
            renderCell={renderCell}
          />
        ))}
      </div>
    </div>
  )
}

/**
 * The row with the focused cell is kept also out of view: if it were removed, the next arrow key would start from the
 * top.
 */
function rowNumbers({ first, last }: RowRange, rowsCount: number, focusRow: number | null): number[] {
  const rows = []
  for (let row = first; row <= Math.min(last, rowsCount - 1); row++) rows.push(row)
  if (focusRow !== null && focusRow < rowsCount && (focusRow < first || focusRow > last)) rows.push(focusRow)
  return rows
}
