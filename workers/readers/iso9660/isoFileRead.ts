// Reads a file out of a disc image (ISO 9660, ECMA-119) by way of the few sectors that lead to it.
import type { BinaryFile } from '../BinaryFile'

/** A file, or what is unpacked from one. */
export type DiscImage = Pick<BinaryFile, 'bytesRead' | 'bytesReadPadded'>

const SECTOR_SIZE = 2048
const DESCRIPTOR_START = 16 * SECTOR_SIZE
const ROOT_RECORD = 156
const FLAG_FOLDER = 0x02
// Enough for some ten thousand entries. Folders of game discs have a handful: a larger size comes from a broken image.
const FOLDER_LIMIT = 1024 * 1024

interface IsoEntry {
  start: number
  length: number
}

/**
 * Null where the image is of another kind or has no such file. Folders are parted by a slash, letter case is ignored.
 */
export async function isoFileRead(image: DiscImage, path: string, lengthMax: number): Promise<Buffer | null> {
  const descriptor = await image.bytesReadPadded(DESCRIPTOR_START, SECTOR_SIZE)
  if (descriptor.toString('latin1', 0, 6) !== '\x01CD001') return null
  let entry = entryOf(descriptor.subarray(ROOT_RECORD))
  const names = path.toUpperCase().split('/')
  for (const [at, name] of names.entries()) {
    const folder = await image.bytesRead(entry.start, entry.length, FOLDER_LIMIT)
    const found = isoFindEntry(folder, name, at < names.length - 1)
    if (!found) return null
    entry = found
  }
  return image.bytesRead(entry.start, entry.length, lengthMax)
}

function isoFindEntry(folder: Buffer, name: string, isFolder: boolean): IsoEntry | null {
  for (let at = 0; at < folder.length; ) {
    const recordLength = folder[at]
    if (recordLength) {
      const record = folder.subarray(at, at + recordLength)
      if (Boolean(record[25] & FLAG_FOLDER) === isFolder && nameOf(record) === name) return entryOf(record)
      at += recordLength
    } else {
      // A record never crosses the end of a sector: the rest of the sector is padding.
      at = (Math.floor(at / SECTOR_SIZE) + 1) * SECTOR_SIZE
    }
  }
  return null
}

/** In capitals and without the version, as in `PARAM.SFO;1`. */
const nameOf = (record: Buffer) =>
  record
    .toString('latin1', 33, 33 + record[32])
    .split(';', 1)[0]
    .toUpperCase()

const entryOf = (record: Buffer): IsoEntry => ({
  start: record.readUInt32LE(2) * SECTOR_SIZE,
  length: record.readUInt32LE(10),
})
