// The hash by which RetroAchievements knows a dump of a game. Its own library makes it, with the rules of each console.
import { extname } from 'node:path'
import { RCheevos } from 'rcheevos'
import type { SystemCodeType } from '../../common/enumerations'
import { BinaryFile } from './BinaryFile'
import { ZipArchive } from './ZipArchive'

/** The numbers that RetroAchievements gives the consoles. */
export const SYSTEM_TO_RA_CONSOLE: Partial<Record<SystemCodeType, number>> = {
  GENESIS: 1,
  N64: 2,
  SNES: 3,
  GB: 4,
  GBA: 5,
  GBC: 6,
  NES: 7,
  PCE: 8,
  SEGACD: 9,
  '32X': 10,
  SMS: 11,
  PS1: 12,
  LYNX: 13,
  NGP: 14,
  GG: 15,
  GCUBE: 16,
  JAGUAR: 17,
  DS: 18,
  PS2: 21,
  ATARI2600: 25,
  MAME: 27,
  MSX: 29,
  SG1000: 33,
  SATURN: 39,
  DREAMCAST: 40,
  PSP: 41,
  '3DO': 43,
  PCFX: 49,
  ATARI7800: 51,
  WONDERSWAN: 53,
  WONDERSWANC: 53,
  NEOGEOCD: 56,
  PCECD: 76,
}

/** Their games are small enough to be hashed while a folder is scanned. */
const RA_HASH_ENABLED_SYSTEMS: ReadonlySet<SystemCodeType> = new Set([
  'NES',
  'SNES',
  'GENESIS',
  'SMS',
  'GG',
  'GB',
  'GBC',
  'GBA',
  'ATARI2600',
  'ATARI7800',
  'LYNX',
  'NGP',
  'WONDERSWAN',
  'WONDERSWANC',
  'PCE',
  'SG1000',
  '32X',
  'MSX',
  'JAGUAR',
] satisfies SystemCodeType[])

/**
 * The library knows these by what a disc's file system holds, or by the name of a set, and has no hash for bare bytes.
 * So their images, gigabytes long, need not be read.
 */
const SYSTEMS_WITHOUT_BYTES_HASH: ReadonlySet<SystemCodeType> = new Set([
  'SEGACD',
  'PS1',
  'GCUBE',
  'PS2',
  'MAME',
  'SATURN',
  'DREAMCAST',
  'PSP',
  '3DO',
  'PCFX',
  'NEOGEOCD',
  'PCECD',
] satisfies SystemCodeType[])

// What marks the game among the other files of a zip.
const ROM_EXTENSIONS: ReadonlySet<string> = new Set(
  (
    'nes fds unf unif sfc smc swc fig bs gen md bin smd sms sg gg gb gbc gba a26 a78 lnx lyx ngp ngc ws wsc pce col ' +
    '32x rom mx1 mx2 jag j64'
  ).split(' '),
)

// The largest cartridges hold 64 MiB, and the library looks no further into a file; those of the DS hold 512.
const CARTRIDGE_BYTES_MAX = 64 * 1024 * 1024
const DS_CARTRIDGE_BYTES_MAX = 512 * 1024 * 1024

let hasher: Promise<RCheevos> | undefined

export function isRaHashEnabled(systemCode: SystemCodeType): boolean {
  return RA_HASH_ENABLED_SYSTEMS.has(systemCode)
}

/** The game's bytes, out of its zip if it lies in one. Null where there is no file, or no game in the zip. */
export async function readRomFileBytes(path: string, bytesMax = CARTRIDGE_BYTES_MAX): Promise<Buffer | null> {
  try {
    if (extname(path).toLowerCase() === '.zip') return await ZipArchive.use(path, (zip) => zippedRomRead(zip, bytesMax))
    return await BinaryFile.use(path, (file) => file.bytesRead(0, file.size, bytesMax))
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
  return (await hasher).computeHash(raConsole, bufferOf(bytes))
}

async function zippedRomRead(zip: ZipArchive, bytesMax: number): Promise<Buffer | null> {
  for await (const entry of zip.entries()) {
    const extension = entry.fileName.slice(entry.fileName.lastIndexOf('.') + 1).toLowerCase()
    if (!entry.fileName.endsWith('/') && ROM_EXTENSIONS.has(extension)) return zip.entryRead(entry, bytesMax)
  }
  return null
}

/** Exactly these bytes, also where they are a part of a larger buffer. */
function bufferOf({ buffer, byteOffset, byteLength }: Buffer): ArrayBuffer {
  const isWhole = byteLength === buffer.byteLength
  return (isWhole ? buffer : buffer.slice(byteOffset, byteOffset + byteLength)) as ArrayBuffer
}
