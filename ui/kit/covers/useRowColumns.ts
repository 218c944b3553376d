import { type RefObject, useLayoutEffect, useState } from 'react'
import { gridColumns } from './gridGeometry'

/** How many cards of a least width fit beside each other in an element; follows its size. */
export function useRowColumns(ref: RefObject<HTMLElement | null>, cardWidth: number, gap: number): number {
  const [columns, setColumns] = useState(1)
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    const measure = () => setColumns(gridColumns(element.clientWidth, cardWidth, gap))
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [ref, cardWidth, gap])
  return columns
}
