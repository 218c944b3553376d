// Where the cells of a grid stand, and which of its rows exist.

export interface GridGeometry {
  count: number
  columns: number
  /** From the top of one row to the top of the next. */
  rowHeight: number
}

export const gridColumns = (width: number, cellWidth: number, gap: number) =>
  Math.max(1, Math.floor((width + gap) / (cellWidth + gap)))

export interface RowRange {
  first: number
  last: number
}

export const isSameRange = (one: RowRange, other: RowRange) => one.first === other.first && one.last === other.last

/** The rows that lie between two heights of the grid; at least one. */
export function rowsBetween({ count, columns, rowHeight }: GridGeometry, top: number, bottom: number): RowRange {
  const lastRow = Math.max(0, Math.ceil(count / columns) - 1)
  const row = (height: number) => Math.min(lastRow, Math.max(0, Math.floor(height / rowHeight)))
  return { first: row(top), last: row(Math.max(top, bottom - 1)) }
}

/** How many heights of the view are made ready ahead of a scrolling player, so that the covers there have loaded. */
const VIEWS_AHEAD = 1.25

/** The rows worth having: those in view, many of those to come and one of those left behind. */
export function rowsWanted({ first, last }: RowRange, isUpwards: boolean, rowsCount: number): RowRange {
  const ahead = Math.ceil((last - first + 1) * VIEWS_AHEAD)
  const [above, below] = isUpwards ? [ahead, 1] : [1, ahead]
  return { first: Math.max(0, first - above), last: Math.min(rowsCount - 1, last + below) }
}

/** Of the rows that exist those that are still wanted, and what has come into view. */
export function rowsKeep(existing: RowRange, seen: RowRange, wanted: RowRange): RowRange {
  const isFar = existing.first > seen.last + 1 || existing.last < seen.first - 1
  if (isFar) return seen
  return {
    first: Math.min(seen.first, Math.max(existing.first, wanted.first)),
    last: Math.max(seen.last, Math.min(existing.last, wanted.last)),
  }
}

/** One row more on the way to those that are wanted, so that no single frame has much to do. */
export function rowsGrow({ first, last }: RowRange, wanted: RowRange): RowRange {
  const isLongerBelow = wanted.last - last >= first - wanted.first
  return isLongerBelow ? { first, last: Math.min(last + 1, wanted.last) } : { first: first - 1, last }
}

export type GridMove = 'moveUp' | 'moveDown' | 'moveLeft' | 'moveRight'

/** The cell that a move leads to; null where it leaves the grid. */
export function cellMove({ count, columns }: Omit<GridGeometry, 'rowHeight'>, from: number, move: GridMove) {
  const column = from % columns
  switch (move) {
    case 'moveLeft':
      return column > 0 ? from - 1 : null
    case 'moveRight':
      // There is nothing beside the end of a row, so the player stays on it.
      return column < columns - 1 && from + 1 < count ? from + 1 : from
    case 'moveUp':
      return from >= columns ? from - columns : null
    case 'moveDown': {
      const isLastRow = from - column + columns >= count
      // A shorter last row is reached from everywhere above it.
      return isLastRow ? null : Math.min(from + columns, count - 1)
    }
  }
}
