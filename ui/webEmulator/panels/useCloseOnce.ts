import { useEffect, useRef } from 'react'

/** Closes the panel after asynchronous work, unless the player has closed it meanwhile and opened another. */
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
