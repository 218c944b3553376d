// Reads the id of a PSP, PS3 or GameCube game from its file. Emulators name the game's saves by it.
import { basename, dirname, extname, join } from 'node:path'
import { promisify } from 'node:util'
import { inflateRaw } from 'node:zlib'
import type { SystemCodeType } from '../../common/enumerations'
import { BinaryFile } from './BinaryFile'
import { type DiscImage, isoFileRead } from './iso9660/isoFileRead'
import { createSfoFileFromBuffer, createSfoFileFromIsoPath, createSfoFileFromPath, sfoTextGet } from './paramSfo'

const unpack = promisify(inflateRaw)

const SFO_LIMIT = 64 * 1024
const GAMECUBE_MAGIC = 0xc2339f3d
/** Offset of the GameCube disc header by the image's extension; 0 for all others. */
const GAMECUBE_HEADERS: Record<string, number | undefined> = { '.ciso': 0x8000, '.rvz': 0x58, '.wia': 0x58 }

const readers: Partial<Record<SystemCodeType, (path: string) => Promise<string | null>>> = {
  PSP: pspIdRead,
  PS3: ps3IdRead,
  GCUBE: gameCubeIdRead,
}

/** Null when the file holds no id, or for other systems. Throws when the file cannot be read. */
export async function discGameIdRead(systemCode: SystemCodeType, path: string): Promise<string | null> {
  const id = await readers[systemCode]?.(path)
  return id && /^[A-Z\d]{4,16}$/i.test(id) ? id : null
}

function pspIdRead(path: string): Promise<string | null> {
  return BinaryFile.use(path, async (file) => {
    const magic = (await file.bytesReadPadded(0, 4)).toString('latin1')
    const image = magic === 'CISO' ? await compressedImageOpen(file) : file
    const sfo =
      magic === '\0PBP' ? await packedSfoRead(file) : await isoFileRead(image, 'PSP_GAME/PARAM.SFO', SFO_LIMIT)
    return sfo && sfoTextGet(createSfoFileFromBuffer(sfo), 'DISC_ID')
  })
}

/** The header of a PBP file lists where its parts begin. PARAM.SFO is the first part. */
async function packedSfoRead(file: BinaryFile): Promise<Buffer> {
  const head = await file.bytesRead(8, 8)
  const [start, end] = [head.readUInt32LE(0), head.readUInt32LE(4)]
  return file.bytesRead(start, end - start, SFO_LIMIT)
}

/** Opens a CSO file: a disc image whose blocks are compressed one by one, with an index of their offsets. */
async function compressedImageOpen(file: BinaryFile): Promise<DiscImage> {
  const head = await file.bytesRead(0, 24)
  const blockSize = head.readUInt32LE(16)
  const shift = head[21]!
  if (blockSize < 512 || blockSize > 1024 * 1024 || shift > 16) throw new Error('Not a valid CSO file')
  const blockRead = async (block: number) => {
    const index = await file.bytesRead(24 + block * 4, 8)
    const [start, end] = [0, 4].map((at) => (index.readUInt32LE(at) & 0x7fffffff) * 2 ** shift) as [number, number]
    const isPlain = index.readUInt32LE(0) >= 0x80000000
    const bytes = await file.bytesRead(start, Math.min(end, file.size) - start, 2 * blockSize + 2 ** shift)
    return isPlain ? bytes.subarray(0, blockSize) : unpack(bytes, { maxOutputLength: blockSize })
  }
  const bytesRead = async (offset: number, length: number, lengthMax = SFO_LIMIT) => {
    if (length > lengthMax) throw new Error(`${length} bytes are more than the ${lengthMax} that are read at most`)
    const first = Math.floor(offset / blockSize)
    const blocks: Buffer[] = []
    for (let block = first; block * blockSize < offset + length; block++) blocks.push(await blockRead(block))
    return Buffer.from(
      Buffer.concat(blocks)
        .subarray(offset - first * blockSize)
        .subarray(0, length),
    )
  }
  return { bytesRead, bytesReadPadded: bytesRead }
}

/** `path` is a disc image, or the `USRDIR/EBOOT.BIN` of an installed game. */
async function ps3IdRead(path: string): Promise<string | null> {
  const folder = dirname(path)
  const sfo =
    basename(folder) === 'USRDIR'
      ? await createSfoFileFromPath(join(dirname(folder), 'PARAM.SFO'))
      : await createSfoFileFromIsoPath(path)
  return sfoTextGet(sfo, 'TITLE_ID') || null
}

/** The id has four characters for the game and two for its maker. */
function gameCubeIdRead(path: string): Promise<string | null> {
  return BinaryFile.use(path, async (file) => {
    const head = await file.bytesReadPadded(GAMECUBE_HEADERS[extname(path).toLowerCase()] ?? 0, 0x20)
    return head.readUInt32BE(0x1c) === GAMECUBE_MAGIC ? head.toString('latin1', 0, 6) : null
  })
}
