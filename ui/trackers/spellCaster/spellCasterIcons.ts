import type { LetterRows } from '../kit/letterSprite'
import { spellCasterSprites } from './spellCasterSprites'

const TILE = 8
const PLANES = 4
/** Of the console's palette for sprites: a dark, a middle and the lightest colour. Everything else is clear. */
const COLOURS: Partial<Record<string, number>> = { A: 1, k: 1, B: 8, C: 8, H: 15, w: 15 }

/** Tiles of the Master System, one column after another. Each row of a tile is one byte for each bit of its pixels. */
function smsTilesOf(rows: LetterRows): Uint8Array {
  const columns = rows[0]!.length / TILE
  const bytes = new Uint8Array(columns * rows.length * PLANES)
  for (const [y, row] of rows.entries())
    for (const [x, letter] of [...row].entries())
      for (let plane = 0; plane < PLANES; plane++) {
        const at = (Math.floor(x / TILE) * rows.length + y) * PLANES + plane
        if (((COLOURS[letter] ?? 0) >> plane) & 1) bytes[at]! |= 0x80 >> (x % TILE)
      }
  return bytes
}

/** One of the panel's drawings with fewer pixels. */
function shrink(name: string, width: number, height: number): LetterRows {
  const rows = spellCasterSprites.large![name]!
  const place = (at: number, length: number) => Math.floor(((at + 0.5) * rows.length) / length)
  return Array.from({ length: height }, (_, y) =>
    Array.from({ length: width }, (_, x) => rows[place(y, height)]![place(x, width)]).join(''),
  )
}

const BEAM = [...Array<string>(13).fill('........'), 'AAAAAAAA', 'CCCCCCCC', 'HHHHHHHH']
const SPARK = ['...HH...', '.A.HH.A.', '..CHHC..', 'HHHwwHHH', 'HHHwwHHH', '..CHHC..', '.A.HH.A.', '...HH...']
const icon = (name: string) => smsTilesOf(shrink(name, 16, 16))
const kannon = icon('kannon')
const spark = smsTilesOf([...SPARK, ...SPARK])

/** What the game draws for the chosen spell, by its id. It has as much room for each as stands here. */
export const spellIconTiles: Partial<Record<number, Uint8Array>> = {
  1: smsTilesOf(BEAM),
  2: icon('indra'),
  // The game takes the first four for another spell, too.
  3: Uint8Array.from([...kannon, ...smsTilesOf(shrink('fudo', 8, 16))]),
  4: kannon,
  5: spark,
  6: spark,
  7: spark,
  8: icon('nobota'),
}
