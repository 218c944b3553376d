import { type RefObject, useEffect, useRef } from 'react'

/** Calls back when the mouse is pressed anywhere but in these elements, as long as `isActive`. */
export function useOutsidePress(refs: RefObject<HTMLElement | null>[], isActive: boolean, onPress: () => void) {
  const latest = useRef({ refs, onPress })
  latest.current = { refs, onPress }
  useEffect(() => {
    if (!isActive) return
    const onMouseDown = ({ target }: MouseEvent) => {
      const { refs, onPress } = latest.current
      if (!refs.some((ref) => ref.current?.contains(target as Node))) onPress()
    }
    document.addEventListener('mousedown', onMouseDown)
    return () => document.removeEventListener('mousedown', onMouseDown)
  }, [isActive])
}
