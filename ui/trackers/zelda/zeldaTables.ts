/*
 * Holds the fixed tables for the inventory: where each item lies in memory, and the cards that
 * show items with their tiers and colours. Item ids tie them together, since the tiers of a card
 * name ids from ZELDA_INVENTORY. Slot numbers tie the cards for the B button to the slots that are
 * worked out from a state.
 */
import type { Shades } from '../kit/letterSprite'

/** In the order of the game's memory. Of a line of items, the later one replaces the earlier ones. */
export const ZELDA_INVENTORY = [
  { id: 'woodenSword', address: 0x657, least: 1, replacedBy: ['whiteSword', 'magicalSword'] },
  { id: 'whiteSword', address: 0x657, least: 2, replacedBy: ['magicalSword'] },
  { id: 'magicalSword', address: 0x657, least: 3 },
  { id: 'boomerang', address: 0x674, least: 1, replacedBy: ['magicalBoomerang'] },
  { id: 'magicalBoomerang', address: 0x675, least: 1 },
  { id: 'bow', address: 0x65a, least: 1 },
  { id: 'arrow', address: 0x659, least: 1, replacedBy: ['silverArrow'] },
  { id: 'silverArrow', address: 0x659, least: 2 },
  { id: 'blueCandle', address: 0x65b, least: 1, replacedBy: ['redCandle'] },
  { id: 'redCandle', address: 0x65b, least: 2 },
  { id: 'recorder', address: 0x65c, least: 1 },
  { id: 'bait', address: 0x65d, least: 1 },
  { id: 'letter', address: 0x666, least: 1 },
  { id: 'lifePotion', address: 0x65e, least: 1, replacedBy: ['secondPotion'] },
  { id: 'secondPotion', address: 0x65e, least: 2 },
  { id: 'magicalRod', address: 0x65f, least: 1 },
  { id: 'raft', address: 0x660, least: 1 },
  { id: 'book', address: 0x661, least: 1 },
  { id: 'blueRing', address: 0x662, least: 1, replacedBy: ['redRing'] },
  { id: 'redRing', address: 0x662, least: 2 },
  { id: 'stepLadder', address: 0x663, least: 1 },
  { id: 'magicalKey', address: 0x664, least: 1 },
  { id: 'powerBracelet', address: 0x665, least: 1 },
  { id: 'magicalShield', address: 0x676, least: 1 },
] as const

/**
 * Drawn from the table itself, which as const keeps literal. A new row extends the type, and a
 * misspelt id in a tier or a preview item fails to compile.
 */
export type ZeldaItemId = (typeof ZELDA_INVENTORY)[number]['id']

interface Tier {
  name: string
  /** Bombs are counted instead. */
  id?: ZeldaItemId
  /**
   * Set only where a tier looks unlike the rest of its card, as the letter does on the potion
   * card.
   */
  sprite?: string
  shades: Shades
}

/**
 * One card stands for a whole line of items, so several ids can belong to it.
 */
export interface ZeldaCard {
  name: string
  sprite: string
  /** Its number for the B button. */
  slot?: number
  /**
   * From the least to the best, in the same direction as replacedBy in the inventory table.
   */
  tiers: readonly Tier[]
}

const WHITE = '#fcfcfc'
/**
 * A colour left out repeats the one before it, except the last, which is white. With '#2038ec' and
 * '#7c7c7c' the result is '#2038ec', '#7c7c7c', '#7c7c7c', white; with one colour the first three
 * are alike.
 */
export const shades = (a = WHITE, b = a, c = b, h = WHITE): Shades => [a, b, c, h]

/**
 * The slots that are needed by name in more than one place. The letter has a slot of its own, 15,
 * although it is shown as the first tier of the potion card, whose slot is 7. Code that matches a
 * selected slot to a card has to allow for that.
 */
export const SLOT = { bombs: 1, arrow: 2, potion: 7, letter: 15 } as const

