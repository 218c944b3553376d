// PARAM.SFO: the table of keys and values in which a PS3 or PS Vita game tells its title and its id.
import { BinaryFile } from './BinaryFile'
import { isoFileRead } from './iso9660/isoFileRead'

export type SfoFile = ReadonlyMap<string, string | number>

const MAGIC = '\0PSF'
const HEADER_SIZE = 20
const ENTRY_SIZE = 16
const FORMAT_UTF8S = 0x0004
const FORMAT_UTF8 = 0x0204
const FORMAT_INT32 = 0x0404
// Limits against broken files: real ones have a few kilobytes with some dozen keys.
const FILE_LIMIT = 64 * 1024
const ENTRIES_MAX = 256

/** The text under a key; empty when the file has none. */
export function sfoTextGet(sfo: SfoFile | null, key: string): string {
  const value = sfo?.get(key)
  return typeof value === 'string' ? value : ''
}

export function createSfoFileFromPath(path: string): Promise<SfoFile> {
  return BinaryFile.use(path, async (file) => createSfoFileFromBuffer(await file.bytesRead(0, file.size, FILE_LIMIT)))
}

/** Null for an image that holds no PS3 game, or one that cannot be told because it is encrypted. */
export function createSfoFileFromIsoPath(path: string): Promise<SfoFile | null> {
  return BinaryFile.use(path, async (image) => {
    const bytes = await isoFileRead(image, 'PS3_GAME/PARAM.SFO', FILE_LIMIT)
    return bytes && createSfoFileFromBuffer(bytes)
  })
}

export function createSfoFileFromBuffer(bytes: Buffer): SfoFile {
  if (bytes.toString('latin1', 0, 4) !== MAGIC) throw new Error('Invalid magic number in header')
  const keysStart = bytes.readUInt32LE(8)
  const valuesStart = bytes.readUInt32LE(12)
  const numEntries = bytes.readUInt32LE(16)
  if (numEntries > ENTRIES_MAX) throw new Error(`No game has ${numEntries} entries`)
  const entries = Array.from({ length: numEntries }, (_, at) => {
    const entry = HEADER_SIZE + at * ENTRY_SIZE
    const format = bytes.readUInt16LE(entry + 2)
    if (![FORMAT_UTF8S, FORMAT_UTF8, FORMAT_INT32].includes(format))
      throw new Error('Invalid data format in index table entry')
    const valueStart = valuesStart + bytes.readUInt32LE(entry + 12)
    return {
      format,
      keyStart: keysStart + bytes.readUInt16LE(entry),
      value: bytes.subarray(valueStart, valueStart + bytes.readUInt32LE(entry + 8)),
    }
  })
  return new Map(entries.map(({ format, keyStart, value }) => [keyRead(bytes, keyStart), valueRead(value, format)]))
}

function keyRead(bytes: Buffer, start: number): string {
  const end = bytes.indexOf(0, start)
  if (end < 0) throw new RangeError('A key has no end')
  return bytes.toString('latin1', start, end)
}

function valueRead(value: Buffer, format: number): string | number {
  if (format === FORMAT_INT32) return value.readUInt32LE(0)
  if (format === FORMAT_UTF8) return value.toString('utf8').split('\0', 1)[0]
  throw new Error('Unsupported data format')
}
