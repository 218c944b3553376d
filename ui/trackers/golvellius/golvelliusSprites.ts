// Drawn for this program.
import { lettersRead, type Shades, type SpritePalette, type SpriteSet, shapesRead } from '../kit/letterSprite'
import { golvelliusPortraitColours, golvelliusPortraits } from './golvelliusPortraits'

/**
 * Four tones for recolouring one drawing, starting with the darkest; meadow ends in pink where
 * leaf ends in a pale green. They serve the letters A, B, C and H of the drawings, which the
 * shared letters of golvelliusSprites leave out. The order of the four matters, since the tones
 * carry no letters of their own. Using satisfies checks the rows against Shades and still keeps
 * their exact names; an annotation as Record<string, Shades> would turn GolvelliusPaletteName into
 * plain string, and misspelt names would then compile.
 */
const shades = {
  steel: ['#4c5468', '#9ca4b8', '#d8dce8', '#fcfcfc'],
  frost: ['#2c6c9c', '#6cb4e8', '#bce4fc', '#fcfcfc'],
  flame: ['#a83800', '#fc7418', '#fca044', '#fce0a8'],
  sky: ['#0c3c6c', '#1c74c8', '#7cc4fc', '#e0f4ff'],
  violet: ['#3c1c5c', '#7c3ca8', '#c48ae0', '#f0dcfc'],
  ember: ['#7c0c0c', '#d82800', '#fc5c3c', '#fca044'],
  ocean: ['#0c1c8c', '#2448e8', '#5c8cfc', '#a8d0fc'],
  crimson: ['#7c0c0c', '#d81c1c', '#fc5c5c', '#fcb0b0'],
  cobalt: ['#0c2cb8', '#2c6cfc', '#6cacfc', '#d8f0fc'],
  copper: ['#9c1c08', '#e8401c', '#fc8c3c', '#fcd8a0'],
  meadow: ['#0c5c0c', '#1cb81c', '#7cf05c', '#fc9cbc'],
  wine: ['#4c0c1c', '#9c2c4c', '#d8608c', '#fcb0c8'],
  rose: ['#5c0c1c', '#b82c3c', '#fc7c8c', '#fcdce0'],
  scarlet: ['#7c0c0c', '#e01c1c', '#fc7c1c', '#fcb84c'],
  cherry: ['#7c0c0c', '#e01c1c', '#fc6c6c', '#fcfcfc'],
  leaf: ['#0c5c1c', '#2cb83c', '#7cf07c', '#e0fce0'],
  azure: ['#0c1cb8', '#2440fc', '#5c84fc', '#e0ecff'],
  gold: ['#6c4c0c', '#c8981c', '#fcd45c', '#fcf4c8'],
  plum: ['#3c0c4c', '#7c1c9c', '#c46ce0', '#f0c0fc'],
  ash: ['#3c3c3c', '#9c9c9c', '#e0e0e0', '#ffffff'],
  blush: ['#5c1c3c', '#c83c7c', '#fc8cbc', '#fce0ec'],
  teal: ['#0c3c5c', '#1c84b8', '#6cd0f0', '#e0f8ff'],
  jade: ['#0c5c1c', '#1c9c3c', '#5cdc7c', '#dcfce4'],
} satisfies Record<string, Shades>

/**
 * The union of the row names above, so a new row in shades extends it without another edit, and a
 * renamed row shows up as a type error wherever the old name is written. The table of extra
 * letters below is Partial because most palettes need the four tones alone. A palette belongs
 * there only when it must also change a letter outside the tones, as frost and flame do for the
 * grip letters h and i.
 */
export type GolvelliusPaletteName = keyof typeof shades

/** Grips of swords, and the sign on a shield. */
const colours: Partial<Record<GolvelliusPaletteName, Record<string, string>>> = {
  frost: { h: '#a8481c', i: '#5c2008' },
  flame: { h: '#e8641c', i: '#8c3008' },
  cobalt: { e: '#2c6cfc' },
}

