// Drawn for this program. Three letters each: light, base and shadow.
import { type SpriteSet, shapesRead } from '../kit/letterSprite'

/**
 * The order of the letters matters, and so does their case: 'S' is the light #eef0fa, 's' the base
 * #a8acc0 and 't' the shadow #5c6078. Each has to be a key of `letters` below.
 */
const STEEL = 'Sst'
/**
 * The shadow 'o' is also used alone, for the two lines that cross the armor.
 */
const GOLD = 'Ggo'
/**
 * The light 'B' also serves alone as the glint on the potion's glass and on the mind's star.
 */
const BONE = 'Bbn'
/**
 * Single letters of it are used too: 'R' for the bubbles in the potion, 'r' for the stone on the
 * armor.
 */
const RED = 'Rrd'
const WOOD = 'Wwv'
const CYAN = 'Ccy'
/**
 * One letter instead of three, so a hole has the same dark colour throughout, without light or
 * shadow.
 */
const HOLE = 'k'

/**
 * The keys are looked up by name: the first seven must match `sprite` in RYGAR_ITEMS, while
 * `heart` and `mind` are the icons that RygarTracker gives to its meters. The shapes of a drawing
 * are listed from back to front, so their order counts. The pulley's three circles share the
 * centre 16, 13 and shrink from radius 8 over 5.4 to 2; listed the other way round, the wood would
 * hide the gold and the hole. In the same way the armor's neck, painted '.', has to follow the
 * gold body that it interrupts.
 */
