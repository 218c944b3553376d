import type { RefObject } from 'react'
import { useElementSize } from '../useElementSize'
import { gridColumns } from './gridGeometry'

/** How many cards of a least width fit beside each other in an element; follows its size. */
export function useRowColumns(ref: RefObject<HTMLElement | null>, cardWidth: number, gap: number): number {
  const size = useElementSize(ref)
  return size ? gridColumns(size.width, cardWidth, gap) : 1
}
