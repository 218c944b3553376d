// What trackers show of their games. Items are 48 units square, without a background.
import { svg } from './gamePictures'
import { partyPortraits } from './partyPortraits'

/**
 * Shared by shape and cord, and by the pictures of eye and ring that draw their own outlines, so a
 * change here recolours all outlines together.
 */
const INK = '#1b1226'

/**
 * The outline is centred on the path, so it reaches one unit beyond it. Whatever is joined on
 * later lies on top.
 */
const shape = (path: string, fill: string) =>
  `<path d="${path}" fill="${fill}" stroke="${INK}" stroke-width="2" stroke-linejoin="round"/>`
/** A bright line on a shape, where the light falls. */
const shine = (path: string) =>
  `<path d="${path}" fill="none" stroke="#fff" stroke-width="2" stroke-linecap="round" opacity=".65"/>`
/**
 * The same path is drawn twice: first in ink, 4 units wider, then in colour, which leaves 2 units
 * of outline on either side. Only the upper line is dashed. Its round ends reach half the width
 * past each dash: with width 4 and dash '5 2' they close the gap along the middle, and ink shows
 * just as small notches at the edges.
 */
const cord = (path: string, colour: string, width: number, dash = '') =>
  `<path d="${path}" fill="none" stroke="${INK}" stroke-width="${width + 4}" stroke-linecap="round"/>
<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-dasharray="${dash}"/>`

/**
 * Painted from the blade down to the handle, so each part covers the end of the one before. The
 * handle keeps its brown for every knife.
 */
const knife = (blade: string, grip: string) =>
  shape('M42 6 22 20l6 6z', blade) +
  shine('M38 11 27 20') +
  shape('m17 19 12 12-3 3-12-12z', grip) +
  shape('m18 25 5 5-12 12-5-5z', '#7a4a2a')

/**
 * The dark body carries the outline. The light facet has none, or ink would cut through the middle
 * of the stone.
 */
const crystal = (light: string, dark: string) =>
  shape('M24 4 38 16v16L24 44 10 32V16z', dark) +
  `<path d="M24 4 30 18 24 44 18 18z" fill="${light}"/><path d="M10 16h28" stroke="${light}" stroke-width="1.5"/>` +
  shine('M15 19v9')

/**
 * Starts at 12,38 and ends at 28,19. The flame whip draws this path a second time as its bright
 * core, so both lines must come from here to stay on each other.
 */
const LASH = 'M12 38C2 16 22 4 33 12s5 21-5 20-9-13 0-13'
/**
 * The grip comes after the cord and hides where the lash begins. The end goes on top of both: the
 * head of the morning star covers the tip of the lash.
 */
const whip = (colour: string, width: number, dash = '', end = '') =>
  cord(LASH, colour, width, dash) + shape('m9 32 7-2 4 12-7 3z', '#7a4a2a') + end

/**
 * The leaf is drawn upwards from 0,0, and SVG applies the rotation before the move. So x and y are
 * where it grows from the stem, and a positive angle leans it to the right.
 */
const leaf = (x: number, y: number, angle: number) =>
  `<g transform="translate(${x} ${y}) rotate(${angle})">${shape('M0 0C-7-5-6-12 0-16 6-12 7-5 0 0z', '#58b45a')}</g>`

/**
 * Each value is the inner markup alone, painted in the order it is written. In the laurels the
 * list 15, 26, 37 sets pairs of leaves at heights 22, 33 and 44, turned 62 degrees to the left and
 * right, below a single upright leaf at the top.
 */
