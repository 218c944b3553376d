/*
 * Turns bytes of the running game's memory into one state object, and makes up an object of the
 * same form for a preview. golvelliusDecode reads the bytes through a range reader and gives null
 * when there is no reader. Its result can still come from a time before play begins, so
 * isGolvelliusStateValid has to be asked before the state is shown as a game. Both makers of a
 * state lean on the tables of bosses, equipment and gold caps, whose row order fixes what each
 * place in the arrays means.
 */
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { clampRound, flagBitGet, packedDecimalRead } from '../kit/flagBits'
import {
  BIBLES_MAX,
  CRYSTALS_MAX,
  GOLVELLIUS_BOSSES,
  GOLVELLIUS_EQUIPMENT,
  GOLVELLIUS_GOLD_CAPS,
  golvelliusScreenArea,
  LIFE_MAX,
  POTIONS_MAX,
  RINGS_MAX,
} from './golvelliusTables'

/**
 * Filled by both golvelliusDecode and golvelliusPreviewState, so a new field needs a value in
 * each.
 */
export interface GolvelliusState {
  /**
   * 0 once the decoder finds the game lost; otherwise between 1 and LIFE_MAX.
   */
  life: number
  /**
   * LIFE_MAX in both makers of a state; it is not read from memory.
   */
  lifeCap: number
  /**
   * A multiple of ten, because the last digit is not stored: six stored digits reach 9999990.
   */
  gold: number
  /** The most gold that the purse holds. 0 before the game begins. */
  goldCap: number
  /**
   * Held to POTIONS_MAX; a byte that is not two decimal digits counts as 0.
   */
  potions: number
  /**
   * Worked out from goldCap when decoded, as the row of the highest cap that the purse reaches.
   */
  bibles: number
  /** By the row of its table, as the next two are. */
  equipment: boolean[]
  /**
   * Rows follow GOLVELLIUS_BOSSES. When decoded, rows from CRYSTALS_MAX on are false, while the
   * preview sets them by progress.
   */
  demons: boolean[]
  /**
   * Rows from CRYSTALS_MAX on are false in both makers of a state, since those bosses have no
   * crystal.
   */
  crystalOwned: boolean[]
  /**
   * The number of true rows in crystalOwned; change the two together.
   */
  crystals: number
  /**
   * The rings carried now. In the preview the number falls as rings are delivered.
   */
  ringsHeld: number
  /**
   * Filled in by the preview alone; a decoded state has 0 here.
   */
  ringsDelivered: number
  /** -1 in a preview. */
  screen: number
  /**
   * Comes from the screen when decoded. A preview has no screen and takes it from the row of a
   * boss.
   */
  area: string
}

/**
 * The end belongs to the range, as the first one covers a single byte. The second runs from the
 * lowest address the decoder names there, 0x0802, to the highest, 0x084a. An address added to the
 * decoder or to the equipment flags must lie within these ranges, or the list must grow.
 */
const RAM_RANGES = [
  { start: 0x065f, end: 0x065f },
  { start: 0x0802, end: 0x084a },
]

/** Two decimal digits in a byte; null when it holds something else. */
function decimalByte(byte: number): number | null {
  // Each half of the byte must be a digit: 0x42 gives 42, while 0x4a gives null because its low
  // half is 10.
  return byte >> 4 > 9 || (byte & 15) > 9 ? null : packedDecimalRead(byte)
}

/** Six decimal digits, which the game counts in tens. */
function goldRead(bytes: readonly number[]): number {
  // Highest pair first, so the order of the addresses passed in matters.
  const digits = bytes.map(decimalByte)
  // The bytes 0x01, 0x23 and 0x45 build up as 1, 123 and 12345, which gives 123450. One bad pair
  // makes the whole amount 0 instead of a wrong number, and that check is also what makes pair!
  // valid.
  return digits.includes(null) ? 0 : 10 * digits.reduce<number>((value, pair) => 100 * value + pair!, 0)
}

/**
 * Null means only that no reader could be made. Memory that can be read gives a state even before
 * play starts.
 */
