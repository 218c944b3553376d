// Switches off the browser's shortcuts: new window, print, find, reload, zoom, close ... The page still gets every key
// event.

// With Ctrl or Cmd these edit a text, and keep working.
const EDITING_KEYS = new Set(['a', 'c', 'v', 'x', 'z', 'y', 'insert', 'backspace', 'delete', 'home', 'end', 'enter'])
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
  window.addEventListener('blur', () => wheelGuardSet(false))
  // The browser's context menu leads out of the program: search the web, inspect the page.
  window.addEventListener('contextmenu', (event) => event.preventDefault(), true)
}

export function isBrowserShortcut(
  event: Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'altKey' | 'metaKey' | 'shiftKey' | 'getModifierState'>,
  isMac: boolean,
  hasDeveloperTools: boolean,
): boolean {
  const key = event.key.toLowerCase()
  if (/^f\d+$/.test(key)) return !(key === 'f12' && hasDeveloperTools)
  if (key.startsWith('browser') || (key === 'escape' && event.shiftKey)) return true
  const isCommand = isMac ? event.metaKey || event.ctrlKey : event.ctrlKey
  if (isCommand && event.shiftKey && hasDeveloperTools && DEVELOPER_KEYS.has(key)) return false
  // AltGr writes characters on many keyboards, as Option does on a Mac.
  if (event.getModifierState('AltGraph')) return false
  if (isCommand)
    return event.altKey || !(EDITING_KEYS.has(key) || ARROW_KEYS.has(key)) || (event.shiftKey && key === 'c')
  if (event.altKey) return !isMac && key !== 'alt' && key !== 'f4'
  return false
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
