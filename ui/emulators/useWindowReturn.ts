import { useEffect, useEffectEvent } from 'react'

/** Calls back when the player comes back to the window: files that he or an emulator has changed may be others now. */
export function useWindowReturn(onReturn: () => void): void {
  const returnTell = useEffectEvent(onReturn)
  useEffect(() => {
    const listener = () => returnTell()
    window.addEventListener('focus', listener)
    return () => window.removeEventListener('focus', listener)
  }, [])
}
