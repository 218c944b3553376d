import { useEffect, useEffectEvent } from 'react'

/** Calls back when the window gets the focus. The player or an emulator may have changed files meanwhile. */
export function useWindowReturn(onReturn: () => void): void {
  const onReturnLatest = useEffectEvent(onReturn)
  useEffect(() => {
    const listener = () => onReturnLatest()
    window.addEventListener('focus', listener)
    return () => window.removeEventListener('focus', listener)
  }, [])
}