// biome-ignore format: a table
export const ZELDA_B_ITEMS: readonly ZeldaCard[] = [
  {
    name: 'Boomerang', sprite: 'boom', slot: 0,
    tiers: [
      { name: 'Boomerang', id: 'boomerang', shades: shades('#c84c0c', '#fc9838') },
      { name: 'Magic Boom.', id: 'magicalBoomerang', shades: shades('#2038ec', '#3cbcfc') },
    ],
  },
  {
    name: 'Bombs', sprite: 'bomb', slot: SLOT.bombs,
    tiers: [{ name: 'Bombs', shades: shades('#2038ec', '#7c7c7c') }],
  },
  {
    name: 'Arrows', sprite: 'arrow', slot: SLOT.arrow,
    tiers: [
      { name: 'Arrows', id: 'arrow', shades: shades('#fc9838', '#c84c0c', WHITE) },
      { name: 'Silver Arrows', id: 'silverArrow', shades: shades(WHITE, '#bcbcbc', '#3cbcfc') },
    ],
  },
  {
    name: 'Candle', sprite: 'candle', slot: 4,
    tiers: [
      { name: 'Blue Candle', id: 'blueCandle', shades: shades('#2038ec', '#c84c0c') },
      { name: 'Red Candle', id: 'redCandle', shades: shades('#d82800', '#c84c0c') },
    ],
  },
  {
    name: 'Recorder', sprite: 'recorder', slot: 5,
    tiers: [{ name: 'Recorder', id: 'recorder', shades: shades('#fcbc3c', '#c84c0c') }],
  },
  {
    name: 'Bait', sprite: 'bait', slot: 6,
    tiers: [{ name: 'Bait', id: 'bait', shades: shades('#8c1c08', '#d8582c', '#f4ecd4') }],
  },
  {
    name: 'Potion', sprite: 'potion', slot: SLOT.potion,
    tiers: [
      { name: 'Letter', id: 'letter', sprite: 'letter', shades: shades(WHITE, '#7c7c7c') },
      { name: 'Potion', id: 'lifePotion', shades: shades('#2038ec') },
      { name: '2nd Potion', id: 'secondPotion', shades: shades('#d82800') },
    ],
  },
  {
    name: 'Rod', sprite: 'rod', slot: 8,
    tiers: [{ name: 'Rod', id: 'magicalRod', shades: shades('#2038ec', '#3cbcfc', '#fcbc3c') }],
  },
]

/**
 * For items with one tier, where the card and its tier share a name. The colours go to shades in
 * order, so two of them leave the third equal to the second and the fourth white.
 */
const single = (name: string, sprite: string, id: ZeldaItemId, ...colours: string[]): ZeldaCard => ({
  name,
  sprite,
  tiers: [{ name, id, shades: shades(...colours) }],
})

/**
 * These cards have no slot, because none of the items is chosen with the B button. The bow is here
 * by itself, though zeldaAvailableSlots also needs it before it offers arrows.
 */
export const ZELDA_EQUIPMENT: readonly ZeldaCard[] = [
  {
    name: 'Sword',
    sprite: 'sword',
    tiers: [
      { name: 'Sword', id: 'woodenSword', shades: shades('#fc9838', '#80d010', '#c84c0c') },
      { name: 'White Sword', id: 'whiteSword', shades: shades(WHITE, '#3cbcfc', '#2038ec') },
      { name: 'Magic Sword', id: 'magicalSword', shades: shades(WHITE, '#d82800', '#fc9838') },
    ],
  },
  {
    name: 'Ring',
    sprite: 'ring',
    tiers: [
      { name: 'Blue Ring', id: 'blueRing', shades: shades('#3cbcfc', '#2078c8', WHITE) },
      { name: 'Red Ring', id: 'redRing', shades: shades('#d82800', '#8c1c00', '#fcbc3c') },
    ],
  },
  single('Bow', 'bow', 'bow', '#c84c0c', WHITE),
  single('Raft', 'raft', 'raft', '#c84c0c', '#7c3c00'),
  single('Book', 'book', 'book', '#d82800', '#8c1c00'),
  single('Ladder', 'ladder', 'stepLadder', '#c84c0c', '#fc9838'),
  single('Magic Key', 'mkey', 'magicalKey', '#fc9838', '#c84c0c', '#3cbcfc'),
  single('Bracelet', 'bracelet', 'powerBracelet', '#d82800', '#fc9838'),
  single('Magic Shield', 'shield', 'magicalShield', '#c84c0c', '#2038ec', '#fcbc3c'),
]