const drawings = shapesRead({
  grapple: {
    side: 32,
    shapes: [
      { line: [4, 28, 18, 14, 2.4], paint: WOOD },
      { line: [3, 24, 8, 29, 2], paint: WOOD },
      { arc: [20, 12, 6, 9.4, 180, 80], paint: STEEL },
      {
        points: [
          [11, 8],
          [7, 13],
          [14, 14],
        ],
        paint: STEEL,
      },
      {
        points: [
          [18, 20],
          [24, 24],
          [25, 17],
        ],
        paint: STEEL,
      },
      { line: [15, 17, 25, 7, 3], paint: STEEL },
      { circle: [26, 6, 2.6], paint: GOLD },
    ],
  },
  pulley: {
    side: 32,
    shapes: [
      { line: [3, 7, 29, 3, 1.6], paint: BONE },
      {
        points: [
          [13, 3],
          [19, 3],
          [22, 14],
          [10, 14],
        ],
        paint: STEEL,
      },
      { circle: [16, 13, 8], paint: WOOD },
      { circle: [16, 13, 5.4], paint: GOLD },
      { circle: [16, 13, 2], paint: HOLE },
      { line: [16, 20, 16, 25, 2], paint: STEEL },
      { arc: [16, 27, 1.6, 4.2, 320, 200], paint: STEEL },
    ],
  },
  crossbow: {
    side: 32,
    shapes: [
      { line: [7, 7, 27, 27, 4], paint: WOOD },
      { arc: [18, 18, 13, 16, 170, 280], paint: STEEL },
      { line: [5, 21, 21, 5, 0.9], paint: BONE },
      { line: [3, 3, 22, 22, 1.4], paint: 'S' },
      {
        points: [
          [1, 1],
          [8, 3],
          [3, 8],
        ],
        paint: STEEL,
      },
      { circle: [24, 24, 1.6], paint: HOLE },
    ],
  },
  armor: {
    side: 32,
    shapes: [
      {
        points: [
          [8, 4],
          [13, 7],
          [19, 7],
          [24, 4],
          [30, 9],
          [27, 15],
          [25, 14],
          [24, 28],
          [8, 28],
          [7, 14],
          [5, 15],
          [2, 9],
        ],
        paint: GOLD,
      },
      {
        points: [
          [12, 4],
          [20, 4],
          [16, 10],
        ],
        paint: '.',
      },
      { circle: [12, 15, 4], paint: GOLD },
      { circle: [20, 15, 4], paint: GOLD },
      { line: [16, 10, 16, 26, 1.4], paint: 'o' },
      { line: [9, 22, 23, 22, 1.4], paint: 'o' },
      { circle: [16, 12, 1.8], paint: 'r' },
    ],
  },
  coat: {
    side: 32,
    shapes: [
      {
        points: [
          [5, 3],
          [27, 3],
          [27, 17],
          [22, 25],
          [16, 30],
          [10, 25],
          [5, 17],
        ],
        paint: STEEL,
      },
      {
        points: [
          [8, 6],
          [24, 6],
          [24, 16],
          [20, 22],
          [16, 26],
          [12, 22],
          [8, 16],
        ],
        paint: RED,
      },
      {
        points: [
          [16, 8],
          [18, 13],
          [23, 13],
          [19, 16],
          [21, 21],
          [16, 18],
          [11, 21],
          [13, 16],
          [9, 13],
          [14, 13],
        ],
        paint: GOLD,
      },
    ],
  },
  potion: {
    side: 32,
    shapes: [
      {
        points: [
          [13, 6],
          [19, 6],
          [19, 13],
          [13, 13],
        ],
        paint: BONE,
      },
      { circle: [16, 20, 9.5], paint: BONE },
      { arc: [16, 20, 0, 7.6, 350, 190], paint: RED },
      { circle: [13, 22, 1.3], paint: 'R' },
      { circle: [18, 24, 0.9], paint: 'R' },
      {
        points: [
          [12, 2],
          [20, 2],
          [19, 7],
          [13, 7],
        ],
        paint: WOOD,
      },
      { line: [10, 16, 12, 13.5, 1.4], paint: 'B' },
    ],
  },
  flute: {
    side: 32,
    shapes: [
      { line: [5, 27, 27, 5, 5], paint: WOOD },
      { line: [8, 21, 11, 24, 1.6], paint: GOLD },
      { line: [21, 8, 24, 11, 1.6], paint: GOLD },
      { circle: [13, 19, 1.2], paint: HOLE },
      { circle: [16, 16, 1.2], paint: HOLE },
      { circle: [19, 13, 1.2], paint: HOLE },
      {
        points: [
          [23, 3],
          [29, 2],
          [30, 8],
          [27, 8],
          [24, 6],
        ],
        paint: BONE,
      },
    ],
  },
  heart: {
    side: 32,
    shapes: [
      { circle: [10.5, 11, 6], paint: RED },
      { circle: [21.5, 11, 6], paint: RED },
      {
        points: [
          [4.6, 12.5],
          [27.4, 12.5],
          [16, 27.5],
        ],
        paint: RED,
      },
      { circle: [9, 9, 1.6], paint: 'p' },
    ],
  },
  mind: {
    side: 32,
    shapes: [
      { circle: [16, 16, 11], paint: CYAN },
      {
        points: [
          [16, 1],
          [19, 13],
          [31, 16],
          [19, 19],
          [16, 31],
          [13, 19],
          [1, 16],
          [13, 13],
        ],
        paint: CYAN,
      },
      { circle: [16, 16, 4.4], paint: 'C' },
      { circle: [14.5, 14.5, 1.6], paint: 'B' },
    ],
  },
})

/**
 * Joins the drawings with their colours. Every letter used in a `paint` above has its entry here,
 * except '.', which has no colour. A new paint needs its letters added, and a changed colour shows
 * in every drawing that uses the letter: 'r' is in the heart, the potion, the coat of arms and the
 * armor's stone. 'p' is there for the glint of the heart alone. The drawings have a side of 32;
 * the tracker asks for them at 64 for the items and at 32 for the meters.
 */
export const rygarSprites: SpriteSet = {
  outline: '#06040c',
  letters: {
    s: '#a8acc0',
    t: '#5c6078',
    S: '#eef0fa',
    g: '#e0a830',
    o: '#8c5c10',
    G: '#ffe08a',
    b: '#ece0bc',
    n: '#a89068',
    B: '#fffaf0',
    r: '#d83020',
    d: '#7c1008',
    R: '#ff8a70',
    w: '#a86c30',
    v: '#5c3c1c',
    W: '#dca060',
    c: '#38b8d8',
    y: '#10506c',
    C: '#b0f0ff',
    k: '#1c1020',
    p: '#ffd0c4',
  },
  small: drawings,
}
