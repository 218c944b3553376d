import { useEffect, useRef } from 'react'

/** Closes the panel after work that took its time, unless the player has closed it himself and opened another. */
export function useCloseOnce(onClose: () => void): () => void {
  const isOpen = useRef(true)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return () => {
    if (isOpen.current) onClose()
  }
}
