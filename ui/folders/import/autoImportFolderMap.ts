import type { SystemCodeType } from '../../../common/enumerations'

/**
 * What the folders of the systems are called in other front-ends and by players, as `folderNameNormalize` writes it.
 * Several systems have codes of their own here that share a folder elsewhere: "ngpc" holds games of NGP, too.
 */
const folderNamesBySystem: Partial<Record<SystemCodeType, string>> = {
  '32X': '32x sega32x',
  '32XCD': '32xcd',
  '3DO': '3do',
  '3DS': '3ds n3ds nintendo3ds',
  ATARI2600: 'a2600 atari2600',
  ATARI5200: 'a5200 atari5200',
  ATARI7800: 'a7800 atari7800',
  ATARIST: 'atarist',
  CD32: 'amigacd32 cd32',
  CDI: 'cdi',
  CDTV: 'amigacdtv',
  DAPHNE: 'daphne',
  DOS: 'dos',
  DREAMCAST: 'dreamcast segadreamcast',
  DS: 'ds nds nintendods',
  FDS: 'famicomdisk famicomdisksystem fds',
  FMTOWNS: 'fmtowns',
  GB: 'gameboy gb gb2players',
  GBA: 'gameboyadvance gba gba2players',
  GBC: 'gameboycolor gbc gbc2players',
  GCUBE: 'gamecube gcube ngc',
  GENESIS: 'genesis md megadrive megadrivemsu segagenesis segamegadrive smd',
  GG: 'gamegear gg',
  JAGUAR: 'jaguar',
  LINUX: 'linux',
  LYNX: 'lynx',
  MAC: 'mac',
  MAME: 'fbneo mame',
  MSX: 'msx msx1 msx2 msx2plus msxturbor',
  N64: 'n64 n64dd nintendo64',
  NEOGEOCD: 'neogeocd',
  NES: 'famicom nes nintendo nintendoentertainmentsystem',
  NGP: 'ngp ngpc',
  PC: 'pc',
  PCE: 'pce pcengine tg16 turbografx turbografx16',
  PCECD: 'pcecd pcenginecd turbografx16cd turbografxcd',
  PCFX: 'pcf pcfx',
  PS1: 'playstation playstation1 ps1 psone psx sonyplaystation',
  PS2: 'playstation2 ps2',
  PS3: 'playstation3 ps3',
  PS4: 'playstation4 ps4',
  PSP: 'playstationportable psp',
  PSVITA: 'playstationvita psv psvita vitas',
  SATELLAVIEW: 'bsx nintendosatellaview satellaview',
  SATURN: 'saturn segasaturn',
  SEGACD: 'mcd megacd segacd',
  SG1000: 'sg1000 sg1k',
  SMS: 'mastersystem segamastersystem sms',
  SNES: 'sfc snes sufami superfamicom supernes supernintendo supernintendoentertainmentsystem',
  SUPERGRAFX: 'sgx supergrafx',
  SWITCH: 'nintendoswitch switch',
  WII: 'wii',
  WIIU: 'nintendowiiu wiiu',
  WIN3X: 'win3x',
  WINDOWS: 'windows',
  WONDERSWAN: 'wonderswan wswan',
  WONDERSWANC: 'wsc wswanc',
  X68000: 'x68000 x68k',
  XBOX: 'xbox',
  XBOX360: 'x360 xbox360',
}

export const textCompare = (one: string, other: string) => one.localeCompare(other, undefined, { sensitivity: 'base' })

/** One entry for each system that has folder names. */
export const autoImportSupportedNames = Object.entries(folderNamesBySystem)
  .map(([systemCode, names]) => ({
    systemCode: systemCode as SystemCodeType,
    folderSlugs: names.split(' ').sort(textCompare),
  }))
  .sort((one, other) => textCompare(one.systemCode, other.systemCode))

/** The system of each normalised folder name. */
export const autoImportFolderMap: ReadonlyMap<string, SystemCodeType> = new Map(
  autoImportSupportedNames.flatMap(({ systemCode, folderSlugs }) => folderSlugs.map((slug) => [slug, systemCode])),
)

/** Keeps only small letters and digits. Accents are removed, their letters stay. */
export const folderNameNormalize = (name: string): string =>
  name
    .toLowerCase()
    .normalize('NFD')
    .replaceAll('²', '2')
    .replace(/[^a-z0-9]/g, '')

export const systemCodeForFolderName = (name: string): SystemCodeType | undefined =>
  autoImportFolderMap.get(folderNameNormalize(name))
