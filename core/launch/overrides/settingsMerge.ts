// Brings the stored copy of a settings file into the one that this computer has. What belongs to the computer stays as it
// is, or is left out. The emulator must never read a place that is not seen here, so nothing of the stored text is taken
// whose meaning is not plain.
import { isDeepStrictEqual } from 'node:util'
import type { ConfigFileType, ConfigRecord } from '../../../common/channel/fileSystem'
import { isOwnSetting } from '../../../common/emulators/ownSettings'
import { isRecord } from '../../../common/isRecord'
import { configFileEdit, configFileParse, configFileTypeDetect } from '../../files/configFiles/configFileText'

/**
 * Returns the computer's own text when the stored one differs from it only in what belongs to a computer, and null when one
 * of them cannot be understood.
 */
export function settingsMerge(fileName: string, own: string, stored: string): string | null {
  if (own === stored) return own
  const type = configFileTypeDetect(fileName)
  if (['json', 'xml', 'yaml', 'yml'].includes(type)) return dataMerge(fileName, type, own, stored)
  const [, format] = LINE_FORMATS.find(([name]) => name.test(fileName))!
  return linesMerge(own, stored, format)
}

function dataMerge(fileName: string, type: ConfigFileType, own: string, stored: string): string | null {
  const [mine, theirs] = [own, stored].map((text) => configFileParse(text, type))
  if (!theirs || (own.trim() && !mine) || CONTROL.test(stored.replace(/\r?\n/g, ''))) return null
  const merged = recordMerge(mine ?? (type === 'json' ? blanked(theirs) : {}), theirs)
  return isDeepStrictEqual(mine, merged) ? own : configFileEdit(own, merged, type, fileName)
}

/** Programs that read JSON often fail when a value is missing. */
const blanked = (record: ConfigRecord): ConfigRecord =>
  JSON.parse(JSON.stringify(record), (_, value) => (typeof value === 'string' ? '' : Array.isArray(value) ? [] : value))

/** `names` are those of the sections around the record. */
function recordMerge(own: ConfigRecord, stored: ConfigRecord, names: string[] = []): ConfigRecord {
  const merged = [...new Set([...Object.keys(own), ...Object.keys(stored)])].map((key) => {
    const [mine, theirs] = [own[key], stored[key]]
    const path = [...names, key]
    if (isRecord(theirs) && (mine === undefined || isRecord(mine)) && !LIST_ITEM.test(key))
      return [key, recordMerge(mine ?? {}, theirs, path)]
    // The name itself can be a place, too.
    const isOwn = !PLAIN_NAME.test(key) || [key, mine, theirs].some((value) => isOwnSetting(path, value))
    return [key, isOwn ? mine : theirs]
  })
  return Object.fromEntries(merged.filter(([, value]) => value !== undefined))
}

