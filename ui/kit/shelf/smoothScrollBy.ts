import { type GlideToken, scrollGlide } from '../glide'

/** Glides the horizontal scroll position of an element by `delta` pixels, no further than its ends. */
export const smoothScrollBy = (element: HTMLElement, delta: number, token: GlideToken, durationMs?: number): void =>
  scrollGlide(element, 'scrollLeft', element.scrollLeft + delta, token, durationMs)
