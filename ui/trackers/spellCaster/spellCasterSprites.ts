// Drawn for this program.
import { lettersRead, type Shades, type SpriteSet, shapesRead } from '../kit/letterSprite'

/**
 * Four colours from the darkest to the lightest, the order that the shades in the tables keep as
 * well. The tuple holds no drawing of its own: it colours letter drawings, whose A, B, C and H
 * have no entry in `letters` below and so leave their colour to the shades chosen for a piece.
 * `COLOURS` of the console's icons puts the same letters in this order, with A dark, B and C in
 * the middle and H lightest. Keep it when a colour changes, or light and shadow no longer match
 * the drawings.
 */
export const STEEL: Shades = ['#3c4060', '#7c84a8', '#b8c0e0', '#f0f4ff']
/**
 * The warm counterpart of `STEEL`, with the same four steps from dark to light, so that either can
 * colour the same drawing without a change to its letters. Only the shaded letters follow such a
 * choice. The shaft of the trident, drawn with b, and the gold bits drawn with y keep the fixed
 * colours from `letters` whichever shades are taken.
 */
export const BRONZE: Shades = ['#4c3c1c', '#8c6c3c', '#c8a46c', '#f0dcb0']

/**
 * The things that Kane carries, one letter for each pixel and 16 letters to a row; the heights
 * differ, from 8 rows for the glasses to 15 for the branches. A dot has no colour. The keys are
 * what the `sprite` fields of weapons, armor and quest items name, so a key renamed here must be
 * renamed there. One drawing can serve several items: `sword` stands for both fake swords and for
 * Kusanagi, which differ only by their shades. The charm uses just w and r, which are fixed
 * colours, so shades would change nothing in it.
 */
