import { useIsShown } from './useIsShown'

/**
 * Closes a dialog, a panel or a question after asynchronous work, unless the player has left it meanwhile: he may have
 * opened the next one.
 */
export function useCloseOnce(onClose: () => void): () => void {
  const isOpen = useIsShown()
  return () => {
    if (isOpen()) onClose()
  }
}
