// Reads the id and the title of a Wii game: a disc image (ISO), the same in a container (WBFS), or a title to install
// (WAD).
import { BinaryFile } from './BinaryFile'

export interface WiiHeader {
  gameId: string
  gameTitle: string
}

const WBFS_MAGIC = 0x53464257
// Sectors above a gigabyte exist only in broken files.
const WBFS_SECTOR_SHIFT_MAX = 30
const WAD_ALIGNMENT = 64

const headerReads = new Map<string, (file: BinaryFile) => Promise<WiiHeader>>([
  ['wad', romInfoWad],
  ['wbfs', romInfoWbfs],
  ['iso', (file) => romInfoDisc(file, 0)],
])

export class RomReaderWii {
  constructor(private readonly filePath: string) {}

  /** Null for a file of another format. */
  async headerRead(): Promise<WiiHeader | null> {
    const romInfo = headerReads.get(this.filePath.slice(this.filePath.lastIndexOf('.') + 1).toLowerCase())
    if (!romInfo) return null
    const header = await BinaryFile.use(this.filePath, romInfo)
    // A file with a catalogue id is never matched by its title, so a broken id is worse than none. Only the first four
    // characters are checked, because some WAD titles lack the two of the maker.
    if (header.gameId && !/^[\dA-Z]{4}/i.test(header.gameId)) throw new Error('The header holds no game id')
    return header
  }
}

/** The sections follow one another, each at a multiple of 64 bytes: certificates, ticket, TMD, data, banner. */
async function romInfoWad(file: BinaryFile): Promise<WiiHeader> {
  const head = await file.bytesReadPadded(0, 0x1c)
  const sizeAligned = (at: number) => Math.ceil(head.readUInt32BE(at) / WAD_ALIGNMENT) * WAD_ALIGNMENT
  const ticket = sizeAligned(0x00) + sizeAligned(0x08)
  const tmd = ticket + sizeAligned(0x10)
  const banner = tmd + sizeAligned(0x14) + sizeAligned(0x18)
  const gameCode = await file.bytesReadPadded(ticket + 0x1e0, 4)
  const title = await file.bytesReadPadded(banner + 0x9c, 84)
  return {
    gameId: gameCode.toString('ascii') + (await stringRead(file, tmd + 0x198, 2)),
    gameTitle: title.swap16().toString('utf16le').split('\0', 1)[0].trim(),
  }
}

async function romInfoWbfs(file: BinaryFile): Promise<WiiHeader> {
  const head = await file.bytesReadPadded(0, 9)
  const magic = head.readUInt32LE(0)
  if (magic !== WBFS_MAGIC) {
    const [found, expected] = [magic, WBFS_MAGIC].map((number) => number.toString(16))
    throw new Error(`Not a valid WBFS file (invalid magic). Found: ${found}, Expected: ${expected}`)
  }
  if (head[8] > WBFS_SECTOR_SHIFT_MAX) throw new Error(`Not a valid WBFS file (sector size 2^${head[8]})`)
  return romInfoDisc(file, 2 ** head[8])
}

async function romInfoDisc(file: BinaryFile, start: number): Promise<WiiHeader> {
  return { gameId: await stringRead(file, start, 6), gameTitle: await stringRead(file, start + 0x20, 0x60) }
}

/** Reads ASCII text and drops its NUL characters. */
async function stringRead(file: BinaryFile, offset: number, length: number): Promise<string> {
  return (await file.bytesReadPadded(offset, length)).toString('ascii').replaceAll('\0', '')
}