const small = {
  dokko: `
............AAA.
...........AHCA.
..........AHCCA.
.........AHCCA..
........AACCA...
.......AybAA....
......AybbA.....
.....AybbA......
....AAbbA.......
...ACCAA........
..ACCHA.........
.ACCHA..........
.ACHA...........
.AAA............`,
  vajira: `
...A...AA...A...
..ACA.AHCA.ABA..
..AHA.AHCA.ACA..
..ACAAAHCAAABA..
...ACHCHCCCBA...
....AAACBAAA....
......AybA......
......AybA......
....AAACBAAA....
...ACHCHCCCBA...
..ACAAAHCAAABA..
..AHA.AHCA.ACA..
..ACA.AHCA.ABA..
...A...AA...A...`,
  trident: `
..A....AA....A..
.ACA..ACHA..ACA.
.AHA..AHCA..ACA.
.AHA..AHCA..ACA.
.AHCA.AHCA.ACBA.
..AHCAAHCAACBA..
...ACCCHCCCBA...
....AAACBAAA....
......AyyA......
.......bb.......
.......bb.......
.......bb.......
.......bb.......
.......bb.......`,
  hammer: `
..AAAAAAAAAAAA..
.AHHHCCCCCCCCBA.
.AHCCCCCCCCCBBA.
.AHCCyyCCyyCBBA.
.ACCCyyCCyyCBBA.
.ACCCCCCCCCBBBA.
.ABBBBBBBBBBBBA.
..AAAAAbbAAAAA..
.......bb.......
.......bb.......
.......bb.......
.......bb.......
.......bb.......
......AyyA......`,
  bracers: `
..........AAAA..
.........AHCCBA.
..AAAA...ACCCBA.
.AHCCBA.AHAAAA..
.ACCCBA.AHCBA...
..AAAAHAAHCBA...
...AHCBAAHyBA...
...AHCBAAHCBA...
...AHyBA.AAAA...
...AHCBAAHCCBA..
....AAAAACCBBA..
...AHCCBAAAAA...
...ACCBBA.......
....AAAA........`,
  helmet: `
y..............y
yy............yy
.yy...AAAA...yy.
..yyyAHCCBAyyy..
...yAHHCCCBAy...
...AHHCCCCCBA...
...AHCCyyCCBA...
..AAAAAAAAAAAA..
.AHCCCBBBBCCCBA.
AHCCAAAAAAAACCBA
AHCA........ACBA
ACCA........ACBA
ABBBA......ABBBA
.AAA........AAA.`,
  body: `
.AAA........AAA.
AHCBA......AHCBA
ACCBAAA..AAACCBA
ABBAHCCAACCCABBA
.AAAHCCCCCCBAAA.
...AHCCyyCBBA...
...AHCCyyCBBA...
...AAAAAAAAAA...
...ArrrrrrrrA...
...AAAAAAAAAA...
..AHCBAHCAHCBA..
..AHCBAHCAHCBA..
..ABBBABBABBBA..
...AAAAAAAAAA...`,
  legs: `
..AAAAA..AAAAA..
.AHCCCBAAHCCCBA.
.AHCyCBAAHCyCBA.
.ACCCBBAACCCBBA.
..AAAAA..AAAAA..
..AHCBA..AHCBA..
..AHCBA..AHCBA..
..AHCBA..AHCBA..
..AHCBA..AHCBA..
..AAAAA..AAAAA..
.ArrrrA..ArrrrA.
AHCCCBA.AHCCCBA.
AAAAAAA.AAAAAAA.`,
  charm: `
......wwww......
.....wwrrww.....
....wwwwwwww....
....wrrrrrrw....
....wwwrrwww....
....wwrrrrww....
....wrwrrwrw....
....wwwrrwww....
....wrrrrrrw....
....wwwrrwww....
....wwwwwwww....
.....r.rr.r.....
.....r.rr.r.....
.......rr.......`,
  sword: `
.............AAA
............ACHA
...........ACHCA
..........ACHCA.
.........ACHCA..
........ACHCA...
.......ACHCA....
..yy..ACHCA.....
..ybyACHCA......
...ybbCCA.......
....ybyA........
...bbAyby.......
..bb...yy.......
.yb.............`,
  branches: `
.......AA.......
......AHCA......
..A...AHCA...A..
.AHA..AHCA..ACA.
.AHA..AHCA..ACA.
.ACCA.AHCA.ACBA.
..ACCAAHCAACBA..
.A.ACCCHCCCBA.A.
AHA.AAAHCAAA.ACA
ACCA..AHCA..ACBA
.ACCAAAHCAAACBA.
..ACCCCHCCCCBA..
...AAAAyyAAAA...
.......bb.......
.......yy.......`,
  glasses: `
................
................
.AAAAA....AAAAA.
AwCCCwAAAAwCCCwA
ACwCCCA..ACwCCCA
ACCCCCA..ACCCCCA
.AAAAA....AAAAA.
................`,
  lute: `
...........AAA..
..........AbbAA.
.........AbbAbA.
........AbbAAA..
.......AbbA.....
.....AAbbA......
....AHCwCBA.....
...AHCwCCCBA....
..AHCwkkCCBA....
..AHwCkkCCBA....
..ACCCCCCBBA....
..ABCCCCBBA.....
...ABBBBBA......
....AAAAA.......`,
  beads: `
.....AA.AA......
....AHCAHCA.AA..
.AAAACBACBAAHCA.
AHCA.AA.AAA.ACBA
ACBA.......AAAA.
.AAA........AHCA
AHCA........ACBA
ACBA.......AAAA.
.AAAAA..AA.AHCA.
..AHCAAAHCAACBA.
..ACBAHCCBAAAA..
...AAACBAA......
......ryr.......
......r.r.......`,
}

