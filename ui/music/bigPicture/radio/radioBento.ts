// Where the cards of radio stations stand on the television: three columns, in which large cards span three rows.
export const RADIO_BENTO_COLUMNS = 3
export const RADIO_FEATURED_ROW_SPAN = 3
/** The width of a large card, as a share of a column. */
const POSTER_SHARE = 0.75

export interface RadioBentoCell {
  /** In the list of stations. */
  index: number
  col: number
  row: number
  rowSpan: number
}

/** The sizes with which a large card is a square. In pixels. */
export function radioBentoMetrics(
  containerWidth: number,
  gap: number,
  columns = RADIO_BENTO_COLUMNS,
  rows = RADIO_FEATURED_ROW_SPAN,
): { posterSize: number; rowHeight: number } {
  if (containerWidth <= 0 || columns <= 0 || rows <= 0) return { posterSize: 0, rowHeight: 0 }
  const posterSize = ((containerWidth - gap * (columns - 1)) / columns) * POSTER_SHARE
  return { posterSize, rowHeight: (posterSize - gap * (rows - 1)) / rows }
}

/** As a value of `grid-template-columns`: columns that begin with a large card are as wide as it. */
export function radioBentoColumnTemplate(
  posterSize: number,
  featuredColumns: number,
  columns = RADIO_BENTO_COLUMNS,
): string {
  const featured = Math.max(0, Math.min(columns, featuredColumns))
  const share = 'minmax(0, 1fr)'
  return Array.from({ length: columns }, (_, at) => (at < featured && posterSize > 0 ? `${posterSize}px` : share)).join(
    ' ',
  )
}

/** Places the cards one after the other; later ones flow around the large ones. */
export function radioBentoPlace(count: number, featured?: number | ReadonlySet<number> | null): RadioBentoCell[] {
  const isFeatured = (index: number) => (typeof featured === 'number' ? index === featured : featured?.has(index))
  const occupied = new Set<string>()
  let [col, row] = [0, 0]
  const step = () => {
    col++
    if (col < RADIO_BENTO_COLUMNS) return
    col = 0
    row++
  }
  return Array.from({ length: count }, (_, index) => {
    while (occupied.has(`${col} ${row}`)) step()
    const cell = { index, col, row, rowSpan: isFeatured(index) ? RADIO_FEATURED_ROW_SPAN : 1 }
    for (let below = 0; below < cell.rowSpan; below++) occupied.add(`${col} ${row + below}`)
    step()
    return cell
  })
}

export type RadioBentoDirection = 'left' | 'right' | 'up' | 'down'

/** The card that a direction leads to, or the same one where there is none. */
export function radioBentoNeighbor(cells: RadioBentoCell[], index: number, direction: RadioBentoDirection): number {
  const from = cells.find((cell) => cell.index === index)
  if (!from) return index
  const [col, row] = {
    left: [from.col - 1, from.row],
    right: [from.col + 1, from.row],
    up: [from.col, from.row - 1],
    down: [from.col, from.row + from.rowSpan],
  }[direction] as [number, number]
  const next = cells.find((cell) => cell.col === col && cell.row <= row && row < cell.row + cell.rowSpan)
  return next?.index ?? index
}
