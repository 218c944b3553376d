// Hashes a game as RetroAchievements does, with its own library and the rules of each console.
import { extname } from 'node:path'
import pLimit from 'p-limit'
import { RCheevos } from 'rcheevos'
import type { SystemCodeType } from '../../common/enumerations'
import { BinaryFile } from './BinaryFile'
import { RA_HASH_ENABLED_SYSTEMS, ROM_EXTENSIONS, SYSTEM_TO_RA_CONSOLE, SYSTEMS_WITHOUT_BYTES_HASH } from './raConsoles'
import { ZipArchive } from './ZipArchive'

// The hashing library reads at most 64 MiB of a file, the size of the largest cartridges; of a DS game, 512 MiB.
const CARTRIDGE_BYTES_MAX = 64 * 1024 * 1024
const DS_CARTRIDGE_BYTES_MAX = 512 * 1024 * 1024

// Larger files are read one at a time: hashing takes one after the other, and the others would only fill the memory.
const LARGE_BYTES = 2 * 1024 * 1024
const largeReads = pLimit(1)

let hasher: Promise<RCheevos> | undefined

export function isRaHashEnabled(systemCode: SystemCodeType): boolean {
  return RA_HASH_ENABLED_SYSTEMS.has(systemCode)
}

/**
 * Reads a game's bytes, from inside a zip archive if it lies in one. Null where there is no file, or no game in the
 * archive.
 */
export async function readRomFileBytes(path: string, bytesMax = CARTRIDGE_BYTES_MAX): Promise<Buffer | null> {
  try {
    if (extname(path).toLowerCase() === '.zip') return await ZipArchive.use(path, (zip) => zippedRomRead(zip, bytesMax))
    return await BinaryFile.use(path, (file) => sizedRead(file.size, () => file.bytesRead(0, file.size, bytesMax)))
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null
    throw error
  }
}

export async function hashFile(path: string, systemCode: SystemCodeType): Promise<string | null> {
  const raConsole = SYSTEM_TO_RA_CONSOLE[systemCode]
  if (!raConsole || SYSTEMS_WITHOUT_BYTES_HASH.has(systemCode)) return null
  const bytes = await readRomFileBytes(path, systemCode === 'DS' ? DS_CARTRIDGE_BYTES_MAX : CARTRIDGE_BYTES_MAX)
  if (!bytes) return null
  hasher ??= RCheevos.initialize()
  return (await hasher).computeHash(raConsole, arrayBufferOf(bytes))
}

function sizedRead(size: number, read: () => Promise<Buffer>): Promise<Buffer> {
  return size > LARGE_BYTES ? largeReads(read) : read()
}

async function zippedRomRead(zip: ZipArchive, bytesMax: number): Promise<Buffer | null> {
  for await (const entry of zip.entries()) {
    const extension = entry.fileName.slice(entry.fileName.lastIndexOf('.') + 1).toLowerCase()
    if (!entry.fileName.endsWith('/') && ROM_EXTENSIONS.has(extension))
      return sizedRead(entry.uncompressedSize, () => zip.entryRead(entry, bytesMax))
  }
  return null
}

/** Copies the bytes if they are a part of a larger buffer, as the hashing library would read all of that. */
function arrayBufferOf({ buffer, byteOffset, byteLength }: Buffer): ArrayBuffer {
  const isWhole = byteLength === buffer.byteLength
  return (isWhole ? buffer : buffer.slice(byteOffset, byteOffset + byteLength)) as ArrayBuffer
}