/** In XML, the only item of a list looks like a group of settings. A game's name and its path belong together. */
const LIST_ITEM = /^entry$/i
/** Writers of XML do not escape names. */
const PLAIN_NAME = /^[^<>"'=&\\\r\n]+$/

interface LineFormat {
  /** Finds the name of a section. */
  heading?: RegExp
  comment: RegExp
  /** Between the name of a setting and its value. */
  separator: RegExp
  /** What a setting of the stored text has to look like. A group holds its value without a comment. */
  plain: RegExp
}

const INI: LineFormat = {
  heading: /^\s*\[([^\]]*)/,
  // RetroArch takes `#include "file"` and `#reference "file"` for more than a comment.
  comment: /^\s*[;#](?!\W*(?:include|reference))/i,
  separator: /=/,
  // Qt also reads `%5F` in a name as a letter, and goes on in the next line until a quotation ends.
  plain: /^(?:[^=%"'`#;[\]<>]|%20)+=(?:[^"]|"[^"]*")*$/,
}
/** A filter, which loads plug-ins, may have a name such as `saves/x`. In other files, bindings look like that. */
const RETROARCH: LineFormat = { ...INI, plain: /^[\w\s-]+=[^/]*$/ }
/** One line for each option, without "=". */
const MAME: LineFormat = { comment: /^\s*#/, separator: /\s|$/, plain: /^\s*[\w-]+(?:\s[^/]*)?$/ }
const TOML: LineFormat = {
  heading: /^\s*\[+\s*([\w.-]+)\s*\]/,
  comment: /^\s*#/,
  separator: /=/,
  // Texts and lists may go on in the next line.
  plain: /^\s*[\w.-]+\s*=\s*([-+\w.:]+|"[^"\\]*"|'[^']*')\s*(?:#.*)?$/,
}

const LINE_FORMATS: [fileName: RegExp, LineFormat][] = [
  [/^retroarch\.cfg$/i, RETROARCH],
  [/^mame\.ini$/i, MAME],
  [/\.toml$/i, TOML],
  [/^/, INI],
]

const PLAIN_HEADING = /^\s*\[(?:[^%[\]]|%20|%General)+\]\s*$/i

/** MAME reads a longer line as several ones. */
const LINE_MAX = 1000
/** Some emulators end a line, or the whole text, at one of these. */
const CONTROL = /[^\t\P{Cc}]|[\u2028\u2029]/u
/** To emulators, a line that begins with such a blank is no heading. Only a file itself may begin with a mark. */
const ODD_BLANK = /^\s*[^\S \t]/

interface Line {
  text: string
  section: string
  /** The same for all lines of one setting. Headings, comments and empty lines have none. */
  id: string | null
  /** Whether the line belongs to its computer, or cannot be understood for sure. */
  isOwn: boolean
}

function linesRead(text: string, { heading, comment, separator, plain }: LineFormat): Line[] {
  let section = ''
  return text.split('\n').map((text, at) => {
    const line = text.replace(/\r$/, '')
    const isOdd = line.length > LINE_MAX || CONTROL.test(line) || (at > 0 && ODD_BLANK.test(line))
    const name = heading?.exec(line)?.[1]
    if (name !== undefined) {
      section = name.trim().toLowerCase()
      return { text, section, id: null, isOwn: isOdd || !PLAIN_HEADING.test(line) }
    }
    if (!line.trim() || comment.test(line)) return { text, section, id: null, isOwn: isOdd }

    const trimmed = line.trim()
    const end = /^#/.test(trimmed) ? -1 : trimmed.search(separator)
    if (end < 1) return { text, section, id: null, isOwn: true }
    // Qt notes beside a setting whether it has its usual value, and beside a list how long it is.
    const key = trimmed.slice(0, end).trim().toLowerCase()
    const setting = key.replace(/\\(?:default|size|\d+)$/, '')
    const found = isOdd ? null : plain.exec(line)
    const names = [...section.split('.'), ...setting.split(/[\\/.]/)]
    const isOwn = !found || isOwnSetting(names, found[1] ?? trimmed.slice(end + 1).trim())
    return { text, section, id: `${section}\n${setting}`, isOwn }
  })
}

function linesMerge(own: string, stored: string, format: LineFormat): string | null {
  const [mine, theirs] = [linesRead(own, format), linesRead(stored, format)]
  // Settings below an odd heading could belong to any section.
  const hasOddHeading = theirs.some(({ id, isOwn, text }) => id === null && isOwn && /^\s*\[/.test(text))
  if (hasOddHeading || !theirs.some(({ id }) => id !== null)) return null
  const ownIds = new Set([...mine, ...theirs].flatMap(({ id, isOwn }) => (id !== null && isOwn ? [id] : [])))
  const isKept = ({ id, isOwn }: Line) => isOwn || (id !== null && ownIds.has(id))
  const arriving = theirs.filter((line) => !isKept(line))
  if (!mine.some(isKept)) return arriving.map(({ text }) => text).join('\n')

  const lineEnd = own.includes('\r\n') ? '\r' : ''
  const taken = arriving.map((line) => ({ ...line, text: line.text.trimEnd() + lineEnd }))
  const [present, wanted] = [linesGroup(mine, 'id'), linesGroup(taken, 'id')]
  const changed = mine.flatMap((line) => {
    if (line.id === null || isKept(line)) return [line]
    const [before, after] = [present.get(line.id)!, wanted.get(line.id) ?? []]
    if (shownOf(before) === shownOf(after)) return [line]
    // All lines of a setting stand where its first one stood.
    return before[0] === line ? after : []
  })

  // Settings that are new here stand at the end of their section. A file that begins with a section has none above it.
  const unknown = taken.filter(({ id }) => id !== null && !present.has(id))
  const added = linesGroup(unknown, 'section')
  const ends = new Map(changed.map((line, at) => [line.text.trim() ? line.section : null, at]))
  const merged = changed.flatMap((line, at) =>
    ends.get(line.section) === at ? [line, ...(added.get(line.section) ?? [])] : [line],
  )
  const isOfNewSection = ({ section }: Line) => section && !ends.has(section) && added.has(section)
  const sections = taken.filter((line) => isOfNewSection(line) && line.text.trim())
  merged.splice(merged.findLastIndex(({ text }) => text.trim()) + 1, 0, ...sections)
  return merged.map(({ text }) => text).join('\n')
}

function linesGroup<Key extends 'id' | 'section'>(lines: Line[], key: Key): Map<Line[Key], Line[]> {
  const groups = new Map<Line[Key], Line[]>()
  for (const line of lines) {
    const group = groups.get(line[key])
    if (group) group.push(line)
    else groups.set(line[key], [line])
  }
  return groups
}

const shownOf = (lines: Line[]) => lines.map(({ text }) => text.trim().replace(/\s+/g, ' ')).join('\n')
