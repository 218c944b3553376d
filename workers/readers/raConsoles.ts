// The console numbers of RetroAchievements, and how it hashes the games of each system.
import type { SystemCodeType } from '../../common/enumerations'

/** The console number of RetroAchievements for each system. */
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

/** Systems whose games are small enough to be hashed during a scan. */
export const RA_HASH_ENABLED_SYSTEMS: ReadonlySet<SystemCodeType> = new Set([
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
 * The hashing library identifies games of these systems by files on the disc or by the name of the set, and has no hash
 * for the plain bytes of an image. So the images, which can have gigabytes, are not read at all.
 */
export const SYSTEMS_WITHOUT_BYTES_HASH: ReadonlySet<SystemCodeType> = new Set([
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

// Extensions of game files. The first entry of a zip that has one of them is hashed.
export const ROM_EXTENSIONS: ReadonlySet<string> = new Set(
  (
    'nes fds unf unif sfc smc swc fig bs gen md bin smd sms sg gg gb gbc gba a26 a78 lnx lyx ngp ngc ws wsc pce col ' +
    '32x rom mx1 mx2 jag j64'
  ).split(' '),
)
