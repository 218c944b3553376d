// What Kane can find on his journey. `from` is the share of the way through the game at which he has it.
import type { Shades } from '../kit/letterSprite'

/**
 * Ids run from 1 without a gap, in the order of the list. The check of the game's memory and the
 * choice of spells both take the length of the list for the highest id, so a new spell must get
 * the next number.
 */
interface Spell {
  /** As the game keeps it. 0 stands for none. */
  id: number
  name: string
  sprite: string
  /** In energy. */
  cost: number
  hint: string
  /**
   * From dark to light, for the shaded letters of the drawing.
   */
  shades: Shades
}

// biome-ignore format: a table
export const SPELLCASTER_SPELLS: readonly Spell[] = [
  {
    id: 1, name: 'Hakuji', sprite: 'hakuji', cost: 3, hint: 'Beam of destructive light',
    shades: ['#1c4c6c', '#2c7cac', '#8ce6ff', '#e0faff'],
  },
  {
    id: 2, name: 'Indra', sprite: 'indra', cost: 10, hint: 'Lightning storms the screen',
    shades: ['#3c3c5c', '#6c6c8c', '#fce45c', '#fcf8d8'],
  },
  {
    id: 3, name: 'Fudo', sprite: 'fudo', cost: 20, hint: 'Great ball of fire',
    shades: ['#7c1c0c', '#c8401c', '#fc8c3c', '#fcd45c'],
  },
  {
    id: 4, name: 'Kannon', sprite: 'kannon', cost: 5, hint: 'Returns the walking dead',
    shades: ['#5c4c1c', '#a8843c', '#e6c36a', '#fcf0c8'],
  },
  {
    id: 5, name: 'Hatten', sprite: 'hatten', cost: 10, hint: 'Tornado and high winds',
    shades: ['#1c5c4c', '#2c9c7c', '#7ce8c8', '#e0fcf4'],
  },
  {
    id: 6, name: 'Mars', sprite: 'mars', cost: 25, hint: 'Restores Strength',
    shades: ['#5c0c1c', '#c83c4c', '#fc7c8c', '#fcdce0'],
  },
  {
    id: 7, name: 'Makiri', sprite: 'makiri', cost: 20, hint: 'Fly until hit',
    shades: ['#3c3c7c', '#6c6cc8', '#acacfc', '#ececff'],
  },
  {
    id: 8, name: 'Nobota', sprite: 'nobota', cost: 30, hint: 'Shield against missiles',
    shades: ['#1c3c7c', '#2c6cc8', '#7cbcfc', '#e0f0fc'],
  },
]

export interface Piece {
  name: string
  /**
   * A key of the small drawings. Several pieces may share one.
   */
  sprite: string
  /**
   * From 0 to 100. Owning the piece proves at least this much progress: with the Trident it is 50
   * or more.
   */
  from: number
}

/** In the order of their flag bytes, as everything below. */
export const SPELLCASTER_WEAPONS: readonly Piece[] = [
  { name: 'Dokko', sprite: 'dokko', from: 0 },
  { name: 'Vajira', sprite: 'vajira', from: 22 },
  { name: 'Trident', sprite: 'trident', from: 50 },
  { name: 'War Hammer', sprite: 'hammer', from: 78 },
]
/**
 * Read from 0x32 on, one byte each, so the four end at 0x35, right before the weapons at 0x36. A
 * fifth entry would read the Dokko's byte as armor.
 */
export const SPELLCASTER_ARMOR: readonly Piece[] = [
  { name: 'Bracers', sprite: 'bracers', from: 8 },
  { name: 'Helmet', sprite: 'helmet', from: 30 },
  { name: 'Body Armor', sprite: 'body', from: 56 },
  { name: 'Leg Armor', sprite: 'legs', from: 70 },
]

interface QuestItem extends Piece {
  /** The share of the way through the game at which Kane gives the item away. */
  until?: number
  /**
   * Left out for the charm, whose drawing has fixed colours only.
   */
  shades?: Shades
}

const FAKE: Shades = ['#3c3c3c', '#6c6c6c', '#9c9c9c', '#c8c8c8']
const FAKE_SWORD_FROM = 18
/**
 * The end is not included: a preview at 43 still shows the charm, one at 44 does not.
 */
const GIVEN_AWAY = 44
/**
 * Eight entries for the bytes 0x2e0 to 0x2e7, which is all that the reader's range covers. The
 * place in the list picks the byte, so sorting it by `from` would mix up the items.
 */
export const SPELLCASTER_QUEST_ITEMS: readonly QuestItem[] = [
  { name: 'Charm', sprite: 'charm', from: 12, until: GIVEN_AWAY },
  { name: 'Fake Sword I', sprite: 'sword', from: FAKE_SWORD_FROM, until: GIVEN_AWAY, shades: FAKE },
  { name: 'Fake Sword II', sprite: 'sword', from: FAKE_SWORD_FROM, until: GIVEN_AWAY, shades: FAKE },
  {
    name: 'Sword of Branches',
    sprite: 'branches',
    from: 40,
    shades: ['#5c4c1c', '#a8843c', '#e6c36a', '#fcf0c8'],
  },
  { name: 'X-Ray Glasses', sprite: 'glasses', from: 52, shades: ['#1c4c6c', '#2c7cac', '#8ce6ff', '#e0faff'] },
  { name: 'Lute', sprite: 'lute', from: 62, shades: ['#4c2c0c', '#8c5c2c', '#c89c5c', '#ecd4a8'] },
  { name: 'Beads', sprite: 'beads', from: 74, shades: ['#5c1c3c', '#a83c7c', '#e87cb8', '#fcd8ec'] },
  { name: 'Kusanagi', sprite: 'sword', from: 88, shades: ['#1c5c4c', '#2c9c7c', '#7ce8c8', '#ffffff'] },
]

interface JourneyStage {
  name: string
  short: string
  from: number
  /** The scenes of the adventure that play there: single ones, and from one to another. */
  scenes: readonly (number | readonly [first: number, last: number])[]
}

/**
 * `from` must rise down the list, because the last stage not above the progress is taken. Both
 * ends of a range count, so scene 4 is Izumo. With the Trident and scene 9, progress 50 gives
 * Shimono and the scene gives Mt. Miwa; the later one, Shimono, wins. Scene 6 is in no stage and
 * tells nothing.
 */
export const SPELLCASTER_JOURNEY: readonly JourneyStage[] = [
  { name: 'Summit', short: 'Summit', from: 0, scenes: [0, 1, 53, 87] },
  { name: 'Izumo', short: 'Izumo', from: 10, scenes: [[2, 5], 7, 10, 11, 19, [54, 57], 63, 88] },
  { name: 'Mt. Miwa', short: 'Miwa', from: 24, scenes: [9, 14, 15] },
  { name: 'Kashima', short: 'Kashima', from: 36, scenes: [17, 89] },
  { name: 'Shimono', short: 'Shimo', from: 48, scenes: [21, 22] },
  { name: 'Dannoura', short: 'Danno', from: 60, scenes: [[24, 52], 58] },
  {
    name: 'Pyramid',
    short: 'Pyramid',
    from: 78,
    scenes: [
      [60, 62],
      [64, 69],
    ],
  },
  { name: 'Underworld', short: 'Under', from: 92, scenes: [[70, 86]] },
]
