// Drawn for this program.
import { lettersRead, type Shades, type SpriteSet, shapesRead } from '../kit/letterSprite'

/**
 * Each palette runs from dark to light in four steps, which colour the letters A, B, C and H in
 * the pictures: A mostly at the edges, H for highlights. One drawing can thus appear in any
 * palette. `satisfies` checks that each entry has the right shape but keeps the exact keys;
 * annotating the constant as a Record instead would widen them to plain strings, and the type
 * below would accept any name.
 */
export const olympusShades = {
  brown: ['#3c200c', '#7c4c24', '#b8804c', '#e8c08c'],
  steel: ['#3c4660', '#7c88a8', '#b8c4e0', '#f0f4ff'],
  gold: ['#6c4c0c', '#c8981c', '#fcd45c', '#fcf4c8'],
  blue: ['#0c3c6c', '#1c74c8', '#7cc4fc', '#e0f4ff'],
  orange: ['#5c240c', '#a8461c', '#e0793e', '#fcc89c'],
  red: ['#5c0c0c', '#b82c1c', '#fc6c4c', '#fcd0c0'],
  olive: ['#2c3c0c', '#5c7c1c', '#a8bf52', '#e4f0b0'],
  silver: ['#4c4c5c', '#9c9cb0', '#dcdce8', '#ffffff'],
  pink: ['#5c0c2c', '#b82c5c', '#fc7ca0', '#fcdce8'],
} satisfies Record<string, Shades>

/**
 * Follows the keys above, so a new palette is usable at once, and a removed or misspelt one fails
 * to compile where a chip asks for it.
 */
export type OlympusPalette = keyof typeof olympusShades

/**
 * One character is one cell. Rows are 16 characters wide, but the number of rows varies: the key
 * has 7 and the harp 16. A dot leaves its cell empty. A, B, C and H take the palette's shades, and
 * other letters must be in the set's letter table at the end, where case matters. The text of a
 * picture starts on the line after the backtick, so its first line break is not a row. Dropping or
 * adding a character shifts the rest of its row and breaks the outline.
 */
