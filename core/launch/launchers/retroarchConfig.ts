// RetroArch's settings: one line for each, `key = "value"`. Whole lines are replaced or added, never removed.
import { chmodSync, existsSync, readFileSync, realpathSync, statSync } from 'node:fs'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'

/** Extensions of the save files that RetroArch's cores write, and of its save states, one for each slot. */
export const RETROARCH_SAVE_EXTENSIONS = ['.srm', '.brm', '.rtc', '.eep', '.fla', '.flash', '.mem', '.bsv', '.dsv']
export const RETROARCH_STATE_EXTENSIONS = ['.state', ...Array.from({ length: 10 }, (_, at) => `.state${at + 1}`)]

const keyOf = (line: string) => line.split('=')[0]!.trim()
// A line break in the name of a folder would begin another setting.
const lineOf = ([key, value]: [string, string]) => `${key} = "${value.replace(/[\r\n]+/g, ' ')}"`

/** The file holds the password for RetroAchievements. */
const PLAYER_ONLY = 0o600

const textOf = (path: string) => (existsSync(path) ? readFileSync(path, 'utf8') : '')

export function retroarchConfigWrite(path: string, values: Record<string, string>) {
  const rest = new Map(Object.entries(values))
  const text = textOf(path)
  const lines = text.split('\n').map((line) => {
    const value = values[keyOf(line)]
    if (value === undefined) return line
    rest.delete(keyOf(line))
    return lineOf([keyOf(line), value])
  })
  // The text ends with a line break, after which new lines begin.
  if (lines.at(-1) === '') lines.pop()
  const changed = [...lines, ...[...rest].map(lineOf), ''].join('\n')
  // The file may be a link, which stays one.
  const file = existsSync(path) ? realpathSync(path) : path
  if (changed !== text) fileReplace(file, changed, PLAYER_ONLY)
  try {
    if (existsSync(file) && (statSync(file).mode & 0o777) !== PLAYER_ONLY) chmodSync(file, PLAYER_ONLY)
  } catch (error) {
    loggerGet().warn(`${file} stays readable for others: ${(error as Error).message}`)
  }
}

/** Adds settings that the file lacks. One that is commented out counts as missing. */
export function retroarchConfigDefaultsEnsure(path: string, defaults: Record<string, string>) {
  const known = new Set(textOf(path).split('\n').map(keyOf))
  const missing = Object.entries(defaults).filter(([key]) => !known.has(key))
  retroarchConfigWrite(path, Object.fromEntries(missing))
}

// RetroArch writes all of its three thousand settings, and a launch asks for the folders among them again and again.
let lastRead: { text: string; values: Record<string, string | undefined> } = { text: '', values: {} }

/** Returns no values when the settings file is missing or cannot be read. */
export function retroarchConfigValuesGet(path: string): Record<string, string | undefined> {
  let text = ''
  try {
    text = textOf(path)
  } catch {} // The folders then are the usual ones.
  if (text !== lastRead.text) lastRead = { text, values: valuesRead(text) }
  return lastRead.values
}

function valuesRead(text: string): Record<string, string | undefined> {
  const entries = text.split('\n').flatMap((line) => {
    const at = line.indexOf('=')
    const value = line.slice(at + 1).trim()
    return at < 0 ? [] : [[keyOf(line), value.replace(/^["']/, '').replace(/["']$/, '')]]
  })
  // Of a repeated setting, RetroArch obeys the first line.
  return Object.fromEntries(entries.reverse())
}
