// Drawn for this program. Each portrait has colours of its own, from light to dark in rows of four.
import type { LetterColours } from '../kit/letterSprite'
import type { ShapeDrawing } from '../kit/shapes'

/**
 * Keep the names in step with golvelliusPortraitColours: both tables are typed by plain string, so
 * a portrait without its colours still compiles, and its digits have no entry in the shared
 * letters either. The shapes run from back to front. In despa the hood comes first, then the head
 * at [32, 25], then the eyes and brows, so a head moved to the end would cover the face. Faces are
 * built around x = 32, half of the side, and mirrored shapes give the left half only: an eye at x
 * = 24 belongs with one at x = 40.
 */
export const golvelliusPortraits: Readonly<Record<string, ShapeDrawing>> = {
  // A snake with a wide hood.
  despa: {
    side: 64,
    shapes: [
      { circle: [32, 30, 29, 27], paint: '1233' },
      { mirrored: true, circle: [13, 33, 6, 13], paint: '5566' },
      { mirrored: true, circle: [13, 33, 2.6, 8], paint: '7' },
      {
        points: [
          [20, 38],
          [44, 38],
          [50, 64],
          [14, 64],
        ],
        paint: '4556',
      },
      { line: [19, 52, 45, 52, 1.6], paint: '6' },
      { line: [17, 58, 47, 58, 1.6], paint: '6' },
      { circle: [32, 25, 15.5, 18], paint: '0123' },
      { circle: [32, 36, 12, 10], paint: '0112' },
      { mirrored: true, circle: [24, 24, 5, 4], paint: '4455' },
      { mirrored: true, line: [25, 21.5, 25, 26.5, 1.8], paint: '7' },
      { mirrored: true, line: [17, 18, 29, 22.5, 3], paint: '3' },
      { mirrored: true, circle: [28.6, 34, 1.1], paint: '3' },
      { line: [32, 43, 32, 52, 2], paint: '6' },
      { mirrored: true, line: [32, 52, 28.5, 56, 1.6], paint: '6' },
      {
        points: [
          [22, 39],
          [32, 41],
          [42, 39],
          [37, 45],
          [27, 45],
        ],
        paint: '7',
      },
      {
        mirrored: true,
        points: [
          [24.5, 39.5],
          [28.5, 40.5],
          [27, 47],
        ],
        paint: '4',
      },
      { mirrored: true, line: [29, 9, 31, 15, 1.6], paint: '3' },
    ],
  },
  // A head of rock with fire inside.
  rolick: {
    side: 64,
    shapes: [
      { mirrored: true, circle: [8, 57, 13, 11], paint: '1233' },
      {
        points: [
          [15, 12],
          [28, 4],
          [46, 7],
          [55, 20],
          [57, 42],
          [47, 57],
          [19, 59],
          [8, 45],
          [7, 24],
        ],
        paint: '0123',
      },
      {
        points: [
          [28, 4],
          [46, 7],
          [41, 15],
          [24, 13],
        ],
        paint: '0011',
      },
      { mirrored: true, circle: [21, 32, 7, 5.5], paint: '7' },
      { mirrored: true, circle: [21.5, 32.5, 4, 3], paint: '4556' },
      {
        points: [
          [8, 22],
          [22, 21],
          [32, 28],
          [42, 21],
          [56, 23],
          [54, 29],
          [40, 29],
          [32, 33],
          [24, 29],
          [9, 29],
        ],
        paint: '0112',
      },
      {
        points: [
          [28, 30],
          [36, 30],
          [40, 43],
          [24, 43],
        ],
        paint: '0112',
      },
      { mirrored: true, circle: [28.5, 41.5, 1.3], paint: '3' },
      {
        points: [
          [16, 46],
          [48, 46],
          [45, 55],
          [20, 55],
        ],
        paint: '7',
      },
      {
        points: [
          [20, 52],
          [45, 52],
          [44, 55],
          [21, 55],
        ],
        paint: '5566',
      },
      {
        mirrored: true,
        points: [
          [18, 46],
          [23, 46],
          [23, 50],
          [19, 50],
        ],
        paint: '0',
      },
      {
        mirrored: true,
        points: [
          [25, 46],
          [30, 46],
          [30, 51],
          [25, 51],
        ],
        paint: '1',
      },
      { line: [43, 8, 38, 15, 1.4], paint: '3' },
      { line: [38, 15, 42, 20, 1.4], paint: '3' },
      { line: [11, 36, 15, 41, 1.4], paint: '3' },
      { line: [15, 41, 12, 46, 1.4], paint: '3' },
      { line: [52, 35, 48, 41, 1.6], paint: '6' },
      { line: [48, 41, 51, 46, 1.6], paint: '6' },
    ],
  },
  // Half man, half bat.
  bachular: {
    side: 64,
    shapes: [
      {
        mirrored: true,
        points: [
          [32, 64],
          [5, 64],
          [1, 32],
          [20, 52],
        ],
        paint: '5566',
      },
      {
        mirrored: true,
        points: [
          [15, 30],
          [3, 2],
          [28, 12],
        ],
        paint: '1233',
      },
      {
        mirrored: true,
        points: [
          [15, 24],
          [7, 8],
          [22, 14],
        ],
        paint: '6',
      },
      { circle: [32, 32, 18, 21], paint: '0123' },
      {
        points: [
          [18, 42],
          [46, 42],
          [36, 59],
          [28, 59],
        ],
        paint: '1223',
      },
      {
        points: [
          [14, 32],
          [14, 18],
          [22, 10],
          [42, 10],
          [50, 18],
          [50, 32],
          [45, 21],
          [37, 18],
          [32, 26],
          [27, 18],
          [19, 21],
        ],
        paint: '7',
      },
      { mirrored: true, circle: [24, 32, 5, 3.4], paint: '4' },
      { mirrored: true, circle: [25.5, 32, 2.2, 2.8], paint: '5' },
      { mirrored: true, line: [17, 26, 29.5, 30, 2.8], paint: '7' },
      {
        points: [
          [32, 33],
          [27, 42],
          [37, 42],
        ],
        paint: '0112',
      },
      { mirrored: true, circle: [29.4, 41.4, 1.2], paint: '3' },
      {
        points: [
          [21, 45],
          [32, 47],
          [43, 45],
          [38, 53],
          [26, 53],
        ],
        paint: '7',
      },
      {
        mirrored: true,
        points: [
          [23.5, 45],
          [28.5, 46],
          [27, 55],
        ],
        paint: '4',
      },
    ],
  },
  // A toad on which mushrooms grow. It has four rows of colours.
  fosbus: {
    side: 64,
    shapes: [
      { circle: [32, 56, 30, 14], paint: '1233' },
      { line: [32, 24, 33, 12, 6], paint: '4455' },
      {
        points: [
          [20, 13],
          [23, 5],
          [32, 1],
          [42, 5],
          [45, 13],
        ],
        paint: '89ab',
      },
      { circle: [28, 7.5, 2], paint: '4' },
      { circle: [37, 6, 1.7], paint: '4' },
      { circle: [38.5, 10.5, 1.3], paint: '4' },
      { circle: [32, 38, 29, 19], paint: '0123' },
      { mirrored: true, circle: [15, 22, 10.5], paint: '0123' },
      { mirrored: true, circle: [15, 22, 7], paint: '4556' },
      { mirrored: true, circle: [15.5, 22.5, 5, 2.2], paint: 'f' },
      {
        points: [
          [5, 39],
          [18, 42],
          [32, 43],
          [46, 42],
          [59, 39],
          [50, 52],
          [32, 56],
          [14, 52],
        ],
        paint: 'b',
      },
      { circle: [32, 52, 12, 4.5], paint: '889a' },
      {
        mirrored: true,
        points: [
          [12, 41],
          [16, 42],
          [14.5, 46],
        ],
        paint: '4',
      },
      {
        mirrored: true,
        points: [
          [22, 42],
          [26, 42.6],
          [24, 46.5],
        ],
        paint: '4',
      },
      { mirrored: true, circle: [28, 34, 1.3], paint: '3' },
      { circle: [43, 34, 2.6], paint: 'cdde' },
      { circle: [37, 28, 1.8], paint: 'cdde' },
      { circle: [24, 29, 2.2], paint: 'cdde' },
      { circle: [7, 35, 1.8], paint: 'cdde' },
      { circle: [50, 60, 2.8], paint: 'cdde' },
      { circle: [14, 59, 2.4], paint: 'cdde' },
    ],
  },
  // A monster of the lake.
  warlic: {
    side: 64,
    shapes: [
      {
        mirrored: true,
        points: [
          [17, 26],
          [1, 10],
          [5, 24],
          [0, 30],
          [5, 38],
          [1, 48],
          [18, 46],
        ],
        paint: '4556',
      },
      { mirrored: true, line: [4, 15, 16, 30, 1.4], paint: '7' },
      { mirrored: true, line: [3, 30.5, 15, 35, 1.4], paint: '7' },
      { mirrored: true, line: [5, 45, 16, 41, 1.4], paint: '7' },
      {
        points: [
          [20, 20],
          [18, 8],
          [25, 11],
          [32, 1],
          [39, 11],
          [46, 8],
          [44, 20],
        ],
        paint: '4556',
      },
      { line: [32, 4, 32, 16, 1.4], paint: '7' },
      { circle: [32, 35, 20, 23], paint: '0123' },
      { circle: [32, 48, 17, 12], paint: '0112' },
      { mirrored: true, circle: [22.5, 30, 6.2, 5.6], paint: '4' },
      { mirrored: true, circle: [24, 30.5, 2.8, 3.6], paint: '7' },
      { mirrored: true, circle: [22.8, 29, 0.9], paint: '4' },
      { mirrored: true, line: [14, 23, 29, 26.5, 3], paint: '3' },
      { mirrored: true, circle: [29, 40, 1.2], paint: '3' },
      {
        points: [
          [16, 46],
          [32, 44],
          [48, 46],
          [43, 56],
          [21, 56],
        ],
        paint: '7',
      },
      {
        mirrored: true,
        points: [
          [18, 46],
          [23, 45.4],
          [21, 51],
        ],
        paint: '4',
      },
      {
        mirrored: true,
        points: [
          [25, 45],
          [30, 44.6],
          [28, 50],
        ],
        paint: '4',
      },
      {
        mirrored: true,
        points: [
          [22, 56],
          [27, 56],
          [25, 52],
        ],
        paint: '4',
      },
      { circle: [41, 19, 1.8], paint: '0' },
      { circle: [24, 17, 1.4], paint: '0' },
    ],
  },
  // A crow, seen from the front.
  crawky: {
    side: 64,
    shapes: [
      {
        points: [
          [14, 46],
          [50, 46],
          [60, 64],
          [4, 64],
        ],
        paint: '1223',
      },
      {
        mirrored: true,
        points: [
          [14, 26],
          [2, 32],
          [11, 37],
          [3, 44],
          [13, 46],
          [8, 55],
          [24, 54],
        ],
        paint: '1233',
      },
      {
        points: [
          [18, 22],
          [10, 4],
          [24, 11],
          [27, 0],
          [33, 10],
          [43, 1],
          [42, 12],
          [55, 7],
          [47, 22],
        ],
        paint: '0123',
      },
      { circle: [32, 31, 21, 21], paint: '0123' },
      { mirrored: true, circle: [20.5, 28, 7, 6.4], paint: '4455' },
      { mirrored: true, circle: [22, 28.5, 3, 3.4], paint: '7' },
      { mirrored: true, circle: [21, 27, 1], paint: '4' },
      { mirrored: true, line: [11, 18.5, 28, 24.5, 4], paint: '3' },
      {
        points: [
          [22, 33],
          [32, 28],
          [42, 33],
          [39, 44],
          [32, 61],
          [25, 44],
        ],
        paint: '4556',
      },
      {
        points: [
          [32, 33],
          [42, 33],
          [39, 44],
          [32, 61],
        ],
        paint: '5666',
      },
      { line: [32, 32, 32, 40, 1.2], paint: '4' },
      { circle: [28, 37, 1.2], paint: '7' },
      { circle: [36, 37, 1.2], paint: '7' },
    ],
  },
  // A witch with the horns of a goat.
  haidee: {
    side: 64,
    shapes: [
      { circle: [32, 32, 26, 28], paint: '4567' },
      {
        points: [
          [6, 32],
          [58, 32],
          [62, 64],
          [2, 64],
        ],
        paint: '5667',
      },
      {
        points: [
          [26, 48],
          [38, 48],
          [42, 64],
          [22, 64],
        ],
        paint: '1223',
      },
      { circle: [32, 33, 15.5, 18], paint: '0112' },
      {
        points: [
          [18, 40],
          [46, 40],
          [35, 54],
          [29, 54],
        ],
        paint: '0112',
      },
      {
        points: [
          [14, 38],
          [15, 16],
          [32, 7],
          [49, 16],
          [50, 38],
          [45, 24],
          [38, 18],
          [28, 25],
          [20, 25],
        ],
        paint: '4556',
      },
      {
        mirrored: true,
        points: [
          [25, 12],
          [14, 13],
          [6, 7],
          [6, 0],
          [13, 6],
          [24, 5],
        ],
        paint: '0123',
      },
      { mirrored: true, circle: [25, 34, 4, 2.8], paint: '4' },
      { mirrored: true, circle: [25.6, 34, 1.7, 2.4], paint: '7' },
      { mirrored: true, line: [19.5, 31.5, 29, 32, 1.8], paint: '7' },
      { mirrored: true, line: [20, 27.5, 28, 29.5, 1.4], paint: '6' },
      { line: [32, 37, 32.6, 42, 1.4], paint: '2' },
      { circle: [32, 47, 4.6, 1.9], paint: '6' },
      { line: [28, 47, 36, 47, 0.9], paint: '7' },
      { mirrored: true, circle: [15.5, 46, 1.8], paint: '4' },
    ],
  },
  // Golvellius himself, in fewer colours: black, purple, grey, white and red.
  golvellius: {
    side: 64,
    shapes: [
      {
        mirrored: true,
        points: [
          [32, 64],
          [3, 64],
          [0, 38],
          [18, 52],
        ],
        paint: 'rrkk',
      },
      {
        mirrored: true,
        points: [
          [22, 24],
          [8, 23],
          [1, 12],
          [4, 0],
          [9, 11],
          [24, 12],
        ],
        paint: 'wggp',
      },
      {
        points: [
          [16, 18],
          [32, 8],
          [48, 18],
          [52, 34],
          [45, 49],
          [36, 61],
          [28, 61],
          [19, 49],
          [12, 34],
        ],
        paint: 'gppp',
      },
      {
        points: [
          [27, 12],
          [37, 12],
          [34, 28],
          [30, 28],
        ],
        paint: 'wggg',
      },
      { circle: [32, 17, 2.8, 3.6], paint: 'r' },
      {
        mirrored: true,
        points: [
          [15, 27],
          [29, 32],
          [28, 38],
          [18, 37],
        ],
        paint: 'k',
      },
      { mirrored: true, circle: [23.5, 33.8, 3.2, 2.2], paint: 'r' },
      { mirrored: true, circle: [24, 33.4, 1], paint: 'w' },
      {
        mirrored: true,
        points: [
          [12, 23],
          [30, 30],
          [30, 33],
          [14, 28],
        ],
        paint: 'g',
      },
      {
        points: [
          [32, 33],
          [28, 43],
          [36, 43],
        ],
        paint: 'ggpp',
      },
      { mirrored: true, circle: [30, 42.4, 1], paint: 'k' },
      {
        points: [
          [20, 46],
          [32, 48],
          [44, 46],
          [38, 56],
          [26, 56],
        ],
        paint: 'k',
      },
      {
        mirrored: true,
        points: [
          [21.5, 46],
          [26.5, 47],
          [25, 55],
        ],
        paint: 'w',
      },
      {
        mirrored: true,
        points: [
          [28, 47],
          [31, 47.6],
          [30, 51],
        ],
        paint: 'w',
      },
      {
        mirrored: true,
        points: [
          [28, 56],
          [31, 56],
          [29.5, 52.5],
        ],
        paint: 'w',
      },
    ],
  },
}

