/*
 * Turns a few bytes of the console's memory into one snapshot, judges whether it shows a game
 * being played, and picks the snapshot for the panel. `metalGearDecode` makes the snapshot,
 * `metalGearIsLive` tests it, and `metalGearStateKeep` weighs it against the one shown before. The
 * module keeps no state itself, so the caller must hold the last result and pass it back in. The
 * preview builds the same shape from a progress figure, so the helpers for ownership, life and
 * rank work on both.
 */
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { clampRound } from '../kit/flagBits'
import {
  CARDS_FROM,
  CIGARETTES,
  METAL_GEAR_CARDS,
  METAL_GEAR_EQUIPMENT,
  METAL_GEAR_RANKS,
  METAL_GEAR_WEAPONS,
  RATION,
  SILENCER,
} from './metalGearTables'

export interface MetalGearState {
  gameMode: number | null
  room: number | null
  posX: number | null
  posY: number | null
  health: number | null
  /** Null without a rank. */
  maxHealth: number | null
  rank: number | null
  weaponFlags: number
  /**
   * Bit `id - 1` stands for an item. Byte 0x75 is the lowest, so cards 1 to 8 fill it and item 9
   * is the first bit of 0x76.
   */
  itemFlags: number
  rations: number
  ammo: number[]
  selectedWeapon: number
  selectedItem: number
  hostages: number
  finalSeq: number
  alert: boolean
  hasSilencer: boolean
}

/**
 * Both ends are included, and every address that `metalGearDecode` reads has to lie in one of
 * these ranges. The last ammunition count, for instance, is at 0x79 + 6 = 0x7f, the end of the
 * third.
 */
const RAM_RANGES = [
  { start: 0x10, end: 0x10 },
  { start: 0x30, end: 0x3b },
  { start: 0x6d, end: 0x7f },
  { start: 0x97, end: 0xab },
]
export const ADDRESS = { selectedItem: 0x3a, selectedWeapon: 0x3b, health: 0x6d, rations: 0x78 }
/** In these bytes the game keeps what the guards do. */
const ALERTS = [
  { addresses: [0x9c, 0x9d, 0x9e, 0x9f], byte: 0xf0 },
  { addresses: [0xa8, 0xa9, 0xaa, 0xab], byte: 0x04 },
]
const HOSTAGES_MAX = 22
const HEALTH_MAX = 96
const LIFE_CELLS = 24
const MODE_PLAYING = 5

export function metalGearDecode(emulator: MemoryEmulator): MetalGearState | null {
  const reader = createMemoryRangeReader(emulator, RAM_RANGES)
  if (!reader) return null
  const { readU8 } = reader
  // For flags and counts an unreadable byte means nothing owned. Mode, room, position, health and
  // rank keep their null, because the checks below treat unknown differently from 0.
  const byte = (address: number) => readU8(address) ?? 0
  const [health, rank, weaponFlags] = [readU8(ADDRESS.health), readU8(0x6e), byte(0x70)]
  return {
    gameMode: readU8(0x10),
    room: readU8(0x30),
    posX: readU8(0x35),
    posY: readU8(0x36),
    health,
    rank,
    weaponFlags,
    maxHealth: rank === null ? null : Math.max(metalGearRank(rank).life, health ?? 0),
    itemFlags: byte(0x75) | (byte(0x76) << 8) | (byte(0x77) << 16),
    // The upper half of the byte is the game's own.
    rations: byte(ADDRESS.rations) & 15,
    ammo: [0, 1, 2, 3, 4, 5, 6].map((at) => byte(0x79 + at)),
    selectedWeapon: byte(ADDRESS.selectedWeapon),
    selectedItem: byte(ADDRESS.selectedItem),
    hostages: Math.min(HOSTAGES_MAX, byte(0x97)),
    finalSeq: byte(0x71),
    alert: ALERTS.some((sign) => sign.addresses.some((address) => byte(address) === sign.byte)),
    hasSilencer: hasBit(weaponFlags, SILENCER.bit),
  }
}

const hasBit = (flags: number, bit: number) => ((flags >> bit) & 1) === 1

/**
 * Id 0 is answered first, as it has no bit and would ask for bit -1.
 */
export const isWeaponOwned = ({ weaponFlags }: MetalGearState, id: number): boolean =>
  id === 0 || hasBit(weaponFlags, id - 1)
/**
 * Rations go by their count: their id would need bit 24, beyond the three bytes read.
 */
export const isItemOwned = ({ itemFlags, rations }: MetalGearState, id: number): boolean =>
  id === RATION ? rations > 0 : hasBit(itemFlags, id - 1)

/** From 1 to 4. */
export const rankLevel = (rank: number | null): number => Math.min(METAL_GEAR_RANKS.length, Math.max(1, rank ?? 1))
export const metalGearRank = (rank: number | null) => METAL_GEAR_RANKS[rankLevel(rank) - 1]!

