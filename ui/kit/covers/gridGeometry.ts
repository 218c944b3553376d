// Where the cells of a grid stand, and which of them are in view.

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

/** The rows that lie between two heights of the grid; at least one. */
export function rowsBetween({ count, columns, rowHeight }: GridGeometry, top: number, bottom: number): RowRange {
  const lastRow = Math.max(0, Math.ceil(count / columns) - 1)
  const row = (height: number) => Math.min(lastRow, Math.max(0, Math.floor(height / rowHeight)))
  return { first: row(top), last: row(Math.max(top, bottom - 1)) }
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
