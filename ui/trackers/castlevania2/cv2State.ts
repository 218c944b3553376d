/*
 * Reads the game's memory into a Cv2State, names the bits and places in it, and makes up a similar
 * state for previews. cv2Decode keeps the values raw, so counters remain packed decimal and items
 * remain bit sets until a caller unpacks them. The item tables are shared by both sides: an
 * entry's index is its bit, its index plus 1 is the place the game uses, and `from` matters to the
 * preview alone.
 */
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { clampRound, packedDecimalEncode } from '../kit/flagBits'

/** Every byte as the game keeps it: counters hold two decimal digits each. */
export interface Cv2State {
  /**
   * Null in any of these fields means that the byte could not be read, which is not the same as 0.
   */
  gameMode: number | null
  lives: number | null
  level: number | null
  hearts: number | null
  experience: number | null
  laurels: number | null
  garlic: number | null
  timeHours: number | null
  timeMinutes: number | null
  timeDays: number | null
  whip: number | null
  subWeapons: number | null
  /** Relics, and the colour of the crystal. */
  bodyParts: number | null
  /**
   * Bit 0 is the Silk Bag, bit 1 the Cross.
   */
  moreAcquiredItems: number | null
  equippedSubWeapon: number | null
  equippedItem: number | null
}

/**
 * The addresses in BYTES and both bytes of each 16-bit counter fall within these two ranges. The
 * ends count too: 0x92 and 0x434 are themselves read.
 */
export const CV2_RAM_RANGES = [
  { start: 0x18, end: 0x92 },
  { start: 0x420, end: 0x434 },
]
export const EQUIPPED_ITEM = 0x4f
export const EQUIPPED_SUB_WEAPON = 0x90

/**
 * The keys have to be field names of Cv2State, because cv2Decode builds the state from them and a
 * cast hides any mismatch in the values.
 */
const BYTES = {
  gameMode: 0x18,
  lives: 0x31,
  level: 0x8b,
  laurels: 0x4c,
  garlic: 0x4d,
  timeHours: 0x86,
  timeMinutes: 0x85,
  timeDays: 0x83,
  whip: 0x434,
  subWeapons: 0x4a,
  bodyParts: 0x91,
  moreAcquiredItems: 0x92,
  equippedSubWeapon: EQUIPPED_SUB_WEAPON,
  equippedItem: EQUIPPED_ITEM,
} as const
/**
 * Hearts and experience take two bytes each, low byte first, and so stay out of BYTES, which is
 * read one byte at a time.
 */
const HEARTS = 0x48
const EXPERIENCE = 0x46

export const GAME_MODE_PLAY = 5
/**
 * A missing state or an unread mode counts as not playing.
 */
export const cv2IsPlaying = (state: Cv2State | null): boolean => state?.gameMode === GAME_MODE_PLAY

export function cv2Decode(emulator: MemoryEmulator): Cv2State | null {
  const reader = createMemoryRangeReader(emulator, CV2_RAM_RANGES)
  if (!reader) return null
  const bytes = Object.fromEntries(Object.entries(BYTES).map(([name, address]) => [name, reader.readU8(address)]))
  return {
    ...(bytes as Record<keyof typeof BYTES, number | null>),
    hearts: reader.readU16LE(HEARTS),
    experience: reader.readU16LE(EXPERIENCE),
  }
}

/**
 * The index is the value of the whip byte, so the order matters.
 */
export const CV2_WHIPS = ['Leather Whip', 'Thorn Whip', 'Chain Whip', 'Morning Star', 'Flame Whip']

interface Cv2Item {
  name: string
  /** What it is good for. */
  effect?: string
  /** The share of the way through the game from which the preview has it. */
  from: number
}

/** In the order of their bits, from the lowest. The game names a chosen one by its place, from 1. */
export const CV2_SUB_WEAPONS: readonly Cv2Item[] = [
  { name: 'Dagger', from: 2 },
  { name: 'Silver Knife', from: 24 },
  { name: 'Gold Knife', from: 72 },
  { name: 'Holy Water', from: 6 },
  { name: 'Diamond', from: 76 },
  { name: 'Flame', from: 52 },
  { name: 'Oak Stake', from: 20 },
]
/**
 * These five fill bits 0 to 4 of bodyParts. A sixth entry would overlap the crystal's colour,
 * which starts at bit 5.
 */
