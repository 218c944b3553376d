// The signs on the map of a dungeon. Drawn for this program.
import { pixelPath } from '../../kit/pixelPath'
import { lettersRead } from '../kit/letterSprite'

/** Each as 7 rows of 7 pixels. */
const PHANTASY_STAR1_GLYPHS = {
  up: `
...#...
..###..
.#####.
#######
..###..
..###..
..###..`,
  dn: `
..###..
..###..
..###..
#######
.#####.
..###..
...#...`,
  dor: `
..###..
.#####.
.#####.
.#####.
.###.#.
.#####.
.#####.`,
  key: `
.#####.
#######
##...##
##...##
###.###
###.###
#######`,
  mag: `
.#####.
###.###
##...##
#.....#
##...##
###.###
#######`,
  itm: `
...#...
..###..
.#####.
#######
.#####.
..###..
...#...`,
  ext: `
#######
#.....#
#.###.#
#.###.#
#.###.#
#.....#
#######`,
  pit: `
#.....#
.#...#.
..#.#..
...#...
..#.#..
.#...#.
#.....#`,
  u: `
...#...
..###..
.#.#.#.
#..#..#
...#...
...#...
...#...`,
  r: `
...#...
....#..
.....#.
#######
.....#.
....#..
...#...`,
  d: `
...#...
...#...
...#...
#..#..#
.#.#.#.
..###..
...#...`,
  l: `
...#...
..#....
.#.....
#######
.#.....
..#....
...#...`,
}

/**
 * Taken from the drawings themselves, so a new drawing adds its name here. Removing one makes the
 * compiler point at the code that still uses the name, such as the four facings on the dungeon
 * map.
 */
export type GlyphName = keyof typeof PHANTASY_STAR1_GLYPHS

/**
 * Reads the drawing again at each call and keeps no result. The name's type ensures that there is
 * a drawing for it.
 */
export const glyphPath = (name: GlyphName): string => pixelPath(lettersRead(PHANTASY_STAR1_GLYPHS[name]))