export function golvelliusDecode(emulator: MemoryEmulator): GolvelliusState | null {
  const reader = createMemoryRangeReader(emulator, RAM_RANGES)
  if (!reader) return null
  // A byte the reader cannot give counts as 0, so a single gap does not spoil the whole state.
  const read = (address: number) => reader.readU8(address) ?? 0
  // Either byte is enough. The test is needed because life is the stored byte plus 1, so a stored
  // 0 shows as 1 and the sum alone could not reach 0.
  const isLost = read(0x0802) === 19 || read(0x065f) === 5
  // Read ahead of the result because the number of bibles is derived from it as well.
  const goldCap = goldRead([0x0842, 0x0843, 0x0844].map(read))
  const screen = read(0x080d)
  // The row of the boss is also its bit in the byte at the address. Rows from CRYSTALS_MAX on give
  // false without a look at the memory. Demons and crystals share this layout at two addresses, so
  // reordering GOLVELLIUS_BOSSES would shift both.
  const bossFlags = (address: number) =>
    GOLVELLIUS_BOSSES.map((_, boss) => boss < CRYSTALS_MAX && flagBitGet([read(address)], boss))
  const crystalOwned = bossFlags(0x0847)
  // The search for bibles takes the last cap not above goldCap, so the caps must rise from row to
  // row; when none is reached it gives -1, which Math.max turns into 0. Equipment without a flag
  // counts as owned from the start.
  return {
    life: isLost ? 0 : Math.min(LIFE_MAX, read(0x081a) + 1),
    lifeCap: LIFE_MAX,
    gold: goldRead([0x083f, 0x0840, 0x0841].map(read)),
    goldCap,
    potions: Math.min(POTIONS_MAX, decimalByte(read(0x0839)) ?? 0),
    bibles: Math.max(
      0,
      GOLVELLIUS_GOLD_CAPS.findLastIndex((cap) => goldCap >= cap),
    ),
    equipment: GOLVELLIUS_EQUIPMENT.map(({ flag }) => !flag || flagBitGet([read(flag[0])], flag[1])),
    demons: bossFlags(0x0845),
    crystalOwned,
    crystals: crystalOwned.filter(Boolean).length,
    ringsHeld: Math.min(RINGS_MAX, read(0x084a)),
    ringsDelivered: 0,
    screen,
    area: golvelliusScreenArea(screen),
  }
}

/**
 * Found by its name, so the table must keep that spelling. With no match the index is -1, the
 * sword test below fails, and only gold or a purse can make a state valid.
 */
const LONG_SWORD = GOLVELLIUS_EQUIPMENT.findIndex(({ name }) => name === 'Long Sword')

/** Before a game begins, the player has neither a sword nor a purse. */
export const isGolvelliusStateValid = (state: GolvelliusState | null): boolean =>
  state !== null && (state.equipment[LONG_SWORD] === true || state.gold > 0 || state.goldCap > 0)

/**
 * Progress in percent at which each ring is handed over. At 60 two marks are passed, so two are
 * delivered and RINGS_MAX - 2 are held.
 */
const RINGS_DELIVERED_AT = [28, 52, 80]
/**
 * Must stay below the first delivery mark, or a ring would count as delivered before the rings are
 * held.
 */
const RINGS_HELD_FROM = 16
/**
 * In percent points after the demon falls. The sum is cut at 100, so a boss placed at 95 would
 * still yield its crystal at the end instead of at 107.
 */
const CRYSTAL_AFTER_BOSS = 12

/** A made-up game in progress, so far in percent. */
export function golvelliusPreviewState(percent: number): GolvelliusState {
  // Values outside the scale are drawn in: -5 becomes 0 and 130 becomes 100. Bibles follow from
  // it, 9 at 50 percent unless BIBLES_MAX is lower, and they choose the purse, so the gold caps
  // need a row for each count up to BIBLES_MAX.
  const progress = Math.min(100, Math.max(0, percent))
  const part = progress / 100
  const bibles = clampRound(18 * part, 0, BIBLES_MAX)
  const goldCap = GOLVELLIUS_GOLD_CAPS[bibles]!
  const ringsDelivered = RINGS_DELIVERED_AT.filter((at) => at <= progress).length
  const crystalOwned = GOLVELLIUS_BOSSES.map(
    ({ at }, boss) => boss < CRYSTALS_MAX && progress >= Math.min(100, at + CRYSTAL_AFTER_BOSS),
  )
  // Life and gold go up and down on the way.
  const wave = (steps: number) => ((steps * progress) % 10) / 10
  // wave runs from 0 to below 1 and starts again: at 13 percent wave(7) is 91 % 10 / 10 = 0.1, so
  // life is 0.545 of LIFE_MAX before rounding, and wave(3) is 0.9, so gold is 0.79 of the purse,
  // rounded to tens. The area is that of the last boss whose predecessor's mark is passed. The
  // first row has no predecessor and counts from 0, so the search finds a row at any progress.
  return {
    life: clampRound(LIFE_MAX * (0.5 + 0.45 * wave(7)), 1, LIFE_MAX),
    lifeCap: LIFE_MAX,
    gold: 10 * Math.round((goldCap * (0.25 + 0.6 * wave(3))) / 10),
    goldCap,
    potions: clampRound(POTIONS_MAX * part, 1, POTIONS_MAX),
    bibles,
    equipment: GOLVELLIUS_EQUIPMENT.map(({ at }) => progress >= at),
    demons: GOLVELLIUS_BOSSES.map(({ at }) => progress >= at),
    crystalOwned,
    crystals: crystalOwned.filter(Boolean).length,
    ringsHeld: progress >= RINGS_HELD_FROM ? RINGS_MAX - ringsDelivered : 0,
    ringsDelivered,
    screen: -1,
    area: GOLVELLIUS_BOSSES.findLast((_, boss) => progress >= (GOLVELLIUS_BOSSES[boss - 1]?.at ?? 0))!.area,
  }
}
