// Items and places of The Battle of Olympus. `bit` is the item's flag in the game's memory, and `from` the share of the
// way through the game from which the preview has it.
import type { OlympusPalette } from './olympusSprites'

export interface OlympusItem {
  name: string
  short: string
  /**
   * Key of the picture in olympusSprites.small, from which the status bar icon is made.
   */
  sprite: string
  palette: OlympusPalette
  /**
   * Counted through all the flag bytes together, not within one byte.
   */
  bit: number
  from: number
}

/**
 * An item that can be selected, unlike the equipment, which is just owned or not.
 */
export interface OlympusChoice extends OlympusItem {
  /** As the game writes it where the selected item stands. */
  id: number
}

const item = (
  name: string,
  short: string,
  sprite: string,
  palette: OlympusPalette,
  bit: number,
  from: number,
): OlympusItem => ({ name, short, sprite, palette, bit, from })

/**
 * The row's place becomes the id that is written to memory, and also its place in
 * OlympusState.weapons. Moving a row would thus select a different weapon in the game.
 */
export const OLYMPUS_WEAPONS: readonly OlympusChoice[] = [
  item('Club', 'Club', 'club', 'brown', 0, 0),
  item('Staff of Fennel', 'Fennel', 'staff', 'brown', 1, 14),
  item('Sword', 'Sword', 'sword', 'steel', 2, 46),
  item('Divine Sword', 'Divine', 'dsword', 'gold', 3, 62),
].map((weapon, id) => ({ ...weapon, id }))

/**
 * Goes on from the weapons' ids 0 to 3, so that one list by id, such as the icon palettes, can
 * serve both tables.
 */
const FIRST_SACRED_ID = 4
export const OLYMPUS_SACRED_ITEMS: readonly OlympusChoice[] = [
  item('Harp of Apollo', 'Harp', 'harp', 'gold', 4, 50),
  item('Ocarina', 'Ocarina', 'ocarina', 'blue', 5, 40),
  item('Trojan Pitcher', 'Pitcher', 'pitcher', 'orange', 6, 34),
  item('Eye of Graeae', 'Eye', 'eye', 'silver', 7, 76),
  item('Moon Crystal', 'Moon', 'moon', 'silver', 8, 86),
].map((sacred, place) => ({ ...sacred, id: FIRST_SACRED_ID + place }))

/**
 * The order is that of OlympusState.equipment and needn't follow the bits: the key, bit 13, stands
 * before the bracelet, bit 12.
 */
export const OLYMPUS_EQUIPMENT: readonly OlympusItem[] = [
  item('Sandals of Hermes', 'Sandals', 'sandals', 'silver', 9, 20),
  item('Shield of Athena', 'Athena', 'shield', 'steel', 10, 30),
  item('Salamander Shield', 'Salamndr', 'fshield', 'red', 11, 70),
  item('Key', 'Key', 'key', 'gold', 13, 56),
  item('Bracelet of Power', 'Bracelet', 'bracelet', 'gold', 12, 82),
  item('Golden Apple', 'Apple', 'apple', 'gold', 17, 92),
]

export interface OlympusRegion {
  id: number
  name: string
  gods: string
  /** On the map, in percent of its width and height. */
  x: number
  y: number
  label: 'left' | 'right' | 'below'
  from: number
}

/**
 * Leaves out the id, which the table below takes from the row's place.
 */
const region = (
  name: string,
  gods: string,
  x: number,
  y: number,
  label: OlympusRegion['label'],
  from: number,
): Omit<OlympusRegion, 'id'> => ({ name, gods, x, y, label, from })

/**
 * stateOf looks a region up by its id as an index, so the rows must stay in the order of the
 * game's locations, with Tartarus at 8.
 */
export const OLYMPUS_REGIONS: readonly OlympusRegion[] = [
  region('Arcadia', 'Zeus', 32, 44, 'below', 0),
  region('Attica', 'Athena, Keleos', 62, 42, 'right', 8),
  region('Argolis', 'Hermes, Prometheus', 40, 68, 'right', 18),
  region('Peloponnesus', 'Apollo', 5, 22, 'right', 32),
  region('Laconia', 'Poseidon', 8, 82, 'right', 42),
  region('Phthia', 'Hephaestus', 52, 14, 'right', 58),
  region('Crete', 'Ares, Circe', 92, 84, 'left', 70),
  region('Phrygia', 'Artemis', 90, 22, 'left', 80),
  region('Tartarus', 'Hades', 62, 64, 'right', 94),
].map((place, id) => ({ ...place, id }))

interface RegionLink {
  between: readonly [number, number]
  isSea?: true
}

/** The ways between regions, by their ids. */
export const OLYMPUS_REGION_LINKS: readonly RegionLink[] = [
  { between: [0, 1] },
  { between: [0, 2] },
  { between: [0, 3] },
  { between: [3, 4] },
  { between: [1, 5] },
  { between: [4, 6], isSea: true },
  { between: [1, 7], isSea: true },
  { between: [2, 8], isSea: true },
  { between: [8, 6], isSea: true },
]

export const FRAGMENT_BITS = [14, 15, 16]
/**
 * The preview fills these in the order given, not by number: the first ambrosia, at 24, sets bit
 * 23, and the last, at 88, sets bit 24.
 */
export const AMBROSIA_BITS = [23, 22, 21, 20, 24]
export const NECTAR_BIT = 28
/**
 * Lies in the fifth flag byte (33 = 4 × 8 + 1), which is why four bytes wouldn't do.
 */
export const STAFF_FIRE_BIT = 33
/**
 * The same bit as the Key row of the equipment, so both must change together.
 */
export const KEY_BIT = 13
