import type { InputAction } from '../input/InputBus'
import { gridMoves, isGridMove } from './useGridNavigation'

export interface HubSectionSize {
  id: string
  /** The number of cards in the section. */
  count: number
  columns: number
}

export interface HubSelection {
  sectionId: string
  /** The selected card of each section, which serves again when the focus returns to it. */
  indexes: Partial<Record<string, number>>
}

const ROWS_PER_PAGE = 3

const clamp = (index: number, count: number) => Math.max(0, Math.min(count - 1, index))

/** The selected card of a section; the last one where there are fewer by now. */
export const hubIndexGet = ({ id, count }: HubSectionSize, { indexes }: HubSelection): number =>
  clamp(indexes[id] ?? 0, count)

/** Where a move leads in sections of cards that stand below each other. Null for an action that is no move. */
export function hubMove(sections: HubSectionSize[], selection: HubSelection, action: InputAction): HubSelection | null {
  const at = sections.findIndex(({ id }) => id === selection.sectionId)
  const section = sections[at]
  const index = section ? hubIndexGet(section, selection) : 0
  const select = ({ id }: HubSectionSize, next: number): HubSelection => ({
    sectionId: id,
    indexes: { ...selection.indexes, [id]: next },
  })
  if (isGridMove(action)) {
    if (!section) return selection
    const next = gridMoves(section.columns, section.count)[action](index)
    if (next >= 0) return select(section, next)
    const column = index % section.columns
    const above = action === 'moveUp' && sections[at - 1]
    const below = action === 'moveDown' && sections[at + 1]
    // In the last row above, in the first row below: the same column, or the row's last card.
    if (above) {
      const rowStart = Math.floor((above.count - 1) / above.columns) * above.columns
      return select(above, clamp(rowStart + column, above.count))
    }
    return below ? select(below, clamp(column, below.count)) : selection
  }
  if (action !== 'tabPrev' && action !== 'tabNext') return null
  if (!section) return selection
  const step = ROWS_PER_PAGE * section.columns
  return select(section, clamp(action === 'tabNext' ? index + step : index - step, section.count))
}
