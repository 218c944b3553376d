import type { LetterRows } from './letterSprite'

const TILE = 8
const TILE_BYTES = 16
/** The console's sprites have three colours: dark, middle and light. */
const DARK = 'Ak'
const MIDDLE = 'BC'

function colourOf(letter: string | undefined): number {
  if (!letter || letter === '.') return 0
  return DARK.includes(letter) ? 1 : MIDDLE.includes(letter) ? 2 : 3
}

/**
 * A drawing of 16 pixels as four tiles of the NES: upper left, upper right, lower left, lower right. Each row of a tile is
 * one byte for the low bits of its pixels; the high bits follow eight rows later.
 */
export function nesTilesOf(rows: LetterRows): Uint8Array {
  const bytes = new Uint8Array(4 * TILE_BYTES)
  const top = Math.floor((2 * TILE - rows.length) / 2)
  for (let y = 0; y < 2 * TILE; y++)
    for (let x = 0; x < 2 * TILE; x++) {
      const colour = colourOf(rows[y - top]?.[x])
      const quarter = 2 * Math.floor(y / TILE) + Math.floor(x / TILE)
      for (const plane of [0, 1])
        if ((colour >> plane) & 1) bytes[quarter * TILE_BYTES + plane * TILE + (y % TILE)]! |= 0x80 >> (x % TILE)
    }
  return bytes
}
