// Names and passwords for other services stand in many emulators' settings. They never leave the computer.

const SIGN_IN_LINE = /^(\s*"?[\w.\- ]*(?:username|password|token)"?\s*[=:]\s*)(.*?)(,?\s*)$/i
const SIGN_IN_KEY = /(?:username|password|token)$/i

const blankOf = (value: string) => (/^["']/.test(value) ? '""' : '')

/** Blanks the value of every setting whose name ends in one of the three words. */
export const signInBlank = (text: string): string =>
  text.replace(/[^\r\n]+/g, (line) =>
    line.replace(SIGN_IN_LINE, (_, start, value, end) => `${start}${blankOf(value)}${end}`),
  )

/** Blanks the same settings in the parsed form of a file. */
export function signInBlankRecord(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(signInBlankRecord)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, part]) => [
      key,
      SIGN_IN_KEY.test(key) && typeof part !== 'object' ? '' : signInBlankRecord(part),
    ]),
  )
}

/** The stored text with the sign-in that this computer's file has. */
export function signInKeep(stored: string, local: string): string {
  const values = new Map<string, string>()
  let section = ''
  for (const line of local.split(/\r?\n/)) {
    if (/^\s*\[.*\]\s*$/.test(line)) section = line.trim().toLowerCase()
    const [, start, value] = SIGN_IN_LINE.exec(line) ?? []
    if (start && value) values.set(section + start.trim().toLowerCase(), value)
  }
  section = ''
  return stored.replace(/[^\r\n]+/g, (line) => {
    if (/^\s*\[.*\]\s*$/.test(line)) section = line.trim().toLowerCase()
    return line.replace(SIGN_IN_LINE, (whole, start: string, _value, end) => {
      const value = values.get(section + start.trim().toLowerCase())
      return value === undefined ? whole : `${start}${value}${end}`
    })
  })
}
