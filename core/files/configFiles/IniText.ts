// Edits INI and CFG files line by line. Emulators write them with repeated keys, comments and quoted Windows paths, so
// a file is never generated anew from its parsed record.
import type { ConfigRecord } from '../../../common/channel/fileSystem'
import { isRecord } from '../../../common/isRecord'
import { configValueEscape, configValueText } from './configValue'
import type { RecordChange } from './recordChanges'

interface IniLine {
  /** Empty for lines above the first section. */
  section: string
  isHeading: boolean
  entry: IniEntry | null
}

interface IniEntry {
  key: string
  value: string
  isQuoted: boolean
  /** The text of the line before the value, and the text after it. */
  before: string
  after: string
}

const HEADING = /^\s*\[([^\]]*)\]\s*(?:[;#].*)?$/s
const ENTRY_START = /^\s*[^\s;#=][^=]*=[^\S\r\n]*/
const QUOTED_WITH_NOTE = /^"((?:\\"|[^"])*)"(\s+[;#][^"]*)$/
const QUOTED = /^"(.*)"$/s

export class IniText {
  /** Each line with its line break. */
  private lines: string[]
  private readonly lineBreak: string

  /** `isQuoted`: the file has all values in quotes, so new ones get them, too. */
  constructor(
    text: string,
    private readonly isQuoted = false,
  ) {
    this.lines = text.match(/[^\n]*\n|[^\n]+$/g) ?? []
    this.lineBreak = /\r?\n/.exec(text)?.[0] ?? '\n'
  }

  toString(): string {
    return this.lines.join('')
  }

  /** The keys above the first section, then a record for each section. Of a repeated key, the last value counts. */
  recordGet(): ConfigRecord {
    const top = new Map<string, unknown>()
    const sections = new Map<string, Map<string, unknown>>()
    for (const { section, isHeading, entry } of this.linesRead()) {
      if (isHeading && !sections.has(section)) sections.set(section, new Map())
      if (entry) (sections.get(section) ?? top).set(entry.key, valueRead(entry.value))
    }
    const records = [...sections].map(([name, entries]) => [name, Object.fromEntries(entries)])
    return Object.fromEntries([...top, ...records])
  }

  change({ path, value }: RecordChange) {
    const [section, key] = path.length > 1 ? path : ['', path[0]]
    if (value === undefined) this.linesRemove(section, key)
    else if (path.length === 1 && isRecord(value))
      for (const [name, item] of Object.entries(value)) this.valueSet(key, name, item)
    else this.valueSet(section, key, value)
  }

  private valueSet(section: string, key: string, value: unknown) {
    const read = this.linesRead()
    const at = read.findLastIndex((line) => line.section === section && line.entry?.key === key)
    const { before = `${key} = `, after = this.lineBreak, isQuoted = this.isQuoted } = read[at]?.entry ?? {}
    const shown = isQuoted || this.isQuoted ? `"${configValueEscape(value)}"` : configValueText(value)
    const line = `${before}${shown}${after}`
    if (at >= 0) this.lines[at] = line
    else this.lines.splice(this.sectionEndGet(section, read), 0, line)
  }

  /** The index after the last line with content in the section. A missing section is added at the end of the file. */
  private sectionEndGet(section: string, read: IniLine[]): number {
    const { lines, lineBreak } = this
    let last = read.findLastIndex((line, index) => line.section === section && lines[index].trim())
    const isNew = last < 0 && section !== ''
    if (isNew) last = lines.length - 1
    if (last >= 0 && !lines[last].endsWith('\n')) lines[last] += lineBreak
    if (!isNew) return last + 1
    if (lines.length) lines.push(lineBreak)
    return lines.push(`[${section}]${lineBreak}`)
  }

  /** Removes a key from a section. With an empty section, removes the key or the whole section of that name. */
  private linesRemove(section: string, key: string) {
    const read = this.linesRead()
    this.lines = this.lines.filter((_, index) => {
      const line = read[index]
      return !(line.section === section && line.entry?.key === key) && !(section === '' && line.section === key)
    })
  }

  private linesRead(): IniLine[] {
    let section = ''
    return this.lines.map((line) => {
      const heading = HEADING.exec(line)
      if (heading) section = heading[1].trim()
      return { section, isHeading: heading !== null, entry: heading ? null : entryRead(line) }
    })
  }
}

function entryRead(line: string): IniEntry | null {
  const [before] = ENTRY_START.exec(line) ?? []
  if (!before) return null
  const key = before.slice(0, before.indexOf('=')).trim()
  const rest = line.slice(before.length).trimEnd()
  const end = line.slice(before.length + rest.length)
  const [, quoted, note = ''] = QUOTED_WITH_NOTE.exec(rest) ?? QUOTED.exec(rest) ?? []
  const isQuoted = quoted !== undefined
  return { key, value: isQuoted ? quoted.replaceAll('\\"', '"') : rest, isQuoted, before, after: note + end }
}

// "null" stays a text, because some drivers of RetroArch have that name.
const valueRead = (text: string) => (text === 'true' || text === 'false' ? text === 'true' : text)