/** The colours in the order of their letters. */
const row = (letters: string, ...colours: string[]) =>
  Object.fromEntries(colours.map((colour, at) => [letters[at]!, colour]))

/**
 * The place of a letter decides its colour: row pairs the first colour with 0 and the fifth with
 * 4, so despa paints 4 with #fcf4c0 and 7 with #3c0c0c. Digits 0 to 3 hold the first ramp and 4 to
 * 7 the second, which is why a call needs eight colours. With seven, 7 would have no colour; a
 * ninth would be filed under the key "undefined", because there is no letter for it.
 */
const TWO_ROWS = '01234567'
/**
 * A name listed here is coloured as a portrait: golvelliusPalette looks here first and then
 * ignores any palette name, so an item such as sword must not get an entry. The four rows of
 * fosbus share no letter, so the spreads do not overwrite one another. Its b is #3c0c20, while b
 * among the shared letters of golvelliusSprites is a brown; k, w, g and r of golvellius differ
 * from the shared ones in the same way. The letters kpwgr are not ordered from light to dark, so
 * keep them aligned with their colours.
 */
export const golvelliusPortraitColours: Readonly<Record<string, LetterColours>> = {
  despa: row(TWO_ROWS, '#d8f08c', '#7cb83c', '#3c7828', '#143c1c', '#fcf4c0', '#f0b83c', '#d0481c', '#3c0c0c'),
  rolick: row(TWO_ROWS, '#f0d8a0', '#c09060', '#805038', '#402420', '#fcf8b0', '#fcb02c', '#d04c10', '#1c0c08'),
  bachular: row(TWO_ROWS, '#e0dcf0', '#a8a0c8', '#686090', '#342c54', '#fcf8e0', '#e02838', '#801830', '#180c20'),
  fosbus: {
    ...row('0123', '#c8e070', '#7ca040', '#486828', '#243818'),
    ...row('4567', '#fcf8c8', '#f8c838', '#c87818', '#603008'),
    ...row('89ab', '#fca0a0', '#e05060', '#982848', '#3c0c20'),
    ...row('cdef', '#e0b0e8', '#a060b0', '#603078', '#200c28'),
  },
  warlic: row(TWO_ROWS, '#b0ecf8', '#48a8d8', '#2060a8', '#102c60', '#fcecd0', '#fc9860', '#c0404c', '#34081c'),
  crawky: row(TWO_ROWS, '#9898d0', '#545490', '#30305c', '#14142c', '#fcf4b0', '#fcb838', '#c06818', '#2c1008'),
  haidee: row(TWO_ROWS, '#fce8d4', '#ecb898', '#b87860', '#6c3c38', '#f0b0f8', '#b058d8', '#682c98', '#28103c'),
  golvellius: row('kpwgr', '#140a20', '#5c3488', '#f8f4e8', '#a898c8', '#f03c28'),
}
