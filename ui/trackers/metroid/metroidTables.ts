/*
 * Holds the fixed tables that the Metroid tracker reads, and one lookup that turns a label of the
 * map into a picture. The tables are tied together by their spelling: an item name from the bit
 * rows is a key of the found gear, and a gear name there is also an equipment id and an entry of
 * the gear bits. The number beside a found gear equals its place among those bits, 3 for the Screw
 * Attack, so reordering the one means renumbering the other.
 */
import type { Shades } from '../kit/letterSprite'

export type MetroidCategory = 'upgrade' | 'energy' | 'missile' | 'door' | 'boss'

/**
 * Keyed by the last letter of an entry in the rows below. A letter missing here would give an item
 * without a category, and the `!` where it is looked up keeps the type checker quiet about it.
 */
const CATEGORIES: Readonly<Record<string, MetroidCategory>> = {
  U: 'upgrade',
  E: 'energy',
  M: 'missile',
  D: 'door',
  B: 'boss',
}

// Eight in a row, from the lowest bit of a byte on. The letter is the category. Without a name a bit means nothing.
const ROWS = `
Morph Ball U,Missile 02 M,Missile 05 M,Hi-Jump U,Brinstar Door 01 D,Brinstar Door 05 D,Missile 07 M,Screw Attack U
Missile 01 M,Energy Tank 02 E,Missile 06 M,Norfair Door 03 D,Brinstar Door 02 D,Varia Suit U,Missile 08 M,Missile 12 M
Energy Tank 01 E,Energy Tank 03 E,Missile 09 M,Missile 13 M,Brinstar Door 03 D,Missile 03 M,Missile 10 M,Norfair Door 04 D
Bombs U,Missile 04 M,Missile 11 M,Energy Tank 04 E,Brinstar Door 04 D,Norfair Door 01 D,Norfair Door 02 D,Missile 14 M
Kraid Door 01 D,Missile 18 M,Energy Tank 08 E,Zebetite 04 B,Missile 15 M,Kraid Door 05 D,Missile 21 M,Zebetite 05 B
Missile 16 M,Energy Tank 06 E,Tourian Door 01 D,Mother Brain B,Kraid Door 02 D,Missile 19 M,Tourian Door 02 D, B
Energy Tank 05 E,Ridley Door 01 D,Tourian Door 03 D, B,Kraid Door 03 D,Energy Tank 07 E,Zebetite 01 B, B
Kraid Door 04 D,Missile 20 M,Zebetite 02 B,Zebetite 03 B,Missile 17 M,Ridley Door 02 D`

/**
 * A row's place is the byte and an entry's place is the bit, so moving either one changes what is
 * read from the game. 'Hi-Jump U' in the first row becomes byte 0, bit 3, name 'Hi-Jump', category
 * 'upgrade'. Without the trim, the line break that opens the text would count as byte 0 and push
 * each row one byte on. The entry ' B' gives an empty name, and the last row has six entries, so
 * bits 6 and 7 of byte 7 have no item.
 */
export const METROID_TRACKED_ITEMS = ROWS.trim()
  .split('\n')
  .flatMap((row, byte) =>
    row.split(',').map((entry, bit) => ({
      byte,
      bit,
      name: entry.slice(0, -2),
      category: CATEGORIES[entry.at(-1)!]!,
    })),
  )

/**
 * The two names differ for the lairs alone, where the short one drops the word "Lair".
 */
interface MetroidArea {
  name: string
  short: string
  /** Of its map at the service. */
  regionKey: string
}

export const BRINSTAR = 16
/**
 * An id that is not listed gives undefined. The map hook turns that into a null region key.
 */
export const METROID_AREAS: Readonly<Partial<Record<number, MetroidArea>>> = {
  [BRINSTAR]: { name: 'Brinstar', short: 'Brinstar', regionKey: 'brinstar' },
  17: { name: 'Norfair', short: 'Norfair', regionKey: 'norfair' },
  18: { name: "Kraid's Lair", short: 'Kraid', regionKey: 'kraid' },
  19: { name: 'Tourian', short: 'Tourian', regionKey: 'tourian' },
  20: { name: "Ridley's Lair", short: 'Ridley', regionKey: 'ridley' },
}

/** Before the first room has been left, the game counts Brinstar as 0. */
export const areaKeyOf = (areaId: number | null): number | null => (areaId === 0 ? BRINSTAR : areaId)

const WHITE = '#fcfcfc'
/**
 * A default takes the value of the parameter before it. One colour fills the first three places,
 * and two colours give a, b, b and then white.
 */
const shades = (a: string, b = a, c = b): Shades => [a, b, c, WHITE]

