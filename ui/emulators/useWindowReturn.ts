import { useEffect, useEffectEvent } from 'react'

/** Calls back when the window gets the focus. The player or an emulator may have changed files meanwhile. */
export function useWindowReturn(onReturn: () => void): void {
  const returnTell = useEffectEvent(onReturn)
  useEffect(() => {
    const listener = () => returnTell()
    window.addEventListener('focus', listener)
    return () => window.removeEventListener('focus', listener)
  }, [])
}
