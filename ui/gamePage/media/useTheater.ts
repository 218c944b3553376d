import { useLayoutEffect, useRef } from 'react'
import { useTopLayer } from '../../input/useTopLayer'

/** Lifts an element above the whole window, title bar included, without drawing it anew. */
export function useTheater(isTheater: boolean, onClose: () => void) {
  const ref = useRef<HTMLDivElement>(null)
  useTopLayer([ref], isTheater, onClose, 'dialog')
  useLayoutEffect(() => {
    if (isTheater) ref.current?.showPopover()
  }, [isTheater])
  return ref
}
