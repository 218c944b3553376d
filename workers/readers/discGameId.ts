// The id that a game carries in its own file, by which emulators name its saves. A file's name is no id.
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
/** Where the header of a GameCube disc stands in an image, by the image's extension. */
const GAMECUBE_HEADERS: Record<string, number | undefined> = { '.ciso': 0x8000, '.rvz': 0x58, '.wia': 0x58 }

const readers: Partial<Record<SystemCodeType, (path: string) => Promise<string | null>>> = {
  PSP: pspIdRead,
  PS3: ps3IdRead,
  GCUBE: gameCubeIdRead,
}

/** Null for a file that tells no id, or a system of which none is known. Raises when the file cannot be read. */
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

/** A PBP file tells where each of its parts begins; PARAM.SFO is the first. */
async function packedSfoRead(file: BinaryFile): Promise<Buffer> {
  const head = await file.bytesRead(8, 8)
  const [start, end] = [head.readUInt32LE(0), head.readUInt32LE(4)]
  return file.bytesRead(start, end - start, SFO_LIMIT)
}

/** A disc image whose blocks are packed one by one (CSO). Its index tells where each of them begins. */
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

/** Of a disc image, or of a game that lies in a folder and is known by its program. */
async function ps3IdRead(path: string): Promise<string | null> {
  const folder = dirname(path)
  const sfo =
    basename(folder) === 'USRDIR'
      ? await createSfoFileFromPath(join(dirname(folder), 'PARAM.SFO'))
      : await createSfoFileFromIsoPath(path)
  return sfoTextGet(sfo, 'TITLE_ID') || null
}

/** Four characters for the game and two for its maker. */
function gameCubeIdRead(path: string): Promise<string | null> {
  return BinaryFile.use(path, async (file) => {
    const head = await file.bytesReadPadded(GAMECUBE_HEADERS[extname(path).toLowerCase()] ?? 0, 0x20)
    return head.readUInt32BE(0x1c) === GAMECUBE_MAGIC ? head.toString('latin1', 0, 6) : null
  })
}
