import { useMemo } from 'react'

export interface GridMoves {
  moveUp(index: number): number
  moveDown(index: number): number
  moveLeft(index: number): number
  moveRight(index: number): number
}

export function gridMoves(columns: number, count: number): GridMoves {
  const within = (index: number) => (index >= 0 && index < count ? index : -1)
  return {
    moveUp: (index) => within(index - columns),
    moveDown: (index) => within(index + columns),
    moveLeft: (index) => (index % columns === 0 ? -1 : within(index - 1)),
    moveRight: (index) => ((index + 1) % columns === 0 ? -1 : within(index + 1)),
  }
}

/** The card that each direction leads to in a grid; -1 where it leaves the grid, and the screen decides what follows. */
export const useGridNavigation = (columns: number, count: number): GridMoves =>
  useMemo(() => gridMoves(columns, count), [columns, count])

export const isGridMove = (action: string): action is keyof GridMoves => action.startsWith('move')
