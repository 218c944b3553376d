import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import {
  type GridGeometry,
  gridColumns,
  isSameRange,
  type RowRange,
  rowsBetween,
  rowsGrow,
  rowsKeep,
  rowsWanted,
} from './gridGeometry'

interface GridRowsOptions {
  count: number
  cellWidth: number
  cellHeight: number
  gap: number
  growth?: number
  targetColumns?: number
  initialScrollTop: number
  onVisibleRange?: (first: number, last: number, scrollTop: number) => void
}

/** The grid counts as standing still this long after the last scroll event. */
const SCROLL_PAUSE_MS = 250

const FRAME_MS = 16
const COVER_LOADING = '.cover-picture:not([data-loaded])'
/** Rows out of view do not wait longer than this for a cover that does not load. */
const COVER_WAIT_MS = 500

// What a simulated page without sizes shows.
const HEIGHT_UNKNOWN = 800

const NO_ROWS: RowRange = { first: 0, last: 0 }

/** Follows what is in view of a scrolling grid, and says which of its rows exist. */
export function useGridRows(options: GridRowsOptions) {
  const { count, gap, growth, initialScrollTop, onVisibleRange } = options
  const scrollerRef = useRef<HTMLDivElement>(null)
  const cellsRef = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  const [rows, setRows] = useState(NO_ROWS)
  const view = useRef({ wanted: NO_ROWS, scrollTop: 0 })

  const columns = options.targetColumns ?? gridColumns(width, options.cellWidth, gap)
  const room = growth === undefined || width === 0 ? 0 : (width - (columns - 1) * gap) / columns - options.cellWidth
  const cellWidth = options.cellWidth + room
  const cellHeight = options.cellHeight + room * (growth ?? 0)
  const rowHeight = cellHeight + gap
  const geometry: GridGeometry = { count, columns, rowHeight }
  const rowsCount = Math.ceil(count / columns)

  const rowsChange = useCallback((change: (rows: RowRange) => RowRange) => {
    setRows((rows) => {
      const next = change(rows)
      return isSameRange(rows, next) ? rows : next
    })
  }, [])

  const viewRead = () => {
    const scroller = scrollerRef.current!
    const cells = cellsRef.current!
    const isMeasured = width > 0 || cells.clientWidth === 0
    if (count === 0 || !isMeasured) return
    const { scrollTop } = scroller
    const top = scrollTop - cells.offsetTop
    const seen = rowsBetween(geometry, top, top + (scroller.clientHeight || HEIGHT_UNKNOWN))
    const wanted = rowsWanted(seen, scrollTop < view.current.scrollTop, rowsCount)
    view.current = { wanted, scrollTop }
    rowsChange((rows) => rowsKeep(rows, seen, wanted))
    onVisibleRange?.(seen.first * columns, Math.min(count, (seen.last + 1) * columns) - 1, scrollTop)
  }
  const onViewChange = useEffectEvent(viewRead)

  // Rows that are out of view come one after the other, each when the covers before it have loaded.
  useEffect(() => {
    if (isSameRange(rows, view.current.wanted)) return
    const endsAt = performance.now() + COVER_WAIT_MS
    const timer = setInterval(() => {
      if (performance.now() < endsAt && cellsRef.current?.querySelector(COVER_LOADING)) return
      clearInterval(timer)
      rowsChange((rows) => rowsGrow(rows, view.current.wanted))
    }, FRAME_MS)
    return () => clearInterval(timer)
  }, [rows, rowsChange])

  useLayoutEffect(() => {
    const sizeRead = () => {
      setWidth(cellsRef.current!.clientWidth)
      onViewChange()
    }
    sizeRead()
    const observer = new ResizeObserver(sizeRead)
    observer.observe(cellsRef.current!)
    observer.observe(scrollerRef.current!)
    return () => observer.disconnect()
  }, [])

  const drawnBefore = useRef<{ columns: number; rowHeight: number }>(undefined)
  useLayoutEffect(() => {
    if (count > 0 && width > 0) {
      const before = drawnBefore.current
      const scroller = scrollerRef.current!
      if (!before) scroller.scrollTop = initialScrollTop
      else if (before.columns !== columns || before.rowHeight !== rowHeight) {
        // The same games stay in view when the window or the size of the covers changes.
        const row = scroller.scrollTop / before.rowHeight
        const rowNow = Math.floor((Math.floor(row) * before.columns) / columns) + (row % 1)
        scroller.scrollTop = rowNow * rowHeight
      }
      drawnBefore.current = { columns, rowHeight }
    }
    onViewChange()
  }, [count, width, columns, rowHeight, initialScrollTop])

  const pauseTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(pauseTimer.current), [])
  const onScroll = () => {
    // Covers fade in only while the grid does not scroll.
    scrollerRef.current!.dataset.scrolling = ''
    clearTimeout(pauseTimer.current)
    pauseTimer.current = setTimeout(() => delete scrollerRef.current?.dataset.scrolling, SCROLL_PAUSE_MS)
    viewRead()
    // Covers that are still loading hold up the rows ahead, but not the one that comes into view next.
    rowsChange((rows) => rowsGrow(rows, view.current.wanted))
  }

  return { scrollerRef, cellsRef, columns, rowsCount, rowHeight, cellWidth, cellHeight, rows, onScroll }
}
