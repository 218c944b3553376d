// Reads the file tables of Switch games: a download (NSP) is one PFS0, a cartridge (XCI) holds HFS0s within each other.
import type { BinaryFile } from '../BinaryFile'

export interface PartitionFormat {
  magic: string
  entrySize: number
}

export interface PartitionEntry {
  name: string
  /** Offset in the game file. */
  offset: number
}

export const PFS0: PartitionFormat = { magic: 'PFS0', entrySize: 24 }
export const HFS0: PartitionFormat = { magic: 'HFS0', entrySize: 64 }

const HEADER_FIXED = 16
// Limits against broken files, far above what the largest collection of games needs.
const HEADER_LIMIT = 1024 * 1024
const NAME_LIMIT = 256

/** The files of the partition that begins at `start`; none where no partition begins. */
export async function partitionRead(
  file: BinaryFile,
  start: number,
  { magic, entrySize }: PartitionFormat,
): Promise<PartitionEntry[]> {
  const fixed = await file.bytesRead(start, HEADER_FIXED)
  if (fixed.toString('latin1', 0, 4) !== magic) return []
  const numEntries = fixed.readUInt32LE(4)
  const namesStart = HEADER_FIXED + entrySize * numEntries
  const headerSize = namesStart + fixed.readUInt32LE(8)
  const header = await file.bytesRead(start, headerSize, HEADER_LIMIT)
  return Array.from({ length: numEntries }, (_, at) => {
    const entry = HEADER_FIXED + at * entrySize
    return {
      name: nameRead(header, namesStart + header.readUInt32LE(entry + 16)),
      offset: start + headerSize + Number(header.readBigUInt64LE(entry)),
    }
  })
}

function nameRead(header: Buffer, start: number): string {
  const bytes = header.subarray(start, start + NAME_LIMIT)
  return bytes.toString('latin1', 0, Math.max(bytes.indexOf(0), 0))
}
