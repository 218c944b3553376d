/*
 * Checks `isBrowserShortcut` with made-up Ctrl presses: copy and redo stay with the page and print
 * is taken from the browser, whatever character the layout writes.
 */
import { expect, test } from 'vitest'
import { isBrowserShortcut } from './shortcutsGuard'

const press = (key: string, keyCode: number, modifiers: KeyboardEventInit = {}) =>
  new KeyboardEvent('keydown', { key, keyCode, ctrlKey: true, ...modifiers })

test.each([
  { layout: 'English', copy: 'c', redo: 'Z', print: 'p' },
  { layout: 'Russian', copy: 'с', redo: 'Я', print: 'з' },
  { layout: 'Greek', copy: 'ψ', redo: 'Ζ', print: 'π' },
  { layout: 'Arabic', copy: 'ؤ', redo: '~', print: 'ح' },
])('texts are edited with Ctrl on a keyboard with the $layout layout', ({ copy, redo, print }) => {
  // The key codes 67, 90 and 80 are the same for each layout.
  const shortcuts = [press(copy, 67), press(redo, 90, { shiftKey: true }), press(print, 80)]
  expect(shortcuts.map((event) => isBrowserShortcut(event, false, false))).toEqual([false, false, true])
})
