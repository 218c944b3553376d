// Where the controls of the author's sidebar stand, and how arrow keys and gamepad lead from one to the next.
import type { InputAction } from '../input/InputBus'

export const AUTHOR_FRAME_CONTROLS = [
  'pause',
  'rewind60',
  'rewind10',
  'rewind1',
  'advance1',
  'advance10',
  'advance60',
] as const

const AUTHOR_FOCUS_ROWS = [
  ['challenge'],
  AUTHOR_FRAME_CONTROLS,
  ['cheats'],
  ['loadState'],
  ['load'],
  ['capture'],
  ['limit', 'twoStar', 'threeStar', 'rainbow'],
  ['save'],
  ['test'],
  ['publish'],
] as const

export type AuthorControlId = (typeof AUTHOR_FOCUS_ROWS)[number][number]
type FocusGrid = readonly (readonly AuthorControlId[])[]

/** The rows without the controls that cannot be used now. */
export const authorFocusGrid = (isSkipped: (id: AuthorControlId) => boolean): FocusGrid =>
  AUTHOR_FOCUS_ROWS.map((row) => row.filter((id) => !isSkipped(id))).filter((row) => row.length > 0)

/** The control with the focus: the given one, or the first when that one cannot be used now. */
export const authorFocusKeep = (grid: FocusGrid, id: AuthorControlId): AuthorControlId =>
  grid.some((row) => row.includes(id)) ? id : (grid[0]?.[0] ?? 'challenge')

const STEPS: Partial<Record<InputAction, { rows: number; columns: number }>> = {
  moveUp: { rows: -1, columns: 0 },
  moveDown: { rows: 1, columns: 0 },
  moveLeft: { rows: 0, columns: -1 },
  moveRight: { rows: 0, columns: 1 },
}

/** Null for an action that moves nothing. */
export function authorFocusMove(grid: FocusGrid, id: AuthorControlId, action: InputAction): AuthorControlId | null {
  const step = STEPS[action]
  if (!step) return null
  const at = grid.findIndex((row) => row.includes(id))
  const row = grid[at]
  if (!row) return authorFocusKeep(grid, id)
  const column = row.indexOf(id) + step.columns
  const target = grid[at + step.rows] ?? row
  // A row that is shorter ends earlier.
  return target[step.rows ? Math.min(column, target.length - 1) : column] ?? id
}
