import { useEffect, useRef } from 'react'

/** Calls back when the player comes back to the window: files that he or an emulator has changed may be others now. */
export function useWindowReturn(onReturn: () => void): void {
  const latest = useRef(onReturn)
  latest.current = onReturn
  useEffect(() => {
    const listener = () => latest.current()
    window.addEventListener('focus', listener)
    return () => window.removeEventListener('focus', listener)
  }, [])
}
