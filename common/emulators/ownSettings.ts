// Some settings of an emulator belong to one computer. Names and passwords for other services never leave it. Places
// (paths, names of files, servers) are sent with the rest, but are never taken from the cloud: whoever holds the player's
// session could have an emulator load a program by them, or send a password to his own server.

/** What stands before the value. A stored line may have any length, so no two parts of this match the same blanks. */
const SIGN_IN_START = /^[\w\s".-]*(?:username|password|token|stream_key)"?\s*[=:]\s*/i
const SIGN_IN_KEY = /(?:username|password|token|stream_key)$/i

/** Settings that hold a place even when their value is a plain word. Lists of places end in "s" or a number. */
const PLACE_KEY = /(?:dir|director(?:y|ie)|path|folder|root|(?<!g)host|server|address|script)(?:e?s)?\d*$/i
/** Settings that choose between places or open them to games, and RetroArch's ports for commands, which load cores. */
const SWITCH_KEY = /^(?:sort_save|use_custom_storage|user-id|hostfs|network_(?:cmd|remote))/i

const PLACES = [
  // A backslash also begins an escape that could stand for any other character.
  /\\|\.\./,
  // A URL, a drive, or RetroArch's own folder.
  /:\/|^["']*[a-z]:/i,
  // Variables, such as `%HOME%`, `$HOME` or `$(EmulatorDir)`.
  /%\w+%|\$[a-z({]/i,
  // An absolute path, also in a list. "Mega Drive / Genesis" is none.
  /^["']*\/|(?:^|[\s"';,|=(])(?:\/(?!\s)|~)/,
  // An address in the network.
  /\d\.\d+\.\d+\.\d|::/,
]
/** Besides numbers, only names of files and servers have a dot before a letter or digit. */
const NUMBER = /(?<![\w.])\d*\.\d+(?:e[-+]?\d+|x|[km]?hz|m?s|f|%)?(?![\w.])/gi
const FILE_OR_SERVER = /\.[^\s.,;:!?"')\]]/

const isPlace = (text: string) =>
  PLACES.some((place) => place.test(text)) || FILE_OR_SERVER.test(text.replace(NUMBER, ''))

/**
 * Whether a setting belongs to one computer. `names` are its own name and those of the sections around it; the value may
 * be a text as it stands in the file, or a list.
 */
export function isOwnSetting(names: string[], value: unknown): boolean {
  if (names.some((name) => SIGN_IN_KEY.test(name) || PLACE_KEY.test(name) || SWITCH_KEY.test(name))) return true
  if (typeof value !== 'object' || value === null) return typeof value === 'string' && isPlace(value)
  return Object.entries(value).some(([name, part]) => isOwnSetting([name], part))
}

const blankOf = (value: string) => (/^["']/.test(value) ? '""' : '')

/** Returns the line with the value that `valueGet` has for it. Other lines stay as they are. */
function signInReplace(line: string, valueGet: (start: string, value: string) => string): string {
  const [start] = SIGN_IN_START.exec(line) ?? []
  if (!start) return line
  const rest = line.slice(start.length)
  const value = rest.trimEnd().replace(/,$/, '')
  return start + valueGet(start, value) + rest.slice(value.length)
}

/** Blanks the value of every setting that signs the player in somewhere. */
export const signInBlank = (text: string): string =>
  text.replace(/[^\r\n]+/g, (line) => signInReplace(line, (_, value) => blankOf(value)))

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
  const linesReplace = (text: string, valueGet: (key: string, value: string) => string) => {
    let section = ''
    return text.replace(/[^\r\n]+/g, (line) => {
      if (/^\s*\[.*\]\s*$/.test(line)) section = line.trim().toLowerCase()
      return signInReplace(line, (start, value) => valueGet(section + start.trim().toLowerCase(), value))
    })
  }
  linesReplace(local, (key, value) => {
    if (value) values.set(key, value)
    return value
  })
  return linesReplace(stored, (key, value) => values.get(key) ?? value)
}
