/** Arguments as the player wrote them: a list, or one text in which double quotes hold words together. */
export function argsNormalize(value: unknown): string[] {
  if (value === undefined || value === null || value === '') return []
  const words = Array.isArray(value) ? value.map(String) : (String(value).match(/"[^"]*"|[^\s"]+/g) ?? [])
  const trimmed = words.map((word) => (Array.isArray(value) ? word : word.replace(/^"(.*)"$/s, '$1')).trim())
  return trimmed.filter(Boolean)
}

/** A backslash before the closing quote would be taken for part of the quote. */
const quoted = (value: string) => `"${value.replaceAll('"', '').replace(/\\+$/, '$&$&')}"`

/**
 * One line for the Windows command interpreter. Every argument stands in quotes, in which "&" and its like have no
 * meaning: without them a file named "a&b.exe" would run two commands.
 */
export const interpreterLine = (values: string[]): string =>
  `"${values.map((value) => (/^(\/\w+|start|call|@)$/i.test(value) ? value : quoted(value))).join(' ')}"`
