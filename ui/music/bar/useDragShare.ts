import type { PointerEvent } from 'react'

/**
 * For a bar on which the player sets a value by pressing or dragging: tells how far along the bar the pointer is, from 0
 * to 1.
 */
export function useDragShare(onShare: (share: number) => void) {
  const tell = ({ currentTarget, clientX }: PointerEvent<HTMLElement>) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    if (width > 0) onShare(Math.min(1, Math.max(0, (clientX - left) / width)))
  }
  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      if (event.button !== 0) return
      event.currentTarget.setPointerCapture(event.pointerId)
      tell(event)
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      if (event.currentTarget.hasPointerCapture(event.pointerId)) tell(event)
    },
  }
}
