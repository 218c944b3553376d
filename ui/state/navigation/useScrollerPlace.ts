import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { useScrollPlace } from './screenPlaces'

interface ScrollerPlace {
  /** For the element that scrolls the whole page. */
  ref: RefObject<HTMLDivElement | null>
  /** The player has come back to a place further down. */
  isReturning: boolean
}

/** Restores the scroll position of a page that scrolls as a whole. */
export function useScrollerPlace(): ScrollerPlace {
  const [scrollTop, scrollTopSave] = useScrollPlace()
  const ref = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (ref.current) ref.current.scrollTop = scrollTop
  }, [scrollTop])
  useEffect(() => {
    const scroller = ref.current
    if (!scroller) return
    const onScroll = () => scrollTopSave(scroller.scrollTop)
    scroller.addEventListener('scroll', onScroll, { passive: true })
    return () => scroller.removeEventListener('scroll', onScroll)
  }, [scrollTopSave])
  return { ref, isReturning: scrollTop > 0 }
}