const small = {
  club: `
..........AAAA..
........AAHCCBA.
.......AHCCHCCBA
......AHCCCCCBBA
......ACCHCCCBA.
.....ACCCCCBBBA.
.....ACHCCBBAA..
....ACCCCBBA....
....ACCBBBA.....
...ACCBBA.......
...ACBBA........
..ACBBA.........
..ACBA..........
.ACBA...........
.ABBA...........
..AA............`,
  staff: `
..........R.....
.........ROR....
........ROYOR...
........ROYOR...
.........RYR....
........AHCA....
.......AHCBA....
......AHCBA.....
.....AHCBA......
....AHCBLA......
...AHCBAML......
..AHCBA.........
.AHCBA..........
AHCBA...........
ACBA............
.AA.............`,
  sword: `
.............AA.
............ACHA
...........ACHCA
..........ACHCA.
.........ACHCA..
........ACHCA...
.......ACHCA....
.AA...ACHCA.....
.ABA.ACHCA......
..ABACHCA.......
...ABBCA........
...AABBA........
..ABAABBA.......
.ABA..AAA.......
ABA.............
AA..............`,
  dsword: `
..w..........AAA
.www........ACHA
..w........AHHCA
..........AHwCA.
.........AHwCA..
........AHwCA...
.......AHwCA..w.
AAA...AHwCA..www
ABCA.AHwCA....w.
.ABCAHwCA.......
..ABCCCA........
...ABBCA........
..ABAABCA.......
.ArA..ABCA......
AHA....AAA......
AA..............`,
  harp: `
..........AAA...
....AAA..ACHBA..
...ACHCAAACCBA..
..ACHAACCCAABA..
..AHA.AAAA.ABA..
.ACA.w.w.w.ABA..
.ACA.w.w.w.ABA..
.AHA.w.w.w.ABA..
.ACA.w.w.w.ABA..
.ACA.w.w.wABA...
..ACAw.w.wABA...
..ABAw.w.ABA....
...ABAw.ABA.....
...ABBAABBA.....
....ABCCBA......
.....AAAA.......`,
  ocarina: `
...........AAA..
..........AHCA..
.........AHCBA..
..AAAAAAAHCCA...
.AHHCCCCCCCCBA..
AHHCkCCkCCkCCBA.
AHCCCCCCCCCCCBA.
ACCkCCkCCkCCBBA.
.ACCCCCCCCCBBA..
..AABBBBBBBAA...
....AAAAAAA.....`,
  pitcher: `
....AAAAAAA.....
...ACHCCCBBA....
....AAAAAAAAAA..
.....AHCBA..ABA.
.....AHCBA...ABA
....ACHCBBA..ABA
...ACHCCCBBA.ABA
..ACHCCCCCBBABA.
..ACHAACCAABBA..
..ACCCAACCAABA..
..ACHCCCCCCBBA..
...ACCCCCCBBA...
....ABCCCBBA....
.....AAAAAA.....
....ABBBBBBA....
....AAAAAAAA....`,
  eye: `
....AAAAAAAA....
..AAHHHHCCCBAA..
.AHHHcccctCCBBA.
AHHHctttttdCCBBA
AHHcttkkktddCCBA
AHHctkkkwktdCCBA
AHHcttkkkktdCCBA
AHHHcttkktddCBBA
.ACCCdddddCCBBA.
..AABBCCCBBBAA..
....AAAAAAAA....`,
  moon: `
.....AAAAA......
...AACCHHA......
..ACCHHAA.......
.ACCHHA.....w...
.ACHHA.....www..
ACCHHA......w...
ACHHHA..........
ACHHHA..........
ACCHHHA.........
ACCCHHHAA...AAA.
.ACCCHHHHAAAHCA.
.ABCCCHHHHHHCBA.
..ABBCCCCCCCBA..
...AABBBBBBAA...
.....AAAAAA.....`,
  sandals: `
w..w............
ww.ww.AAAA......
wwwwwAHCBA......
.wwwwAHCBA......
..wwwAHCBA......
...wwACCCA......
.....AAAAA......
.....AHCBA......
....AHCBBBA.....
...AHCACCBBAAA..
..AHCACCACBBCBA.
.AHCCCCCCCCCCCBA
.AAAAAAAAAAAAAAA
.ABBBBBBBBBBBBBA
..AAAAAAAAAAAAA.`,
  shield: `
.AAAAAAAAAAAAAA.
AHHHHHHHCCCCCBBA
AHCCCCCAACCCCBBA
AHCCCCCyyCCCCBBA
AHCCCyyyyyyCCBBA
AHCCCCCyyCCCCBBA
AHCCCCCyyCCCCBBA
AHCCCCCyyCCCBBBA
.AHCCCCyyCCCBBA.
.AHCCCCyyCCBBBA.
..AHCCCyyCCBBA..
..AACCCCCCBBAA..
...AACCCCBBAA...
....AACCBBAA....
.....AABBAA.....
.......AA.......`,
  fshield: `
.AAAAAAAAAAAAAA.
AHHHHHHHCCCCCBBA
AHCCCCCCYCCCCBBA
AHCCCYCYYCCCCBBA
AHCCCYYYYYCYCBBA
AHCCYYOOYYYYCBBA
AHCCYOOOOYOYCBBA
AHCYYOOOOOOYYBBA
.ACYOORROOOOYBA.
.ACYOORRROOOYBA.
..ACYORRRROYBA..
..AACYOORROYAA..
...AACYYYYBAA...
....AACCBBAA....
.....AABBAA.....
.......AA.......`,
  key: `
.AAAAA..........
ACHCCBA.........
ACAAACBAAAAAAAAA
AHA.AHCCCCCCCCHA
ACAAACBAABAABAAA
ABCCCBA.ABAABA..
.AAAAA..AAAAAA..`,
  bracelet: `
....AAAAAAAA....
..AAHHHCCCCBAA..
.AHCCAAAAAACCBA.
AHCAA......AACBA
AHCA........ACBA
AHHCAA....AACCBA
ACrHCCAAAACCCrBA
ACCCHrCCCCrCCCBA
.ACCCCCrrCCCCBA.
..ABBCCCCCCBBA..
...AABBBBBBAA...
.....AAAAAA.....`,
  apple: `
.........AA.....
........AbA.MM..
.......AbA.MLLM.
..AAAA.AbAMLLM..
.AHHCCAAAAAMM...
AHHHCCCCCCCBBA..
AHwHCCCCCCCCBBA.
AHwCCCCCCCCCBBA.
AHHCCCCCCCCCBBA.
ACCCCCCCCCCCBBA.
ACCCCCCCCCCBBBA.
.ACCCCCCCCCBBA..
.ABCCCCCCCBBBA..
..ABBCCBBBBBA...
...AAAAAAAAA....`,
  olive: `
..........MMM...
....MMM..MLLM...
....MLLMMLLM....
.....MLLLMM.....
......bb........
...AAAbAAA......
..AHHCCCCBA.....
.AHHCCCCCCBA....
.AHCCCCCCCBA....
.AHCCCCCCCBA....
.ACCCCCCCBBA....
.ABCCCCCCBBA....
..ABCCCCBBA.....
...ABBBBBA......
....AAAAA.......`,
  skin: `
.AA..........AA.
AHCA...AA...AHBA
AHCCAAACCAAACCBA
.ACCCCCCCCCCCBA.
..ACHCCCCCCCBA..
..ACHCCCCCCCBA..
...ACHCCCCCBA...
...ACHCCCCCBA...
...ACHCCCCCBA...
..ACHCCCCCCCBA..
..ACHCCCCCCCBA..
.ACCCCCBBCCCCBA.
AHCCAAABBAAACCBA
AHCA...AA...ACBA
.AA..........AA.`,
  cup: `
.AAAAAAAAAAAAA..
.AHYYYYYYYYYBAAA
.AHCCCCCCCCBBAB.
.AHCCCCCCCCBBA.A
.AHCCCCCCCCBBA.A
..AHCCCCCCBBAAA.
..AHCCCCCCBBA...
...AHCCCCBBA....
....AACCBAA.....
......ACBA......
......ACBA......
......ACBA......
.....AHCCBA.....
...AAHCCCCBAA...
...AAAAAAAAAA...`,
  heart: `
..AAA...AAA.....
.ABCCA.ACCBA....
ABCHHCACCCCBA...
ABCHCCCCCCCBA...
ABCCCCCCCCCBA...
.ABCCCCCCCBA....
..ABCCCCCBA.....
...ABCCCBA......
....ABCBA.......
.....ABA........
......A.........`,
}

