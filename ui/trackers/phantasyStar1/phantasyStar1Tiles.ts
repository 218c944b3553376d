// The floors of the dungeons: their names, and what their tiles are.
import type { GlyphName } from './phantasyStar1Glyphs'

/** By the game's own number. Several dungeons share a floor. */
const PHANTASY_STAR1_FLOOR_NAMES = [
  'Medusa Cave / Gothic / Baya Malay Pass',
  'Triada Prison',
  'Camineet / Abion Warehouse',
  'Medusa Tower B1F',
  'Medusa Tower 1F',
  'Medusa Tower 2F',
  'Medusa Tower 3F',
  'Medusa Tower 4F',
  'Medusa Tower 5F / Baya Malay B3F',
  'Medusa Tower 6F / Baya Malay B2F',
  'Medusa Tower 7F / Baya Malay B1F',
  'Baya Malay Tower 1F',
  'Baya Malay Tower 2F',
  'Baya Malay Tower 3F',
  'Baya Malay Tower 4F',
  'Baya Malay Tower 5F',
  'Iala / Naula Cave B3F',
  'Iala / Naula Cave B2F',
  'Iala / Naula Cave B1F',
  'Iala / Naula Cave 1F',
  'Baya Malay Prison',
  'Drasgow Warehouse / Dr. Mad Lab',
  'Bortevo Pass',
  'Island Tower 1F',
  'Island Tower 2F',
  'Island Tower 3F',
  'Island Tower 4F',
  'Island Tower 5F',
  'Maharu Cave B2F',
  'Maharu Cave B1F',
  'Maharu Cave 1F',
  'Governor Palace B3F',
  'Governor Palace B2F',
  'Governor B1F / Path to Governor',
  'Tarzimal Cave B2F',
  'Tarzimal Cave B1F',
  'Tarzimal Cave 1F',
  'Casba Cave B2F',
  'Casba Cave B1F',
  'Casba Cave 1F',
  'Skure / Twintown Tunnel',
  'Fort Guaron B1F',
  'Fort Guaron 1F',
  'Corona Tower 1F',
  'Corona Tower 2F',
  'Corona Tower 3F',
  'Corona Tower 4F',
  'Dezolis Path 1 / Lac Shield B5F',
  'Dezolis Path 2 / Lac Shield B4F',
  'Dezolis Path 4 / Lac Shield B3F',
  'Dezolis Path 3 / Lac Shield B2F',
  'Lac Shield Cave B1F',
  'Lac Shield Cave 1F',
  'Air Castle B4F',
  'Air Castle B3F',
  'Air Castle B2F',
  'Air Castle B1F',
  'Air Castle 1F',
  'Aero Prism Cave',
  'Credits Dungeon B1F',
  'Credits Dungeon 1F',
]

/**
 * Not padded: 9 gives 0x9 and 200 gives 0xC8.
 */
export const hexOf = (value: number) => `0x${value.toString(16).toUpperCase()}`

/**
 * A number beyond the table still gets a readable name: 200 becomes "Dungeon 200 (0xC8)".
 */
export const phantasyStar1FloorName = (dungeonIndex: number): string =>
  PHANTASY_STAR1_FLOOR_NAMES[dungeonIndex] ?? `Dungeon ${dungeonIndex} (${hexOf(dungeonIndex)})`

/** The last word beside the others, which are the title: "Medusa Tower" and "B1F". */
export function phantasyStar1SplitHeading(text: string): { title: string; floor: string | null } {
  // A text of one word, or an empty one, comes back unchanged as the title. The split goes by
  // position, not by meaning, so "Triada Prison" yields the floor "Prison".
  const words = text.trim().split(/\s+/)
  if (words.length < 2) return { title: text, floor: null }
  return { title: words.slice(0, -1).join(' '), floor: words.at(-1)! }
}

export const SIDE = 16
/**
 * The 256 tiles that phantasyStar1Decode reads for a floor. A tile's number is SIDE * row +
 * column.
 */
export const LAYOUT_LENGTH = SIDE * SIDE

/**
 * Bit 7 lies on top of the kind: 0x84 is kind 4, a door, standing open.
 */
const OPEN = 0x80
/** What a tile is, without the bit for an open door. */
const kindOf = (tile: number) => tile & 0x7f
/**
 * Builds a test for a range of kinds, both ends included, or for one kind when `last` is left out.
 * The open bit is ignored, and undefined fails each test, so a lookup outside the layout is
 * neither floor nor wall.
 */
const kindTest =
  (first: number, last = first) =>
  (tile: number | undefined) =>
    tile !== undefined && kindOf(tile) >= first && kindOf(tile) <= last

export const isFloor = kindTest(0)
export const isWall = kindTest(1)
export const isStairs = kindTest(2, 3)
/**
 * Plain, key and magic doors, whether open or closed.
 */
export const isDoor = kindTest(4, 6)
/**
 * Kinds 7 to 9, the object among them, pass none of these five tests.
 */
export const isExit = kindTest(10, 14)

/** The tiles above, below, left and right. */
export const tileNeighbours = (tile: number): number[] => [
  ...(tile >= SIDE ? [tile - SIDE] : []),
  ...(tile < LAYOUT_LENGTH - SIDE ? [tile + SIDE] : []),
  ...(tile % SIDE > 0 ? [tile - 1] : []),
  ...(tile % SIDE < SIDE - 1 ? [tile + 1] : []),
]

/**
 * The table of tile kinds uses only "up" to "exit" of these. "walked", "wall", "pit" and "branch"
 * cannot be had from it.
 */
export type TileLook = 'walked' | 'wall' | 'up' | 'down' | 'door' | 'key' | 'magic' | 'item' | 'exit' | 'pit' | 'branch'

interface TileKind {
  label: string
  /**
   * Set only where the open bit changes the wording; other kinds keep their label when it is set.
   */
  openLabel?: string
  /** How the map draws it; missing for what looks like the floor. */
  look?: TileLook
  glyph?: GlyphName
}

const exit = (label: string, openLabel?: string): TileKind => ({ label, openLabel, look: 'exit', glyph: 'ext' })

/**
 * Keyed by the kind without its open bit. Floor, wall and kind 7 have no entry, so callers must
 * expect undefined.
 */
const PHANTASY_STAR1_TILE_KINDS: Partial<Record<number, TileKind>> = {
  2: { label: 'Floor up', look: 'up', glyph: 'up' },
  3: { label: 'Floor down', look: 'down', glyph: 'dn' },
  4: { label: 'Door (closed)', openLabel: 'Door (open)', look: 'door', glyph: 'dor' },
  5: { label: 'Dungeon key door', look: 'key', glyph: 'key' },
  6: { label: 'Magic-locked door', look: 'magic', glyph: 'mag' },
  8: { label: 'Object', look: 'item', glyph: 'itm' },
  9: { label: 'Layout $09' },
  10: exit('Exit up'),
  11: exit('Exit down'),
  12: exit('Exit door', 'Exit door (open)'),
  13: exit('Exit locked'),
  14: exit('Exit magical'),
}

export const tileKindOf = (tile: number): TileKind | undefined => PHANTASY_STAR1_TILE_KINDS[kindOf(tile)]

/**
 * 0x84 gives "Door (open)", and 0x85 gives "Dungeon key door" for want of an open label. A kind
 * without an entry shows the whole tile, open bit included: 0x87 stays "0x87".
 */
export function phantasyStar1TileLabel(tile: number): string {
  const kind = tileKindOf(tile)
  return (tile & OPEN && kind?.openLabel) || (kind?.label ?? hexOf(tile))
}
