import { useEffect, useRef } from 'react'

/** Keys pressed from the opening on belong to the element, and afterwards to where they went before. */
export function useFocusInside() {
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const focusBefore = document.activeElement
    if (!ref.current?.contains(focusBefore)) ref.current?.focus({ preventScroll: true })
    return () => {
      if (focusBefore instanceof HTMLElement && focusBefore.isConnected) focusBefore.focus({ preventScroll: true })
    }
  }, [])
  return ref
}
