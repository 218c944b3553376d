// The picture size of each console, and its aspect ratio on a television.
export interface Size {
  width: number
  height: number
}

const sizes: Record<string, [width: number, height: number] | undefined> = {
  NES: [256, 240],
  FDS: [256, 240],
  SNES: [256, 224],
  SATELLAVIEW: [256, 224],
  SMS: [256, 192],
  SG1000: [256, 192],
  GG: [160, 144],
  GENESIS: [320, 224],
  SEGACD: [320, 224],
  '32X': [320, 224],
  GB: [160, 144],
  GBC: [160, 144],
  GBA: [240, 160],
  PCE: [256, 224],
  PCECD: [256, 224],
  SUPERGRAFX: [256, 224],
  // Two screens, one above the other.
  DS: [256, 384],
  N64: [320, 240],
  PS1: [320, 240],
  LYNX: [160, 102],
  NGP: [160, 152],
  PSP: [480, 272],
  WONDERSWAN: [224, 144],
  WONDERSWANC: [224, 144],
}

const aspects: Record<string, number | undefined> = {
  NES: 64 / 49,
  SNES: 64 / 49,
  SATELLAVIEW: 64 / 49,
  GENESIS: 64 / 49,
  GBA: 1.5,
  GB: 10 / 9,
  GBC: 10 / 9,
  GG: 10 / 9,
  PCE: 1.2,
  PCECD: 1.2,
  SUPERGRAFX: 1.2,
  DS: 256 / 384,
  LYNX: 160 / 102,
  NGP: 160 / 152,
  PSP: 16 / 9,
  WONDERSWAN: 14 / 9,
  WONDERSWANC: 14 / 9,
}

export function screenSizeForSystem(systemCode: string | null | undefined): Size {
  const [width, height] = sizes[systemCode ?? ''] ?? [256, 240]
  return { width, height }
}

/** Width divided by height. */
export const screenAspectForSystem = (systemCode: string | null | undefined): number =>
  aspects[systemCode ?? ''] ?? 4 / 3

/** The largest picture of a system that fits into the given size. */
export function screenFit(place: Size, systemCode: string | null | undefined): Size {
  const aspect = screenAspectForSystem(systemCode)
  const isNarrow = place.height * aspect > place.width
  return {
    width: Math.floor(isNarrow ? place.width : place.height * aspect),
    height: Math.floor(isNarrow ? place.width / aspect : place.height),
  }
}
