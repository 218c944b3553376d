/** Stops its glide at the next frame once `cancelled` is set. */
export interface GlideToken {
  cancelled: boolean
}

/** Glides the horizontal scroll position of an element by `delta` pixels, no further than its ends. */
export function smoothScrollBy(element: HTMLElement, delta: number, token: GlideToken, durationMs = 160): void {
  const start = element.scrollLeft
  const end = Math.min(Math.max(0, start + delta), Math.max(0, element.scrollWidth - element.clientWidth))
  if (end === start) return
  const startedAt = performance.now()
  const frame = () => {
    if (token.cancelled) return
    const progress = Math.min(1, (performance.now() - startedAt) / durationMs)
    element.scrollLeft = start + (end - start) * (1 - (1 - progress) ** 3)
    if (progress < 1) requestAnimationFrame(frame)
  }
  requestAnimationFrame(frame)
}
