import { isFieldKey } from '../runtime/RuntimeEmulator'

/**
 * F1 opens the core's own menu, of which the core tells nothing: the presses are counted. No state is saved while it is
 * open, as it would show the menu.
 */
export function coreMenuWatch(isPaused: () => boolean) {
  let isOpen = false
  const onKey = (event: KeyboardEvent) => {
    // The core does not hear what is typed into a field. Taken for an open menu, it would end the auto-saves.
    const isHeard = !event.repeat && !isFieldKey(event) && !isPaused()
    if (event.key === 'F1' && isHeard) isOpen = !isOpen
  }
  window.addEventListener('keydown', onKey, true)
  return { isOpen: () => isOpen, unwatch: () => window.removeEventListener('keydown', onKey, true) }
}