export const CV2_RELICS: readonly Cv2Item[] = [
  { name: 'Rib', effect: 'Shield', from: 12 },
  { name: 'Heart', effect: 'Ferryman', from: 28 },
  { name: 'Eye', effect: 'See clues', from: 46 },
  { name: 'Nail', effect: 'Break walls', from: 66 },
  { name: 'Ring', effect: 'Castle gate', from: 80 },
]
const CRYSTAL_SHIFT = 5
/** The first is none. */
const CRYSTALS = [null, 'White', 'Blue', 'Red'] as const
/**
 * For 0x43, shifting by 5 leaves 2, which is blue. The mask drops bit 7, and an unread byte counts
 * as no crystal.
 */
export const cv2Crystal = ({ bodyParts }: Cv2State) => CRYSTALS[((bodyParts ?? 0) >> CRYSTAL_SHIFT) & 3] ?? null

/**
 * Place 3 tests bit 2. Places start at 1, since 0 stands for nothing equipped.
 */
export const isPlaceOwned = (bits: number | null, place: number): boolean => (((bits ?? 0) >> (place - 1)) & 1) === 1

/** The places of the items that are owned, from 1. */
export const placesOwned = (bits: number | null, items: readonly Cv2Item[]): number[] =>
  items.flatMap((_, at) => (isPlaceOwned(bits, at + 1) ? at + 1 : []))

/**
 * The leading 0 means that one whip is always reached, so the count minus 1 never falls below the
 * Leather Whip's index.
 */
const WHIPS_FROM = [0, 14, 34, 55, 88]
/**
 * The number of thresholds reached is the index into CRYSTALS: white from 18, blue from 42, red
 * from 60.
 */
const CRYSTALS_FROM = [18, 42, 60]

/** What a game looks like this far through, from 0 to 100. */
export function cv2PreviewState(progress: number): Cv2State {
  const p = Math.min(100, Math.max(0, progress))
  const isReached = (from: number) => p >= from
  // Packs the reached items as the game does. At 62 the relics from 12, 28 and 46 are reached,
  // which sets bits 0 to 2 and gives 7.
  const bitsOf = (items: readonly Cv2Item[]) =>
    items.reduce((bits, { from }, at) => (isReached(from) ? bits | (1 << at) : bits), 0)
  const crystal = CRYSTALS_FROM.filter(isReached).length
  const relics = bitsOf(CV2_RELICS)
  // Bit order is not the order of finding, so the equipped weapon is the one with the highest
  // `from` reached: at 62 that is Flame, place 6, found at 52.
  const weapons = CV2_SUB_WEAPONS.map(({ from }, at) => ({ from, place: at + 1 })).filter(({ from }) => isReached(from))
  // Relics are listed in the order they are reached, so the last place owned is also the newest.
  const lastRelic = placesOwned(relics, CV2_RELICS).at(-1)
  // Values are encoded as in memory, so previews take the same path through the cards as a real
  // game. At 62 bodyParts is 7 | (3 << 5), which is 0x67.
  return {
    gameMode: GAME_MODE_PLAY,
    lives: 3,
    level: clampRound(1 + Math.floor(p / 20), 1, 6),
    hearts: packedDecimalEncode(11.5 * p, 4),
    experience: packedDecimalEncode(9.35 * p, 4),
    laurels: isReached(10) ? 6 : 0,
    garlic: isReached(16) ? 4 : 0,
    timeHours: packedDecimalEncode(23, 2),
    timeMinutes: packedDecimalEncode(29, 2),
    timeDays: packedDecimalEncode(3, 2),
    whip: WHIPS_FROM.filter(isReached).length - 1,
    subWeapons: bitsOf(CV2_SUB_WEAPONS),
    bodyParts: relics | (crystal << CRYSTAL_SHIFT),
    moreAcquiredItems: Number(isReached(8)) | (Number(isReached(92)) << 1),
    equippedSubWeapon: weapons.sort((one, other) => other.from - one.from)[0]?.place ?? 0,
    // Behind the relics stands the crystal.
    equippedItem: lastRelic ?? (crystal > 0 ? CV2_RELICS.length + 1 : 0),
  }
}
