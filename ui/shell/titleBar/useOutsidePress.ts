import { type RefObject, useEffect, useRef } from 'react'

/** Calls back when the mouse is pressed anywhere else, as long as `isActive`. */
export function useOutsidePress(ref: RefObject<HTMLElement | null>, isActive: boolean, onPress: () => void) {
  const latestOnPress = useRef(onPress)
  latestOnPress.current = onPress
  useEffect(() => {
    if (!isActive) return
    const onMouseDown = ({ target }: MouseEvent) => {
      if (!ref.current?.contains(target as Node)) latestOnPress.current()
    }
    document.addEventListener('mousedown', onMouseDown)
    return () => document.removeEventListener('mousedown', onMouseDown)
  }, [ref, isActive])
}
