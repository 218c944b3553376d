import type { InputAction } from '../../input/InputBus'
import { gridMoves, isGridMove } from './useGridNavigation'
import { useLiveState } from './useLiveState'

interface CardSelectionOptions {
  columns: number
  count: number
  /** So far L1 and R1 go. */
  rowsPerPage?: number
  initialIndex?: number
}

/**
 * The selected card of a page that shows one grid. `selectionMove` takes an action and answers "moved", "edge" where the
 * grid ends in that direction, and null for an action that moves nothing.
 */
export function useCardSelection({ columns, count, rowsPerPage = 3, initialIndex = 0 }: CardSelectionOptions) {
  const [selectedIndex, selectedIndexSet, selectedIndexGet] = useLiveState(initialIndex)

  const selectionMove = (action: InputAction): 'moved' | 'edge' | null => {
    const index = selectedIndexGet()
    const page = Math.max(1, rowsPerPage * columns)
    let next: number
    if (isGridMove(action)) next = gridMoves(columns, count)[action](index)
    else if (action === 'tabPrev') next = Math.max(0, index - page)
    else if (action === 'tabNext') next = Math.min(count - 1, index + page)
    else return null
    if (next < 0 || next === index) return 'edge'
    selectedIndexSet(next)
    return 'moved'
  }
  return { selectedIndex, selectedIndexSet, selectedIndexGet, selectionMove }
}
