import type { PointerEvent } from 'react'

/**
 * For a bar on which a value is set by pressing or dragging: calls `onShare` with how far along the bar the pointer is,
 * from 0 to 1.
 */
export function useDragShare(onShare: (share: number) => void) {
  const shareReport = ({ currentTarget, clientX }: PointerEvent<HTMLElement>) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    if (width > 0) onShare(Math.min(1, Math.max(0, (clientX - left) / width)))
  }
  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      if (event.button !== 0) return
      event.currentTarget.setPointerCapture(event.pointerId)
      shareReport(event)
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      if (event.currentTarget.hasPointerCapture(event.pointerId)) shareReport(event)
    },
  }
}
