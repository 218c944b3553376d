import { useEffect, useRef } from 'react'

/**
 * Closes a dialog, a panel or a question after asynchronous work, unless the player has left it meanwhile: he may have
 * opened the next one.
 */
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
