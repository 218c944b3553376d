import { isFieldKey } from '../runtime/RuntimeEmulator'

/**
 * Tracks whether the core's own menu is open, by counting the presses of F1: the core does not tell. No state is saved
 * while it is open, since the thumbnail would show the menu.
 */
export function coreMenuWatch(isPaused: () => boolean) {
  let isOpen = false
  const onKey = (event: KeyboardEvent) => {
    // The core ignores F1 in a text field. Counted here, it would stop the auto-saves.
    const isHeard = !event.repeat && !isFieldKey(event) && !isPaused()
    if (event.key === 'F1' && isHeard) isOpen = !isOpen
  }
  window.addEventListener('keydown', onKey, true)
  return { isOpen: () => isOpen, unwatch: () => window.removeEventListener('keydown', onKey, true) }
}
