// Switches off the browser's shortcuts: new window, print, find, reload, zoom, close ... The page still gets every key
// event.
import { shortcutKey } from '../input/shortcutKey'

// With Ctrl or Cmd these edit a text, and keep working.
const EDITING_KEYS = new Set(['a', 'c', 'v', 'x', 'z', 'y', 'insert', 'backspace', 'delete', 'home', 'end', 'enter'])
const EDITING_KEYS_WITH_SHIFT = new Set(['v', 'z', 'home', 'end'])
const ARROW_KEYS = new Set(['arrowleft', 'arrowright', 'arrowup', 'arrowdown'])
const DEVELOPER_KEYS = new Set(['i', 'j', 'c'])

export function shortcutsGuard(hasDeveloperTools: boolean) {
  const isMac = navigator.platform.startsWith('Mac')

  window.addEventListener(
    'keydown',
    (event) => {
      if (isBrowserShortcut(event, isMac, hasDeveloperTools)) event.preventDefault()
      if (event.key === 'Control' || event.key === 'Meta') wheelGuardSet(true)
    },
    true,
  )
  window.addEventListener('keyup', () => wheelGuardSet(false), true)
  window.addEventListener('blur', () => {
    wheelGuardSet(false)
    setTimeout(focusTakeBack) // During this event the frame would keep the focus.
  })
  // The browser's context menu leads out of the program: search the web, inspect the page.
  window.addEventListener('contextmenu', (event) => event.preventDefault(), true)
}

export function isBrowserShortcut(event: KeyboardEvent, isMac: boolean, hasDeveloperTools: boolean): boolean {
  const key = shortcutKey(event)
  if (/^f\d+$/.test(key)) return !(key === 'f12' && hasDeveloperTools)
  if (key.startsWith('browser') || (key === 'escape' && event.shiftKey)) return true
  const isCommand = isMac ? event.metaKey || event.ctrlKey : event.ctrlKey
  if (isCommand && event.shiftKey && hasDeveloperTools && DEVELOPER_KEYS.has(key)) return false
  // AltGr writes characters on many keyboards, as Option does on a Mac.
  if (event.getModifierState('AltGraph')) return false
  if (isCommand) {
    // Cmd+Y shows the browser's history.
    if (event.altKey || (isMac && key === 'y')) return true
    return !(event.shiftKey ? EDITING_KEYS_WITH_SHIFT : EDITING_KEYS).has(key) && !ARROW_KEYS.has(key)
  }
  if (event.altKey) return !isMac && key !== 'alt' && key !== 'f4'
  return false
}

/** A trailer that the player has clicked would get all keys, and with them the browser's shortcuts. */
function focusTakeBack() {
  const frame = document.activeElement
  if (frame instanceof HTMLIFrameElement && frame.matches(':hover')) frame.blur()
}

// Ctrl and the wheel would zoom the page. The listener exists only while Ctrl is down, because scrolling waits for a
// wheel listener that is not passive.
let isWheelGuarded = false
function wheelGuardSet(isWanted: boolean) {
  if (isWanted === isWheelGuarded) return
  isWheelGuarded = isWanted
  if (isWanted) window.addEventListener('wheel', wheelStop, { passive: false })
  else window.removeEventListener('wheel', wheelStop)
}
const wheelStop = (event: Event) => event.preventDefault()
