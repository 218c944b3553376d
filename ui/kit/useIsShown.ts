import { useCallback, useEffect, useRef } from 'react'

/** For answers that arrive late: tells whether the screen that asked is still there. */
export function useIsShown(): () => boolean {
  const isShown = useRef(true)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])
  return useCallback(() => isShown.current, [])
}