/**
 * The same items for a side of 32, built from shapes. Later shapes cover earlier ones, so order is
 * part of the drawing: the key's dark centre, a circle of radius 3, must follow its ring of radius
 * 7.5, and the harp's strings come first so that the frame hides their ends. A line is two points
 * and a width; a circle is a centre and a radius, or two radii for an oval such as the ocarina's
 * body, [15, 18, 14, 8]. Without `paint` a shape gets the default shading. The olive, skin, cup
 * and heart have no entry, and the tracker shows those at 24.
 */
const large = shapesRead({
  club: {
    side: 32,
    shapes: [
      { line: [4, 28, 15, 16, 4] },
      {
        points: [
          [11, 15],
          [19, 4],
          [26, 2],
          [30, 6],
          [28, 13],
          [17, 21],
        ],
      },
      { circle: [20, 9, 2], paint: 'H' },
      { circle: [25, 12, 1.8], paint: 'A' },
      { circle: [17, 15, 1.6], paint: 'A' },
      { line: [4, 25, 8, 29, 1.6], paint: 'A' },
    ],
  },
  staff: {
    side: 32,
    shapes: [
      { line: [3, 29, 21, 11, 3] },
      { line: [8, 21, 12, 25, 1.4], paint: 'L' },
      { line: [12, 18, 15, 21, 1.4], paint: 'L' },
      {
        points: [
          [17, 12],
          [17, 5],
          [20, 7],
          [23, 1],
          [26, 6],
          [29, 5],
          [29, 11],
          [25, 15],
          [20, 15],
        ],
        paint: 'R',
      },
      {
        points: [
          [20, 12],
          [21, 8],
          [23, 9],
          [25, 5],
          [27, 10],
          [25, 13],
        ],
        paint: 'O',
      },
      { circle: [23.5, 11.5, 1.8], paint: 'Y' },
    ],
  },
  sword: {
    side: 32,
    shapes: [
      { line: [10, 21, 27, 4, 5] },
      { line: [11, 20, 26, 5, 1.2], paint: 'H' },
      { line: [5, 17, 15, 27, 3.4], paint: 'CBBA' },
      { line: [9, 23, 4, 28, 3], paint: 'BBAA' },
      { circle: [4, 28, 2.4] },
    ],
  },
  dsword: {
    side: 32,
    shapes: [
      { line: [10, 21, 27, 4, 6.4] },
      { line: [11, 20, 27, 4, 2.4], paint: 'w' },
      {
        points: [
          [3, 14],
          [8, 17],
          [15, 24],
          [18, 29],
          [12, 27],
          [5, 20],
        ],
        paint: 'HCBA',
      },
      { line: [9, 23, 4, 28, 3.2], paint: 'BBAA' },
      { circle: [4, 28, 2.8], paint: 'r' },
      { line: [5, 3, 5, 9, 1.2], paint: 'w' },
      { line: [2, 6, 8, 6, 1.2], paint: 'w' },
      { line: [27, 20, 27, 24, 1.2], paint: 'w' },
      { line: [25, 22, 29, 22, 1.2], paint: 'w' },
    ],
  },
  harp: {
    side: 32,
    shapes: [
      { line: [11, 9, 11, 24, 1], paint: 's' },
      { line: [15, 10, 15, 26, 1], paint: 's' },
      { line: [19, 9, 19, 24, 1], paint: 's' },
      { line: [6, 6, 5, 16, 3.4] },
      { line: [5, 16, 13, 28, 3.8] },
      { line: [13, 28, 23, 22, 3.8] },
      { line: [23, 22, 26, 5, 3.4] },
      { line: [6, 7, 15, 9, 3] },
      { line: [15, 9, 26, 5, 3] },
      { circle: [5, 5, 2.6] },
      { circle: [26.5, 4.5, 2.8] },
    ],
  },
  ocarina: {
    side: 32,
    shapes: [
      {
        points: [
          [17, 12],
          [22, 3],
          [28, 5],
          [25, 16],
        ],
      },
      { circle: [15, 18, 14, 8] },
      { circle: [7, 16, 1.7], paint: 'k' },
      { circle: [13, 14.5, 1.7], paint: 'k' },
      { circle: [19, 15.5, 1.7], paint: 'k' },
      { circle: [10, 21, 1.7], paint: 'k' },
      { circle: [17, 21.5, 1.7], paint: 'k' },
      { line: [22, 6, 26, 7.5, 1], paint: 'A' },
    ],
  },
  pitcher: {
    side: 32,
    shapes: [
      { line: [20, 6, 28, 10, 2.4], paint: 'B' },
      { line: [28, 10, 26, 18, 2.4], paint: 'A' },
      {
        points: [
          [7, 2],
          [22, 2],
          [19, 8],
          [20, 11],
          [10, 11],
          [11, 8],
        ],
      },
      { circle: [15, 18, 10.5, 9] },
      {
        points: [
          [10, 25],
          [20, 25],
          [23, 30],
          [7, 30],
        ],
        paint: 'CBBA',
      },
      { line: [5.5, 16, 24.5, 16, 1.6], paint: 'A' },
      { line: [6.5, 20, 23.5, 20, 1.6], paint: 'A' },
      {
        points: [
          [8, 19],
          [11, 17],
          [14, 19],
          [17, 17],
          [20, 19],
          [22, 18],
        ],
        paint: 'H',
      },
    ],
  },
  eye: {
    side: 32,
    shapes: [
      { circle: [16, 16, 14, 10] },
      { circle: [16, 16, 7.5], paint: 'cttd' },
      { circle: [16, 16, 3.6], paint: 'k' },
      { circle: [14, 13.5, 1.8], paint: 'w' },
      { line: [4, 18, 7, 16, 1], paint: 'r' },
      { line: [25, 20, 28, 17, 1], paint: 'r' },
    ],
  },
  moon: {
    side: 32,
    shapes: [
      {
        points: [
          [20, 2],
          [11, 4],
          [4, 11],
          [3, 20],
          [9, 28],
          [18, 30],
          [26, 27],
          [30, 20],
          [23, 23],
          [15, 21],
          [11, 14],
          [13, 7],
        ],
      },
      { line: [24, 5, 24, 13, 1.3], paint: 'w' },
      { line: [20, 9, 28, 9, 1.3], paint: 'w' },
      { circle: [24, 9, 1.8], paint: 'w' },
    ],
  },
  sandals: {
    side: 32,
    shapes: [
      {
        points: [
          [12, 14],
          [1, 3],
          [3, 10],
          [1, 10],
          [5, 15],
          [4, 17],
          [12, 19],
        ],
        paint: 'w',
      },
      {
        points: [
          [11, 5],
          [18, 5],
          [18, 17],
          [28, 22],
          [30, 26],
          [8, 26],
          [8, 20],
        ],
      },
      { line: [11, 9, 18, 9, 1.6], paint: 'A' },
      { line: [11, 14, 18, 14, 1.6], paint: 'A' },
      { line: [18, 18, 15, 25, 1.6], paint: 'A' },
      { line: [23, 20, 20, 25, 1.6], paint: 'A' },
      { line: [8, 28, 30, 28, 2.6], paint: 'b' },
    ],
  },
  shield: {
    side: 32,
    shapes: [
      {
        points: [
          [4, 4],
          [16, 1],
          [28, 4],
          [28, 16],
          [24, 24],
          [16, 31],
          [8, 24],
          [4, 16],
        ],
        paint: 'CBBA',
      },
      {
        points: [
          [7, 7],
          [16, 4.5],
          [25, 7],
          [25, 16],
          [21.5, 22],
          [16, 27],
          [10.5, 22],
          [7, 16],
        ],
      },
      { line: [16, 8, 16, 23, 2.4], paint: 'y' },
      { line: [10, 14, 22, 14, 2.4], paint: 'y' },
    ],
  },
  fshield: {
    side: 32,
    shapes: [
      {
        points: [
          [4, 4],
          [16, 1],
          [28, 4],
          [28, 16],
          [24, 24],
          [16, 31],
          [8, 24],
          [4, 16],
        ],
        paint: 'CBBA',
      },
      {
        points: [
          [7, 7],
          [16, 4.5],
          [25, 7],
          [25, 16],
          [21.5, 22],
          [16, 27],
          [10.5, 22],
          [7, 16],
        ],
        paint: 'BBAA',
      },
      {
        points: [
          [16, 6],
          [19, 12],
          [22, 10],
          [23, 17],
          [19, 23],
          [13, 23],
          [9, 17],
          [11, 11],
          [14, 14],
        ],
        paint: 'O',
      },
      {
        points: [
          [16, 13],
          [19, 17],
          [17, 22],
          [14, 22],
          [13, 17],
        ],
        paint: 'Y',
      },
    ],
  },
  key: {
    side: 32,
    shapes: [
      { line: [12, 16, 30, 16, 3.6] },
      { line: [24, 16, 24, 23, 3], paint: 'CBBA' },
      { line: [29, 16, 29, 22, 3], paint: 'CBBA' },
      { circle: [8, 16, 7.5] },
      { circle: [8, 16, 3], paint: 'k' },
    ],
  },
  bracelet: {
    side: 32,
    shapes: [
      { circle: [16, 14, 14.5, 10.5], paint: 'BBAA' },
      { circle: [16, 11.5, 10.5, 6], paint: 'k' },
      {
        points: [
          [1.5, 14],
          [5, 17],
          [11, 19],
          [21, 19],
          [27, 17],
          [30.5, 14],
          [30, 20],
          [24, 26],
          [16, 28],
          [8, 26],
          [2, 20],
        ],
      },
      { circle: [16, 23, 2.4], paint: 'r' },
      { circle: [8, 21, 1.7], paint: 'c' },
      { circle: [24, 21, 1.7], paint: 'c' },
    ],
  },
  apple: {
    side: 32,
    shapes: [
      { circle: [11, 19, 9, 11] },
      { circle: [20, 19, 9, 11] },
      {
        points: [
          [4, 15],
          [16, 11],
          [28, 15],
          [27, 24],
          [20, 30],
          [11, 30],
          [4, 24],
        ],
      },
      { line: [15.5, 11, 18, 3, 1.8], paint: 'b' },
      {
        points: [
          [18, 7],
          [23, 2],
          [30, 3],
          [25, 8],
        ],
        paint: 'L',
      },
      { circle: [8, 15, 1.8, 2.8], paint: 'w' },
    ],
  },
})

/**
 * Joins both kinds of drawing under the names that the tracker asks for, so an item's key must be
 * spelt alike in `small` and `large`. Sprite names are plain strings in the chips, and a misspelt
 * one is not caught by the compiler. The letters here have fixed colours whatever the palette: the
 * leaf on the olive stays green, while its body follows the chosen shades. A, B, C and H are
 * missing on purpose, since they belong to the palette. Upper and lower case are separate entries,
 * as with r and R. The text drawings are converted once, when the module loads.
 */
export const olympusSprites: SpriteSet = {
  outline: '#070302',
  letters: {
    k: '#0a0a0a',
    w: '#fcfcfc',
    y: '#fcbc3c',
    n: '#a86c10',
    o: '#c87818',
    b: '#5c3c1c',
    r: '#e84818',
    G: '#c8b8a8',
    L: '#7cc84c',
    M: '#3c7c24',
    c: '#24d8c8',
    t: '#008c8c',
    d: '#005858',
    R: '#d82800',
    O: '#fc7c18',
    Y: '#fcd8a0',
    e: '#4c2c08',
    s: '#fce8c0',
  },
  small: Object.fromEntries(Object.entries(small).map(([name, text]) => [name, lettersRead(text)])),
  large,
}