const castlevania2: Readonly<Record<string, string>> = {
  dagger: knife('#c9d0d8', '#9a7040'),
  'silver-knife': knife('#eef4ff', '#9fb2cc'),
  'gold-knife': knife('#ffd65a', '#e08a2a'),
  'holy-water': `${shape('M19 5h10v9c8 3 11 9 11 15 0 9-7 14-16 14S8 38 8 29c0-6 3-12 11-15z', '#7cc8f4')}
<path d="M10 28h28c0 9-6 13-14 13s-14-4-14-13z" fill="#2f7fd0"/>${shape('M18 3h12v6H18z', '#b98550')}${shine('M15 22c-2 2-3 4-3 7')}`,
  diamond: `${shape('M13 9h22l8 11-19 22L5 20z', '#6fe0ea')}<path d="M5 20h38M13 9l5 11 6 22 6-22 5-11M18 20l6-11 6 11" fill="none" stroke="#e4ffff" stroke-width="1.5"/>`,
  flame: `${shape('M25 3c3 9 14 14 14 26 0 9-7 15-15 15S9 38 9 29c0-7 4-10 6-16 3 2 4 5 4 8 5-4 7-11 6-18z', '#f2562c')}
<path d="M25 19c1 6 7 8 7 14 0 5-3 8-8 8s-8-3-8-8c0-4 3-6 4-9 2 1 3 2 3 4 2-2 3-5 2-9z" fill="#ffd24a"/>`,
  'oak-stake': `${shape('m35 4 9 9-28 21L4 44l10-12z', '#b57a44')}${shine('M34 11 18 29')}<path d="m39 14-18 14" stroke="#7a4a2a" stroke-width="2"/>`,
  rib: cord(
    'M24 5v38M24 12C8 6 4 16 8 24M24 12c16-6 20 4 16 12M24 24c-12-5-16 4-12 11M24 24c12-5 16 4 12 11',
    '#efe6cf',
    4,
  ),
  heart: `${shape('M24 43C-4 25 8 5 18 9c4 1 5 4 6 6 1-2 2-5 6-6 10-4 22 16-6 34z', '#e0334c')}${shine('M12 20c0-3 2-5 5-5')}`,
  eye: `${shape('M3 24C12 9 36 9 45 24 36 39 12 39 3 24z', '#f6efe2')}<circle cx="24" cy="24" r="10" fill="#b8324a"/><circle cx="24" cy="24" r="4.5" fill="${INK}"/><circle cx="20" cy="20" r="2.5" fill="#fff"/>`,
  nail: `${shape('M24 45c-4-9-6-18-5-30h10c1 12-1 21-5 30z', '#d9c9a8')}${shape('M15 4h18l2 11H13z', '#efe6cf')}${shine('M23 19v12')}`,
  ring: `<circle cx="24" cy="30" r="12" fill="none" stroke="${INK}" stroke-width="9"/><circle cx="24" cy="30" r="12" fill="none" stroke="#f2c14a" stroke-width="5"/>${shape('m24 3 9 7-9 11-9-11z', '#d8304a')}`,
  'white-crystal': crystal('#ffffff', '#b9c6d8'),
  'blue-crystal': crystal('#9fd0ff', '#2f6fd8'),
  'red-crystal': crystal('#ffb0a0', '#d0342c'),
  'leather-whip': whip('#a8693a', 4),
  'thorn-whip': whip('#6fa04a', 4, '5 2'),
  'chain-whip': whip('#c4ccd6', 5, '4 3'),
  'morning-star': whip(
    '#c4ccd6',
    4,
    '4 3',
    shape('m29 12 3 5 6-2-2 6 5 3-5 3 2 6-6-2-3 5-3-5-6 2 2-6-5-3 5-3-2-6 6 2z', '#eef4ff'),
  ),
  'flame-whip': whip(
    '#ff8a2a',
    5,
    '',
    `<path d="${LASH}" fill="none" stroke="#ffe27a" stroke-width="2" stroke-linecap="round"/>`,
  ),
  'silk-bag': `${shape('M17 14C6 22 3 43 13 44h22c10-1 7-22-4-30z', '#c08ae0')}${shape('M14 5c7 3 13 3 20 0l-4 10H18z', '#dcb4f2')}${cord('M17 15h14', '#ffd24a', 2)}${shine('M13 27c-2 4-2 7-1 11')}`,
  cross: `${shape('M19 3h10v11h11v10H29v21H19V24H8V14h11z', '#f2c14a')}${shine('M23 7v10H12')}`,
  laurels: `${cord('M24 45V12', '#3f8a45', 2)}${leaf(24, 20, 0)}${[15, 26, 37].map((y) => leaf(24, y + 7, -62) + leaf(24, y + 7, 62)).join('')}`,
  garlic: `${shape('M24 4c1 9 3 10 9 14 9 7 9 25-9 26C6 43 6 25 15 18c6-4 8-5 9-14z', '#f4efe4')}<path d="M24 14c-8 9-8 20-2 29M24 14c8 9 8 20 2 29" fill="none" stroke="#c9a9c4" stroke-width="2"/>`,
}

/**
 * The side must fit the units in which the pictures of that game are drawn, or they come out
 * cropped or too small for their frame.
 */
const games: Readonly<Record<string, { side: number; pictures: Readonly<Record<string, string>> }>> = {
  castlevania2: { side: 48, pictures: castlevania2 },
  phantasyStar: { side: 64, pictures: partyPortraits },
}

/** Undefined for a picture that no tracker shows. */
export function trackerItemDraw(game: string, item: string): string | undefined {
  // A plain lookup would also find what every object inherits: for 'toString' it gives a function
  // without pictures, and the next check would throw.
  if (!Object.hasOwn(games, game)) return undefined
  const { side, pictures } = games[game]!
  // The same check for the item. Only here does the markup get its frame, with width and height
  // both taken from the side of its game.
  return Object.hasOwn(pictures, item) ? svg(side, side, pictures[item]!) : undefined
}
