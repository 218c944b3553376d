import { useEffect, useRef, useState } from 'react'
import { focusRemember } from '../input/focusSteering'

/** Moves the focus into the element while it is shown, so that keys reach it, and afterwards back to where it was. */
export function useFocusInside() {
  const ref = useRef<HTMLDivElement>(null)
  // Read while rendering, because a field inside can take the focus by `autoFocus` before an effect runs.
  const [focusRestore] = useState(focusRemember)
  useEffect(() => {
    if (!ref.current?.contains(document.activeElement)) ref.current?.focus({ preventScroll: true })
    return focusRestore
  }, [focusRestore])
  return ref
}