export function lifeCells({ rank, health }: MetalGearState) {
  const { life, cells } = metalGearRank(rank)
  // At rank 2 a health of 4 out of 8 fills 6 of 12 cells. With 2 it is 3 cells, under the limit of
  // 3.6, and counts as low.
  const filled = clampRound(((health ?? 0) / life) * cells, 0, cells)
  return { filled, available: cells, total: LIFE_CELLS, isLow: filled <= 0.3 * cells }
}

export function nextRankText({ rank, hostages }: MetalGearState): string {
  const needed = metalGearRank(rank).hostages
  return needed === undefined ? 'MAX' : `${Math.max(0, needed - hostages)} more`
}

/**
 * Memory can hold other things than a game, so values out of range rule the snapshot out.
 */
const isPlausible = ({ rank, health, selectedWeapon, selectedItem }: MetalGearState) =>
  rank !== null && rank <= 4 && health !== null && health <= HEALTH_MAX && selectedWeapon <= 7 && selectedItem <= RATION
const hasProgress = ({ weaponFlags, itemFlags, rations, health }: MetalGearState) =>
  weaponFlags > 0 || itemFlags > 0 || rations > 0 || (health ?? 0) > 0
const isInGame = (state: MetalGearState) =>
  state.gameMode === null ? isPlausible(state) && hasProgress(state) : state.gameMode === MODE_PLAYING

/** Whether the memory tells of a game in progress, so that something can be chosen in it. */
export const metalGearIsLive = (state: MetalGearState | null): boolean =>
  state !== null && isInGame(state) && isPlausible(state)

/** Menus and changes of the picture leave the last good state on the panel. */
export function metalGearStateKeep(shown: MetalGearState | null, live: MetalGearState | null): MetalGearState | null {
  if (metalGearIsLive(live)) return live
  // The old state survives an unreadable memory, implausible values during play, and a menu while
  // something is still carried. A readable state outside play with no weapons, items, rations or
  // health clears the panel.
  if (shown && (!live || isInGame(live) || hasProgress(live))) return shown
  return live && isInGame(live) ? live : null
}

const PREVIEW_AMMO = [24, 40, 18, 8, 36, 12, 6]
/** Rooms of the route, from the share of the game at which it leads there. */
const PREVIEW_ROOMS = [
  { from: 94, room: 0x76 },
  { from: 64, room: 0x68 },
  { from: 36, room: 0x45 },
  { from: 14, room: 0x01 },
  { from: 0, room: 0x06 },
]

/** What a game looks like this far through, from 0 to 100. */
export function metalGearPreviewState(progress: number, alert: boolean): MetalGearState {
  const p = clampRound(progress, 0, 100)
  const hostages = clampRound((p / 100) * HOSTAGES_MAX, 0, HOSTAGES_MAX)
  // Progress 50 gives 11 hostages, which passes 5 and 10 and so makes rank 3. The limits repeat
  // those in `METAL_GEAR_RANKS` and must change with them.
  const rank = 1 + [5, 10, 15].filter((needed) => hostages >= needed).length
  const { life, rations: rationsMax } = metalGearRank(rank)
  const weapons = METAL_GEAR_WEAPONS.filter(({ id, from }) => id > 0 && p >= from)
  const lastWeapon = [...weapons].sort((one, other) => other.from - one.from)[0]
  const items = METAL_GEAR_EQUIPMENT.filter(
    ({ id, from, until }) => id !== RATION && p >= from && p < (until ?? Number.POSITIVE_INFINITY),
  )
  const cards = METAL_GEAR_CARDS.filter((_, at) => p >= CARDS_FROM[at]!)
  const hasSilencer = p >= SILENCER.from
  const bitsOf = (ids: readonly number[]) => ids.reduce((bits, id) => bits | (1 << (id - 1)), 0)
  // Depends on progress alone, so the same point always shows the same health: between 0.55 and
  // 0.91 of the full life, or 0.3 in an alert.
  const share = alert ? 0.3 : 0.55 + (((7 * p) % 10) / 10) * 0.4
  return {
    gameMode: MODE_PLAYING,
    posX: 128,
    posY: 88,
    rank,
    hostages,
    alert,
    hasSilencer,
    room: PREVIEW_ROOMS.find(({ from }) => p >= from)!.room,
    maxHealth: life,
    health: Math.max(2, Math.round(life * share)),
    weaponFlags: bitsOf(weapons.map(({ id }) => id)) | (Number(hasSilencer) << SILENCER.bit),
    itemFlags: bitsOf([CIGARETTES, ...cards, ...items.map(({ id }) => id)]),
    rations: p < 4 ? 0 : Math.min(rationsMax, 1 + Math.floor(p / 20)),
    ammo: PREVIEW_AMMO.map((base, at) =>
      weapons.some(({ ammo }) => ammo === at) ? Math.max(1, Math.round(base * (0.35 + p / 180))) : 0,
    ),
    selectedWeapon: lastWeapon?.id ?? 0,
    selectedItem: cards.at(-1) ?? 0,
    finalSeq: Number(p >= 97),
  }
}
