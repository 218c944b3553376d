/*
 * Checks where `hubMove` leads between three stacked sections of unequal size, and what it answers
 * when there is nothing to move to.
 */
import { expect, test } from 'vitest'
import { hubMove } from './hubMove'

const sections = [
  { id: 'daily', count: 6, columns: 4 },
  { id: 'weekly', count: 2, columns: 4 },
  { id: 'playJam', count: 9, columns: 6 },
]

// Down from daily 3 would be 7, past its 6 cards, so the move goes on to weekly, where column 3 is
// cut to the last card, 1.
test.each([
  { from: ['daily', 3], action: 'moveRight', to: ['daily', 3] },
  { from: ['daily', 1], action: 'moveDown', to: ['daily', 5] },
  { from: ['daily', 3], action: 'moveDown', to: ['weekly', 1] },
  { from: ['playJam', 4], action: 'moveUp', to: ['weekly', 1] },
  { from: ['weekly', 1], action: 'moveUp', to: ['daily', 5] },
  { from: ['weekly', 0], action: 'moveUp', to: ['daily', 4] },
  { from: ['daily', 0], action: 'moveUp', to: ['daily', 0] },
  { from: ['playJam', 8], action: 'moveDown', to: ['playJam', 8] },
  { from: ['playJam', 1], action: 'tabNext', to: ['playJam', 8] },
  { from: ['playJam', 7], action: 'tabPrev', to: ['playJam', 0] },
] as const)('$action leads from $from to $to', ({ from: [sectionId, index], action, to }) => {
  // The table holds only moves and tabs, for which `hubMove` never returns null.
  const moved = hubMove(sections, { sectionId, indexes: { [sectionId]: index } }, action)!
  expect([moved.sectionId, moved.indexes[moved.sectionId]]).toEqual(to)
})

test('without sections moves lead nowhere, and other actions are for others', () => {
  const selection = { sectionId: 'daily', indexes: {} }
  // The same object, not an equal copy.
  expect(hubMove([], selection, 'moveDown')).toBe(selection)
  expect(hubMove(sections, selection, 'back')).toBeNull()
})
