/**
 * What a key stands for while Ctrl or Cmd is held: a Latin letter, or the key's name in small letters. On a Russian
 * keyboard Ctrl+C has the `key` "с", and on an Arabic one Ctrl+Shift+Z has "~". `keyCode` is that of the Latin letter in
 * every layout, and the browser itself decides by it.
 */
export function shortcutKey({ key, keyCode }: Pick<KeyboardEvent, 'key' | 'keyCode'>): string {
  const isLetter = keyCode >= 65 && keyCode <= 90
  return (isLetter ? String.fromCharCode(keyCode) : key).toLowerCase()
}
