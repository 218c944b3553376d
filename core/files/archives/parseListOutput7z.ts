/** What the technical listing of 7-Zip says of an entry, as texts. What it does not say is missing. */
export interface SevenZipEntry {
  name?: string
  size?: string
  compressed?: string
  attr?: string
  date?: string
  time?: string
  crc?: string
  method?: string
  block?: string
  encrypted?: string
}

const FIELDS = new Map<string, keyof SevenZipEntry>([
  ['Path', 'name'],
  ['Size', 'size'],
  ['Packed Size', 'compressed'],
  ['Attributes', 'attr'],
  ['CRC', 'crc'],
  ['Method', 'method'],
  ['Block', 'block'],
  ['Encrypted', 'encrypted'],
])

/** Entries are blocks of lines such as `Size = 12`, with an empty line after each. */
export function parseListOutput7z(output: string): SevenZipEntry[] {
  return output
    .replace(/\r\n?/g, '\n')
    .split(/\n\s*\n/)
    .map(entryParse)
    .filter((entry) => Object.keys(entry).length)
}

function entryParse(block: string): SevenZipEntry {
  const entry: SevenZipEntry = {}
  for (const line of block.split('\n')) {
    const at = line.indexOf(' = ')
    if (at < 0) continue
    const key = line.slice(0, at).trim()
    const value = line.slice(at + 3).trim()
    const field = FIELDS.get(key)
    if (field) entry[field] = value
    const moment = key === 'Modified' ? value.split(' ') : []
    if (moment.length === 2) [entry.date, entry.time] = moment
  }
  return entry
}
