import { isMotionReduced } from './isMotionReduced'

/** Stops its glide at the next frame once `cancelled` is set. */
export interface GlideToken {
  cancelled: boolean
}

/**
 * Glides the scroll position of an element to `end`, no further than its ends, quickly at first. It takes the same short
 * time for any way; the browser's own smooth scrolling starts anew with every step of a held key and falls behind.
 */
export function scrollGlide(
  element: HTMLElement,
  side: 'scrollLeft' | 'scrollTop',
  end: number,
  token: GlideToken,
  durationMs = 160,
): void {
  const start = element[side]
  const room =
    side === 'scrollLeft' ? element.scrollWidth - element.clientWidth : element.scrollHeight - element.clientHeight
  const way = Math.min(Math.max(0, end), Math.max(0, room)) - start
  if (way === 0) return
  if (isMotionReduced()) {
    element[side] = start + way
    return
  }
  const startedAt = performance.now()
  const frame = () => {
    if (token.cancelled) return
    const progress = Math.min(1, (performance.now() - startedAt) / durationMs)
    element[side] = start + way * (1 - (1 - progress) ** 3)
    if (progress < 1) requestAnimationFrame(frame)
  }
  requestAnimationFrame(frame)
}