export const metroidShades = {
  energy: shades('#3c3c3c', '#7c7c7c', '#fcbc3c'),
  missile: shades('#d82800', '#bcbcbc', '#38bdf8'),
  kraid: shades('#1c5c10', '#58a828', '#fcbc3c'),
  ridley: shades('#3c1c7c', '#8858f8', '#fc9838'),
  door: shades('#1c48b8', '#38bdf8', '#5c5c5c'),
  boss: shades('#e8e8e8'),
  upgrade: shades('#7c0800', '#d82800', '#fc9838'),
  room: shades('#0b2a5c', '#1c48b8', '#38bdf8'),
}

/** In the order of the game's bits. */
export const GEAR_BITS = [
  ...['bombs', 'hiJump', 'longBeam', 'screwAttack'],
  ...['morphBall', 'variaSuit', 'waveBeam', 'iceBeam'],
]
/** What the game notes as found, too. The history knows an item by its number. */
export const FOUND_GEAR: Readonly<Partial<Record<string, { gear: string; type: number }>>> = {
  Bombs: { gear: 'bombs', type: 0 },
  'Hi-Jump': { gear: 'hiJump', type: 1 },
  'Screw Attack': { gear: 'screwAttack', type: 3 },
  'Morph Ball': { gear: 'morphBall', type: 4 },
  'Varia Suit': { gear: 'variaSuit', type: 5 },
}

/** `from` is the share of the way through the game from which the preview has it. */
export const METROID_EQUIPMENT = [
  { id: 'longBeam', name: 'Long Beam', sprite: 'longbeam', from: 4, shades: shades('#fc9838', '#fcbc3c') },
  { id: 'morphBall', name: 'Morph Ball', sprite: 'morph', from: 10, shades: shades('#7c0800', '#d82800', '#fcbc3c') },
  { id: 'bombs', name: 'Bombs', sprite: 'bombs', from: 26, shades: shades('#3c1c7c', '#8858f8') },
  { id: 'hiJump', name: 'Hi-Jump', sprite: 'hijump', from: 42, shades: shades('#5c2c00', '#c84c0c', '#fc9838') },
  { id: 'iceBeam', name: 'Ice Beam', sprite: 'ice', from: 54, shades: shades('#3cbcfc', '#3cbcfc', '#2038ec') },
  { id: 'waveBeam', name: 'Wave Beam', sprite: 'wave', from: 70, shades: shades('#b048f8', '#6844fc') },
  { id: 'variaSuit', name: 'Varia', sprite: 'varia', from: 80, shades: shades('#a03000', '#fc9838', '#80d010') },
  { id: 'screwAttack', name: 'Screw Attack', sprite: 'screw', from: 92, shades: shades('#fcbc3c') },
] as const

/**
 * The equipment entries fit this shape and are handed out whole, so such a picture also carries an
 * id, a name and a `from` at run time.
 */
interface MetroidPicture {
  sprite: string
  shades: Shades
}

/**
 * The first match wins, so the order matters: 'Kraid Door 01' shows a door because that line
 * stands before Kraid's, and 'Missile Tank' shows a missile and not an energy tank. The words must
 * be in lower case, since only the label is converted before comparing.
 */
const LABEL_PICTURES: readonly { words: readonly string[]; picture: MetroidPicture }[] = [
  ...METROID_EQUIPMENT.map((picture) => ({ words: [picture.name.toLowerCase(), picture.sprite], picture })),
  { words: ['missile'], picture: { sprite: 'missile', shades: metroidShades.missile } },
  { words: ['energy', 'tank'], picture: { sprite: 'etank', shades: metroidShades.energy } },
  { words: ['door'], picture: { sprite: 'door', shades: metroidShades.door } },
  { words: ['kraid'], picture: { sprite: 'kraid', shades: metroidShades.kraid } },
  { words: ['ridley'], picture: { sprite: 'ridley', shades: metroidShades.ridley } },
  { words: ['boss', 'brain', 'zebetite'], picture: { sprite: 'boss', shades: metroidShades.boss } },
]

/** What stands for something that the service's map names. */
export function metroidLabelSprite(label: string | null | undefined): MetroidPicture | null {
  // No label means no picture, and an empty text counts as none. A label that is there but matches
  // no word gets the general upgrade picture further down.
  if (!label) return null
  const text = label.toLowerCase()
  // A word may stand anywhere in the label, even inside a longer word, so short words such as
  // 'ice' need care when the list grows.
  const found = LABEL_PICTURES.find(({ words }) => words.some((word) => text.includes(word)))
  return found?.picture ?? { sprite: 'upgrade', shades: metroidShades.upgrade }
}
