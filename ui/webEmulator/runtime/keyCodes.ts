/** RetroArch's names of keys, and the browser's key codes. */
const RETROARCH_KEY_CODES: Record<string, string | undefined> = {
  add: 'NumpadAdd',
  alt: 'AltLeft',
  backquote: 'Backquote',
  backspace: 'Backspace',
  capslock: 'CapsLock',
  comma: 'Comma',
  ctrl: 'ControlLeft',
  del: 'Delete',
  divide: 'NumpadDivide',
  down: 'ArrowDown',
  end: 'End',
  enter: 'Enter',
  equals: 'Equal',
  escape: 'Escape',
  home: 'Home',
  insert: 'Insert',
  kp_enter: 'NumpadEnter',
  kp_equals: 'NumpadEquals',
  kp_minus: 'NumpadSubtract',
  kp_period: 'NumpadDecimal',
  kp_plus: 'NumpadAdd',
  left: 'ArrowLeft',
  leftbracket: 'BracketLeft',
  minus: 'Minus',
  multiply: 'NumpadMultiply',
  numlock: 'NumLock',
  pagedown: 'PageDown',
  pageup: 'PageUp',
  pause: 'Pause',
  period: 'Period',
  print_screen: 'PrintScreen',
  quote: 'Quote',
  ralt: 'AltRight',
  rctrl: 'ControlRight',
  right: 'ArrowRight',
  rightbracket: 'BracketRight',
  rshift: 'ShiftRight',
  scroll_lock: 'ScrollLock',
  semicolon: 'Semicolon',
  shift: 'ShiftLeft',
  slash: 'Slash',
  space: 'Space',
  subtract: 'NumpadSubtract',
  tab: 'Tab',
  up: 'ArrowUp',
}

/**
 * Null means that no key is bound: for a missing or empty name, for 'nul', and for a name that
 * neither the patterns nor the table know.
 */
export function keyCodeOf(name: string | undefined): string | null {
  if (!name || name === 'nul') return null
  // One character is taken for a letter, so 'x' gives 'KeyX'. An 'f' ends here too, and only names
  // such as 'f5' reach the next pattern.
  if (name.length === 1) return `Key${name.toUpperCase()}`
  if (/^f\d{1,2}$/.test(name)) return name.toUpperCase()
  // 'num7' gives 'Digit7'. The pattern wants a digit, so 'numlock' passes on to the table.
  if (/^num\d$/.test(name)) return `Digit${name.slice(3)}`
  // 'keypad7' gives 'Numpad7'.
  if (/^keypad\d$/.test(name)) return `Numpad${name.slice(6)}`
  return RETROARCH_KEY_CODES[name] ?? null
}
