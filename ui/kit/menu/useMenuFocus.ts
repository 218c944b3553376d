import { useEffect, useRef } from 'react'

/** For what opens above the page: its first control takes the focus, and gives it back when it goes. */
export function useMenuFocus<Element extends HTMLElement = HTMLDivElement>() {
  const ref = useRef<Element>(null)
  useEffect(() => {
    const focusBefore = document.activeElement
    const focusVisible = focusBefore?.matches(':focus-visible') ?? false
    const first = ref.current?.querySelector<HTMLElement>('button:not(:disabled)')
    first?.focus({ preventScroll: true, focusVisible } as FocusOptions)
    return () => {
      if (focusBefore instanceof HTMLElement && focusBefore.isConnected)
        focusBefore.focus({ preventScroll: true, focusVisible } as FocusOptions)
    }
  }, [])
  return ref
}