/** The spells, on a grid of 24. */
const large = shapesRead({
  hakuji: {
    side: 24,
    shapes: [
      { line: [2, 12, 22, 12, 9], paint: 'ABBA' },
      { line: [3, 12, 21, 12, 6], paint: 'CCBB' },
      { line: [4, 12, 21, 12, 2.6], paint: 'H' },
      { circle: [6, 12, 5], paint: 'HHCB' },
      { line: [6, 3, 6, 21, 1.2], paint: 'C' },
      { line: [1, 7, 11, 17, 1.2], paint: 'C' },
      { line: [1, 17, 11, 7, 1.2], paint: 'C' },
      { circle: [6, 12, 2.6], paint: 'w' },
    ],
  },
  indra: {
    side: 24,
    shapes: [
      {
        points: [
          [11, 7],
          [18, 7],
          [14, 12],
          [19, 12],
          [8, 24],
          [11, 15],
          [6, 15],
        ],
        paint: 'HCCC',
      },
      { circle: [6, 7, 4], paint: 'BBA' },
      { circle: [12, 5, 4.6], paint: 'wBBA' },
      { circle: [18, 7, 4], paint: 'BBA' },
    ],
  },
  fudo: {
    side: 24,
    shapes: [
      {
        points: [
          [3, 15],
          [4, 6],
          [8, 9],
          [11, 0],
          [15, 8],
          [20, 4],
          [21, 15],
        ],
        paint: 'BBA',
      },
      { circle: [12, 15, 9, 8.4], paint: 'CBBA' },
      {
        points: [
          [6, 15],
          [8, 10],
          [10, 12],
          [12, 5],
          [15, 12],
          [18, 9],
          [18, 16],
        ],
        paint: 'C',
      },
      { circle: [12, 16.5, 6.2, 5.6], paint: 'HCCC' },
      { circle: [12, 18, 3.2], paint: 'H' },
    ],
  },
  kannon: {
    side: 24,
    shapes: [
      {
        points: [
          [0, 12],
          [7, 13],
          [12, 21],
          [4, 19],
        ],
        paint: 'CBBA',
        mirrored: true,
      },
      {
        points: [
          [3, 5],
          [9, 9],
          [12, 20],
          [5, 15],
        ],
        paint: 'HCBB',
        mirrored: true,
      },
      {
        points: [
          [12, 2],
          [16, 10],
          [12, 20],
          [8, 10],
        ],
        paint: 'HHCB',
      },
      { line: [5, 21.5, 19, 21.5, 2], paint: 'CBA' },
      { circle: [12, 13, 1.6], paint: 'w' },
    ],
  },
  hatten: {
    side: 24,
    shapes: [
      { circle: [12, 4.5, 10.5, 3], paint: 'HCCB' },
      { circle: [13, 4.5, 6.5, 1.3], paint: 'A' },
      { circle: [13, 9.5, 8, 2.2], paint: 'HCBA' },
      { circle: [11, 13.5, 6, 2], paint: 'HCBA' },
      { circle: [12.5, 17, 4, 1.7], paint: 'HCBA' },
      { circle: [11, 20.5, 2.4, 1.6], paint: 'HCBA' },
    ],
  },
  mars: {
    side: 24,
    shapes: [
      { circle: [7.4, 8.6, 5.8], paint: 'HCBB', mirrored: true },
      {
        points: [
          [2, 11],
          [22, 11],
          [12, 22.5],
        ],
        paint: 'CBBA',
      },
      { circle: [12, 11, 4.6], paint: 'B' },
      { line: [12, 7, 12, 16, 3], paint: 'w' },
      { line: [7.5, 11.5, 16.5, 11.5, 3], paint: 'w' },
    ],
  },
  makiri: {
    side: 24,
    shapes: [
      {
        points: [
          [11.5, 11],
          [8, 5],
          [0, 2],
          [1, 8],
          [3, 9],
          [2, 13],
          [5, 14],
          [5, 18],
          [8, 18],
          [10, 22],
          [11.5, 20],
        ],
        paint: 'HCCB',
        mirrored: true,
      },
      { line: [9, 10.5, 3, 8.5, 1.1], paint: 'A', mirrored: true },
      { line: [9.5, 14, 5, 13.5, 1.1], paint: 'A', mirrored: true },
      { line: [10, 17, 8, 17.5, 1.1], paint: 'A', mirrored: true },
      { line: [10, 9, 3, 4.5, 1.4], paint: 'w', mirrored: true },
    ],
  },
  nobota: {
    side: 24,
    shapes: [
      { circle: [12, 12, 11], paint: 'HCBB' },
      { circle: [12, 12, 8.6], paint: 'A' },
      {
        points: [
          [12, 4.5],
          [18, 7],
          [17, 14],
          [12, 19.5],
          [7, 14],
          [6, 7],
        ],
        paint: 'HCBB',
      },
      { line: [12, 8, 12, 15, 1.6], paint: 'w' },
      { line: [9, 11, 15, 11, 1.6], paint: 'w' },
    ],
  },
})

/**
 * Both sets are read once, when the module loads: `small` from its texts here, under unchanged
 * names, and `large` from its shapes above. The icons for the console look up `indra`, `kannon`,
 * `fudo` and `nobota` in `large` without a check, so a missing name throws while modules load.
 * They also take the number of rows for the width, so those drawings must stay square. Shrinking
 * 24 rows to 16 takes rows 0, 2, 3, 5 and so on, which drops a detail lying only in row 1 or 4.
 * The letters y, b and r would come out clear there.
 */
export const spellCasterSprites: SpriteSet = {
  outline: '#04040a',
  letters: { k: '#0a0a0a', w: '#fcfcfc', y: '#fcbc3c', b: '#7c4c1c', r: '#d82800' },
  small: Object.fromEntries(Object.entries(small).map(([name, text]) => [name, lettersRead(text)])),
  large,
}
