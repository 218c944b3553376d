import { type RefObject, useCallback, useEffect, useRef } from 'react'
import { type GlideToken, scrollGlide } from '../kit/glide'

/** Scrolls a container up and down; a call during a scroll goes on from where that one is. */
export function useSmoothScroll(container: RefObject<HTMLElement | null>, durationMs = 150): (top: number) => void {
  const glide = useRef<GlideToken>({ cancelled: false })
  useEffect(
    () => () => {
      glide.current.cancelled = true
    },
    [],
  )
  return useCallback(
    (top) => {
      glide.current.cancelled = true
      glide.current = { cancelled: false }
      if (container.current) scrollGlide(container.current, 'scrollTop', top, glide.current, durationMs)
    },
    [container, durationMs],
  )
}

/** Where a container has to scroll to, so that what lies between two heights of its content stands clear of its edges. */
export function scrollTopFor(container: HTMLElement, top: number, bottom: number, margin = 16): number {
  const { scrollTop, clientHeight } = container
  if (top < scrollTop + margin) return top - margin
  if (bottom > scrollTop + clientHeight - margin) return bottom - clientHeight + margin
  return scrollTop
}

/** How far below the start of a container's content an element in it stands. */
export const topWithin = (container: HTMLElement, element: Element): number =>
  element.getBoundingClientRect().top - container.getBoundingClientRect().top + container.scrollTop