/** How a drawing is coloured. Portraits always have their own colours. */
export function golvelliusPalette(sprite: string, name?: GolvelliusPaletteName): SpritePalette {
  // The portrait check has to come first: despa asked for with steel gives its own eight colours
  // and no shades, so its digits keep their meaning. For other sprites the name decides. shield
  // with cobalt gives the four cobalt tones plus e as #2c6cfc, in place of the shared green
  // #2c9c3c. steel has no extra letters, so colours is undefined there. Without a name the result
  // is an empty object, which suits coin, as it is drawn only with the shared letters n, y, w and
  // o.
  const portrait = golvelliusPortraitColours[sprite]
  if (portrait) return { colours: portrait }
  return name ? { shades: shades[name], colours: colours[name] } : {}
}

/**
 * Drawings as text, one character for a cell and 16 cells to a row, with a dot where nothing is
 * drawn. The height varies: sword fills 16 rows, heart only 13. A, B, C and H take the tones of
 * the chosen palette, and the other letters are looked up in golvelliusSprites.letters, so a new
 * letter needs an entry there. Keep the dots at the end of a row, since they hold the width. The
 * text starts on the line after the backtick so that its rows line up, and lettersRead turns it
 * into a sprite.
 */
const small = {
  sword: `
.............AA.
............AHHA
...........AHCBA
..........AHCBA.
.........AHCBA..
........AHCBA...
.......AHCBA....
.ii...AHCBA.....
.ihi.AHCBA......
..ihiACBA.......
...ihhAA........
...iihhi........
..ihiihhi.......
.yii..iii.......
yyy.............
.y..............`,
  shield: `
.AAAAAAAAAAAAAA.
.AHHHHHHCCCCCBA.
.AHHCCCeeCCCCBA.
.AHCCCCeeCCCCBA.
.AHCCeeeeeeCCBA.
.AHCCeeHHeeCCBA.
.AHCCeeHHeeCCBA.
.AHCCeeeeeeCCBA.
..AHCCCeeCCCBA..
..AHCCCeeCCCBA..
...AHCCeeCCBA...
...AACCCCCBAA...
....AACCBBAA....
......ABBA......
.......AA.......`,
  boots: `
...AAAAAAAA.....
...AHHHHCBA.....
...AAAAAAAA.....
....AHCCBA......
....AHCCBA......
....AHCCBA......
....AHCCBA......
....AHCCBBA.....
....AHCCCBBAAA..
....AHCCCCCCCBA.
....AHCCCCCCCCBA
....ACCCCCCCBBBA
....AAAAAAAAAAAA
....bbbbb.bbbbbb`,
  wings: `
w..w............
ww.ww..AAAAAA...
.wwwww.AHHCBA...
..wwwwwAAAAAA...
w..wwwwwAHCBA...
.wwwwwwwwHCBA...
..wwwwwwwHCBA...
...wwwwwAHCBA...
.....wwwAHCCBA..
........AHCCCBAA
........AHCCCCCB
........ACCCCCBB
........AAAAAAAA`,
  pendant: `
.yy..........yy.
..yy........yy..
...y........y...
...yy......yy...
....yy....yy....
.....yy..yy.....
......yyyy......
.....yAAAAy.....
....yAHHCCAy....
....AHHCCCBA....
....AHCCCCBA....
....yACCCBAy....
.....yACBAy.....
......yAAy......
.......yy.......`,
  ring: `
......AAAA......
.....AHHCCA.....
....AHHCCCBA....
....AHCCCCBA....
.....ACCBBA.....
....ynAAAAny....
...yyn....nyy...
..yyn......nyy..
..yn........nn..
..yn........nn..
..yyn......nnn..
...yyn....nnn...
....yyynnnnn....
.....nnnnnn.....`,
  mirror: `
.....yyyyyy.....
...yyAAAAAAyy...
..yAHHHCCCCBAn..
..yAHHCCCCCBAn..
.yAHHCCCCCHBBAn.
.yAHCCCCCHCBBAn.
.yAHCCCCHCCBBAn.
.yACCCCHCCBBBAn.
..yACCCCCBBBAn..
..yAACCBBBBAAn..
...yyAAAAAAnn...
.....yynnnn.....
.......yn.......
.......yn.......
......yynn......
......nnnn......`,
  crystal: `
.......AA.......
......AHBA......
.....AHHCBA.....
....AHHCCBBA....
...AHHHCCBBBA...
...AHHCCCBBBA...
...AHHCCCBBBA...
...AHCCCCBBBA...
...AHCCCCBBBA...
...ACCCCBBBBA...
....ACCCBBBA....
.....ACCBBA.....
......ACBA......
.......AA.......`,
  bible: `
..AAAAAAAAAAAA..
.ABHCCCCCCCCCBA.
.ABCCCCHHCCCCBA.
.ABCCCCHHCCCCBA.
.ABCCHHHHHHCCBA.
.ABCCHHHHHHCCBA.
.ABCCCCHHCCCCBA.
.ABCCCCHHCCCCBA.
.ABCCCCHHCCCCBA.
.ABCCCCHHCCCCBA.
.ABCCCCCCCCCBBA.
.AAAAAAAAAAAAAA.
.AwwwwwwwwwwwwA.
.AAgggggggggggA.
..AAAAAAAAAAAAA.`,
  heart: `
..AAAA....AAAA..
.AHHCCA..ACCCCA.
AHHHCCCAACCCCCBA
AHHCCCCCCCCCCCBA
AHCCCCCCCCCCCBBA
ACCCCCCCCCCCCBBA
.ACCCCCCCCCCBBA.
..ACCCCCCCCBBA..
...ACCCCCCBBA...
....ACCCCBBA....
.....ACCBBA.....
......ABBA......
.......AA.......`,
  coin: `
.....nnnnnn.....
...nnywwwyynn...
..nywwyyyyyyon..
.nywyyyyyyyyyon.
.nwyyynnnnyyyon.
nywyynwyyynyyyon
nwyyynwyyyyyyyon
nwyyynwyynnyyyon
nwyyynwyyynyyyon
nyyyynwyyynyyyon
nyyyyynnnnyyyoon
.nyyyyyyyyyyyon.
.nyyyyyyyyyyoon.
..noyyyyyyyoon..
...nnoooooonn...
.....nnnnnn.....`,
  demon: `
A..............A
AA............AA
ABA..AAAAAA..ABA
AHBAAHHCCCBAAHBA
.AHCHHCCCCCBCBA.
..AHHCCCCCCCBA..
..AHwwCCCCwwBA..
..ACwkwCCwkwBA..
..ACCwwCCwwBBA..
..ACCCCAACCBBA..
...ACCCCCCBBA...
...AkwkkkkwkA...
...AkkwkkwkkA...
....ACCCCBBA....
.....AAAAAA.....`,
  talk: `
..AAAAAAAAAAAA..
.AHHHHHHCCCCCBA.
AHHCCCCCCCCCCBBA
AHCCCCCCCCCCCCBA
AHCCkkCkkCkkCCBA
AHCCkkCkkCkkCCBA
AHCCCCCCCCCCCCBA
AHCCCCCCCCCCCBBA
.ACCCCCCCCCCBBA.
..AAAAACCCBAAA..
......ACCBA.....
......ACBA......
......ABA.......
......AA........`,
  scroll: `
.AAAAAAAAAAAA...
AHHCCCCCCCCCBA..
ABBAAAAAAAAACBA.
.AAAHHCCCCCCACA.
...AHkkkkkkCAAA.
...AHCCCCCCCA...
...AHkkkkCCCA...
...AHCCCCCCCA...
...AHkkkkkkCA...
...AHCCCCCCCA...
...AHkkkkCCCAAA.
...AHCCCCCCCACBA
..AAAAAAAAAAAABA
..ACCCCCCCCCCBBA
...AAAAAAAAAAAA.`,
  potion: `
......bbbb......
......bbbb......
.....AggggA.....
......AHCA......
......AHCA......
.....AHwCBA.....
....AwwwwwBA....
...AHHCCCCCBA...
..AHHCCCCCCCBA..
..AHCCHCCCCBBA..
..AHCCCCCHCBBA..
..ACCHCCCCCBBA..
..ACCCCCCCBBBA..
...ACCCCCBBBA...
....AAAAAAAA....`,
}

