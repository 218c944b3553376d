import type { SystemCodeType } from '../../common/enumerations'
import type { StoredGame } from '../store/recordKinds'

/** Points across and down of each system's screen, as its screenshots have them. Two screens stand above each other. */
const sizes: Partial<Record<SystemCodeType, readonly [width: number, height: number]>> = {
  '32X': [320, 224],
  '3DS': [400, 480],
  AMIGA: [320, 256],
  ATARI2600: [160, 210],
  COMMODORE_64: [320, 200],
  DOS: [320, 200],
  DREAMCAST: [640, 480],
  DS: [256, 384],
  GB: [160, 144],
  GBA: [240, 160],
  GBC: [160, 144],
  GCUBE: [640, 480],
  GENESIS: [320, 224],
  GG: [160, 144],
  LYNX: [160, 102],
  MAME: [320, 224],
  MSX: [256, 192],
  N64: [320, 240],
  NEOGEOCD: [320, 224],
  NES: [256, 240],
  PCE: [256, 240],
  PS1: [320, 240],
  PS2: [640, 448],
  PSP: [480, 272],
  PSVITA: [960, 544],
  SATURN: [320, 224],
  SEGACD: [320, 224],
  SG1000: [256, 192],
  SMS: [256, 192],
  SNES: [256, 224],
  VB: [384, 224],
  WONDERSWAN: [224, 144],
  XBOX: [640, 480],
}
const WIDE = [1280, 720] as const

/** Many early arcade machines had their screen upright. */
const UPRIGHT = [224, 288] as const
const LAST_UPRIGHT_YEAR = 1984

export function screenSizeOf({ systemCode, year }: Pick<StoredGame, 'systemCode' | 'year'>): readonly [number, number] {
  if (systemCode === 'MAME' && year && year <= LAST_UPRIGHT_YEAR) return UPRIGHT
  return sizes[systemCode] ?? WIDE
}