/** A gem in gold on a chain. */
const pendant = (points: readonly (readonly [number, number])[], centre: number) =>
  ({
    side: 32,
    shapes: [
      { arc: [16, 4, 9, 11, 0, 180], paint: 'yyn' },
      { mirrored: true, line: [5.5, 0, 6.2, 5, 2], paint: 'y' },
      { circle: [16, 15, 2.4], paint: 'yyn' },
      { points: points.map(([x, y]) => [16 + (x - 16) * 1.3, centre + (y - centre) * 1.3] as const), paint: 'yyn' },
      { points },
      { line: [13.4, centre - 3, 13.4, centre, 1.4], paint: 'H' },
    ],
  }) as const

/**
 * Larger versions on a side of 32. Some small items, such as heart and coin, have none, and
 * pendant2 exists only here. Later shapes lie over earlier ones: in potion the liquid covers the
 * lower glass, and in wings the wing covers the boot. Shapes without paint, like the blade or the
 * gem, are left to the palette. The pendant helper draws its points twice, first in gold and
 * enlarged 1.3 times around (16, centre), then at their own size. With centre 23 the corner [21,
 * 22] becomes [22.5, 21.7], which leaves a gold rim around the gem.
 */
const large = shapesRead({
  sword: {
    side: 32,
    shapes: [
      { line: [11, 21, 28, 4, 5.4] },
      { line: [12, 20, 28, 4, 1.2], paint: 'A' },
      { line: [10.5, 19, 26, 3.5, 1.2], paint: 'H' },
      { line: [9, 23, 4, 28, 3], paint: 'hhii' },
      { line: [4.5, 16.5, 15.5, 27.5, 3.4], paint: 'yynn' },
      { circle: [4, 28, 2.6], paint: 'yyn' },
      { circle: [10, 22, 1.6], paint: 'R' },
    ],
  },
  shield: {
    side: 32,
    shapes: [
      {
        points: [
          [3, 3],
          [16, 1],
          [29, 3],
          [29, 16],
          [25, 24],
          [16, 31],
          [7, 24],
          [3, 16],
        ],
        paint: 'CBBA',
      },
      {
        points: [
          [6, 6],
          [16, 4],
          [26, 6],
          [26, 16],
          [22.5, 22],
          [16, 27.5],
          [9.5, 22],
          [6, 16],
        ],
        paint: 'HHCC',
      },
      { line: [16, 7.5, 16, 23.5, 3], paint: 'e' },
      {
        points: [
          [16, 7],
          [22.5, 13],
          [16, 19],
          [9.5, 13],
        ],
        paint: 'e',
      },
      {
        points: [
          [16, 10],
          [19.4, 13],
          [16, 16],
          [12.6, 13],
        ],
        paint: 'HHCC',
      },
    ],
  },
  boots: {
    side: 32,
    shapes: [
      {
        points: [
          [8, 4],
          [19, 4],
          [18, 17],
          [27, 20],
          [30, 27],
          [8, 27],
        ],
      },
      {
        points: [
          [6, 2],
          [21, 2],
          [20, 8],
          [7, 8],
        ],
        paint: 'HCCB',
      },
      { line: [7, 8.5, 20, 8.5, 1.2], paint: 'A' },
      { line: [12, 13, 18, 13, 1.3], paint: 'A' },
      { line: [12, 16.5, 18, 16.5, 1.3], paint: 'A' },
      { line: [9, 28.5, 29.5, 28.5, 2.4], paint: 'b' },
    ],
  },
  wings: {
    side: 32,
    shapes: [
      {
        points: [
          [12, 4],
          [21, 4],
          [20, 17],
          [28, 20],
          [31, 27],
          [12, 27],
        ],
      },
      {
        points: [
          [11, 2],
          [23, 2],
          [22, 8],
          [12, 8],
        ],
        paint: 'HCCB',
      },
      { line: [13, 28.5, 30.5, 28.5, 2.4], paint: 'b' },
      {
        points: [
          [17, 22],
          [1, 3],
          [2, 9],
          [0, 9],
          [3, 14],
          [1, 15],
          [6, 19],
          [5, 21],
          [11, 23],
        ],
        paint: 'wwgg',
      },
      { line: [3, 9.5, 13, 18, 1.2], paint: 'G' },
      { line: [4, 14.5, 12, 20, 1.2], paint: 'G' },
    ],
  },
  mirror: {
    side: 32,
    shapes: [
      { line: [16, 22, 16, 29, 3.4], paint: 'yynn' },
      { circle: [16, 30, 2.4, 1.6], paint: 'yn' },
      { circle: [16, 12, 12.5, 12], paint: 'yynn' },
      { circle: [16, 12, 9.6, 9.2] },
      { line: [12, 15, 19, 7, 2], paint: 'H' },
      { line: [16.5, 16, 21, 11, 1.2], paint: 'H' },
      { circle: [16, 1.6, 1.8], paint: 'R' },
    ],
  },
  ring: {
    side: 32,
    shapes: [
      { arc: [16, 20, 7.2, 11, 0, 360], paint: 'yynn' },
      {
        points: [
          [8, 7],
          [12, 1],
          [20, 1],
          [24, 7],
          [16, 15],
        ],
      },
      {
        points: [
          [12, 1],
          [20, 1],
          [18, 6],
          [14, 6],
        ],
        paint: 'H',
      },
      { line: [8.5, 7, 23.5, 7, 1], paint: 'B' },
    ],
  },
  pendant: pendant(
    [
      [16, 17],
      [21, 22],
      [16, 30],
      [11, 22],
    ],
    23,
  ),
  pendant2: pendant(
    [
      [12, 18],
      [20, 18],
      [22, 23],
      [16, 29],
      [10, 23],
    ],
    23,
  ),
  potion: {
    side: 32,
    shapes: [
      {
        points: [
          [13, 1],
          [19, 1],
          [18.5, 6],
          [13.5, 6],
        ],
        paint: 'b',
      },
      {
        points: [
          [13, 6],
          [19, 6],
          [19, 12],
          [13, 12],
        ],
        paint: 'wwgg',
      },
      { line: [11.5, 6.5, 20.5, 6.5, 2], paint: 'wg' },
      { circle: [16, 20.5, 11, 10.5], paint: 'wggd' },
      {
        points: [
          [5.5, 18],
          [26.5, 18],
          [26, 24],
          [21, 30],
          [11, 30],
          [6, 24],
        ],
      },
      { circle: [11, 24, 1.4], paint: 'H' },
      { circle: [18, 22, 1.2], paint: 'H' },
      { line: [9.5, 15.5, 8.4, 18, 1.4], paint: 'w' },
    ],
  },
})

/**
 * Brings the drawings and their shared letters together. Case counts: g is a neutral grey and G a
 * bluish one, r and R are two reds. A, B, C, H and the digits are absent because golvelliusPalette
 * supplies them for the sprite at hand. The portraits are merged into small after the text
 * drawings, so a portrait named like an item would replace it; at present no names clash.
 * Portraits have a side of 64 although they stand among drawings of 16 cells, so code that uses
 * small must not assume one size.
 */
export const golvelliusSprites: SpriteSet = {
  outline: '#030603',
  letters: {
    k: '#0a0a0a',
    w: '#fcfcfc',
    y: '#fcbc3c',
    n: '#a86c10',
    o: '#e8641c',
    b: '#7c4c1c',
    r: '#d82800',
    G: '#8aa4b8',
    g: '#b8b8b8',
    d: '#5c5c5c',
    R: '#e01c1c',
    e: '#2c9c3c',
    U: '#3c8cfc',
    h: '#2c4cd8',
    i: '#14287c',
  },
  small: {
    ...Object.fromEntries(Object.entries(small).map(([name, text]) => [name, lettersRead(text)])),
    ...shapesRead(golvelliusPortraits),
  },
  large,
}
