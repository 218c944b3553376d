/*
 * Turns the memory of a running Metroid into a MetroidState, derives figures from such a state,
 * and makes up states for previews. metroidDecode reads the console's memory directly, while the
 * cartridge's block may still be null; fields read from it alone are then null too. What was taken
 * is known from noted bits, a history and counters, which trackedItemsRead brings together before
 * the totals are formed. The preview fills the same fields, so the same helpers work on both.
 */
import { coreMemoryReadAsync, type MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import {
  areaKeyOf,
  BRINSTAR,
  FOUND_GEAR,
  GEAR_BITS,
  METROID_AREAS,
  METROID_EQUIPMENT,
  METROID_TRACKED_ITEMS,
  type MetroidCategory,
} from './metroidTables'

export interface MetroidState {
  gameMode: number | null
  areaId: number | null
  areaName: string | null
  /** The room, counted from 1. */
  mapPosX: number | null
  mapPosY: number | null
  scrollDirection: number | null
  scrollX: number | null
  scrollY: number | null
  ppuNameTable: number | null
  samusNameTable: number | null
  currentEnergy: number | null
  maxEnergy: number | null
  energyTanks: number | null
  gear: string[]
  missiles: number | null
  maxMissiles: number | null
  kraidStatue: number | null
  ridleyStatue: number | null
  samusAgeLo: number | null
  samusAgeMid: number | null
  samusAgeHi: number | null
  trackedItems: { name: string; category: MetroidCategory; obtained: boolean }[]
}

/**
 * Both ends are included, so the second range is the single byte 0x30c. The addresses in RAM and
 * the two energy bytes lie within these ranges.
 */
const RAM_RANGES = [
  { start: 0x1d, end: 0x107 },
  { start: 0x30c, end: 0x30c },
]
const RAM = {
  gameMode: 0x1d,
  areaId: 0x74,
  mapPosX: 0x50,
  mapPosY: 0x4f,
  scrollDirection: 0x49,
  scrollX: 0xfd,
  scrollY: 0xfc,
  ppuNameTable: 0xff,
  samusNameTable: 0x30c,
} as const
const ENERGY_LOW = 0x106
const ENERGY_HIGH = 0x107

// The rest is in the cartridge's own memory, which comes with the next look into the game.
const CARTRIDGE = { start: 0x6800, length: 1024 }
const CARTRIDGE_RAM = {
  missiles: 0x6879,
  kraidStatue: 0x687b,
  ridleyStatue: 0x687c,
  samusAgeLo: 0x687d,
  samusAgeMid: 0x687e,
  samusAgeHi: 0x687f,
} as const
const TANKS = 0x6877
const GEAR = 0x6878
const MISSILES_MAX = 0x687a
const HISTORY_LENGTH = 0x6886
const HISTORY = 0x6887
const FOUND = 0x6988
/**
 * Counted in bytes, two to an entry, so at most 59 entries are read, whatever the length byte
 * says.
 */
const HISTORY_MAX = 118
/**
 * Type numbers as they come out of the history. Upgrades have none here and are matched by the
 * type in FOUND_GEAR.
 */
const HISTORY_TYPES: Readonly<Partial<Record<MetroidCategory, number>>> = { energy: 8, missile: 9, door: 10 }

const ENERGY_FIRST = 30
const ENERGY_TANK = 100
const MISSILES_CONTAINER = 5
const TANKS_MAX = 6

type CartridgeRead = (address: number) => number | null

/** How often each type of thing was taken, in the order in which the player took them. */
function historyRead(read: CartridgeRead): Map<number, number> {
  const counts = new Map<number, number>()
  const length = Math.min(read(HISTORY_LENGTH) ?? 0, HISTORY_MAX)
  for (let at = 0; at + 1 < length; at += 2) {
    const [low, high] = [read(HISTORY + at), read(HISTORY + at + 1)]
    if (low === null || high === null) break
    // The type is in the upper six bits of the high byte, so 0x24 gives 9. A pair of zeros is an
    // empty entry and is not counted.
    if (low || high) counts.set(high >> 2, (counts.get(high >> 2) ?? 0) + 1)
  }
  return counts
}

function trackedItemsRead(read: CartridgeRead): MetroidState['trackedItems'] {
  const taken = historyRead(read)
  const left = new Map(Object.entries(HISTORY_TYPES).map(([category, type]) => [category, taken.get(type!) ?? 0]))
  // The counter may know of more tanks than the history does, so the larger number is taken. The
  // entry is sure to exist, as HISTORY_TYPES names energy.
  left.set('energy', Math.max(left.get('energy')!, read(TANKS) ?? 0))
  const items = METROID_TRACKED_ITEMS.filter(({ name }) => name !== '').map(({ byte, bit, name, category }) => {
    // A byte that cannot be read counts as 0, so nothing is noted by it.
    const isNoted = (((read(FOUND + byte) ?? 0) >> bit) & 1) === 1
    const gear = FOUND_GEAR[name]
    return { name, category, obtained: isNoted || (gear !== undefined && taken.has(gear.type)) }
  })
  // Some are counted before they are noted by name.
  for (const item of items) {
    // Hands out the count in the order of the list, one to each item not yet obtained, until it is
    // used up. A category without a history type has no count and is left alone.
    const count = left.get(item.category) ?? 0
    if (item.obtained || count === 0) continue
    item.obtained = true
    left.set(item.category, count - 1)
  }
  return items
}

/** The larger of what the game counts and what is known to be taken; null when neither tells of any. */
const countOf = (counted: number | null, taken: number) => (counted === null ? taken || null : Math.max(counted, taken))

export function metroidDecode(emulator: MemoryEmulator): MetroidState | null {
  const reader = createMemoryRangeReader(emulator, RAM_RANGES)
  if (!reader) return null
  const bytes = coreMemoryReadAsync(emulator, CARTRIDGE.start, CARTRIDGE.length)
  // The block starts at 0x6800, so 0x6877 is found at offset 0x77. Without a block, or past its
  // end, the answer is null.
  const read = (address: number) => bytes?.[address - CARTRIDGE.start] ?? null
  const ram = Object.fromEntries(Object.entries(RAM).map(([name, address]) => [name, reader.readU8(address)]))
  const more = Object.fromEntries(Object.entries(CARTRIDGE_RAM).map(([name, address]) => [name, read(address)]))
  const [low, high] = [reader.readU8(ENERGY_LOW), reader.readU8(ENERGY_HIGH)]
  const trackedItems = trackedItemsRead(read)
  const taken = (category: MetroidCategory) =>
    trackedItems.filter((item) => item.category === category && item.obtained).length
  // Stays null while the counter is unread and no tank is known to be taken, and maxEnergy stays
  // null with it.
  const energyTanks = countOf(read(TANKS), taken('energy'))
  // The place of an entry in GEAR_BITS is its bit number, so the order of that table matters: 0x11
  // takes entries 0 and 4.
  const owned = GEAR_BITS.filter((_, bit) => (((read(GEAR) ?? 0) >> bit) & 1) === 1)
  // The empty array makes flatMap drop items that are not obtained or have no gear. The same gear
  // can be in owned as well, hence the Set below.
  const found = trackedItems.flatMap(({ name, obtained }) => (obtained && FOUND_GEAR[name]?.gear) || [])
  return {
    ...(ram as Record<keyof typeof RAM, number | null>),
    ...(more as Record<keyof typeof CARTRIDGE_RAM, number | null>),
    areaName: areaNameOf(ram.areaId ?? null),
    currentEnergy: low === null || high === null ? null : (high & 15) * 10 + (low >> 4),
    energyTanks,
    maxEnergy: energyTanks === null ? null : ENERGY_FIRST + ENERGY_TANK * energyTanks,
    maxMissiles: countOf(read(MISSILES_MAX), MISSILES_CONTAINER * taken('missile')),
    gear: [...new Set([...owned, ...found])],
    trackedItems,
  }
}

export function areaNameOf(areaId: number | null): string | null {
  const key = areaKeyOf(areaId)
  return key === null ? null : (METROID_AREAS[key]?.name ?? `Area $${key.toString(16)}`)
}

export const metroidIsLive = (state: MetroidState | null): boolean => state?.gameMode === 0

/** The console has not counted minutes, but every 256th picture. */
export function metroidGameTime(lo: number | null, mid: number | null, hi: number | null): string {
  if (lo === null || mid === null || hi === null) return '--:--'
  // At 60 pictures a second, a minute has 3600. With 0x10 and 0x0e the count is 3600, and 3600 ×
  // 256 / 3600 gives 256 minutes, shown as 4:16.
  const minutes = Math.round(((lo + 256 * mid + 65_536 * hi) * 256) / 3600)
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`
}

const COUNTED: readonly MetroidCategory[] = ['upgrade', 'energy', 'missile']
/**
 * The total and the finds are filtered by the same COUNTED, so doors raise neither.
 */
const COUNTED_TOTAL =
  GEAR_BITS.length + METROID_TRACKED_ITEMS.filter(({ category }) => COUNTED.includes(category)).length

export function metroidItemsPercent({ gear, trackedItems }: MetroidState): number {
  const found = trackedItems.filter(({ category, obtained }) => obtained && COUNTED.includes(category)).length
  return Math.round(((gear.length + found) / COUNTED_TOTAL) * 100)
}

/**
 * Bit 7 or bit 0 is enough: 0x82 passes by bit 7. A null counts as 0, so as not raised.
 */
export const isStatueRaised = (statue: number | null): boolean => ((statue ?? 0) & 0x81) !== 0

/** How full each part of the energy is, from 0 to 1; null for a tank that the player has not found. */
export const energySegments = ({ currentEnergy, energyTanks }: MetroidState): (number | null)[] =>
  Array.from({ length: 1 + TANKS_MAX }, (_, at) => {
    // The first segment needs no tank and so is never null. With 140 energy and two tanks the
    // parts are 1, 1 and (140 - 130) / 100 = 0.1.
    if (at > Math.min(TANKS_MAX, energyTanks ?? 0)) return null
    const [base, size] = at === 0 ? [0, ENERGY_FIRST] : [ENERGY_FIRST + (at - 1) * ENERGY_TANK, ENERGY_TANK]
    return Math.min(1, Math.max(0, ((currentEnergy ?? 0) - base) / size))
  })

/** Where the preview is, up to which share of the game. */
export const METROID_PREVIEW_STAGES = [
  { until: 20, areaId: BRINSTAR },
  { until: 46, areaId: BRINSTAR },
  { until: 66, areaId: 17 },
  { until: 76, areaId: 18 },
  { until: 88, areaId: 20 },
  { until: 101, areaId: 19 },
]

const STATUE_RAISED = 0x82

/** What a game looks like this far through, from 0 to 100. */
export function metroidPreviewState(progress: number): MetroidState {
  const p = Math.min(100, Math.max(0, progress))
  // Finds a stage for 100 too, as the last one ends at 101. The stages must stay sorted by until,
  // since the first match is taken.
  const { areaId } = METROID_PREVIEW_STAGES.find(({ until }) => p < until)!
  const energyTanks = Math.min(TANKS_MAX, Math.floor(p / 16))
  const maxEnergy = ENERGY_FIRST + ENERGY_TANK * energyTanks
  const maxMissiles = MISSILES_CONTAINER * Math.floor((p / 100) * 21)
  // Turns minutes back into counts of 256 pictures, the reverse of metroidGameTime: at 34 it is 46
  // minutes, or 647 counts.
  const time = Math.max(0, Math.round((3600 * Math.round(1.35 * p)) / 256))
  const seen = new Map<MetroidCategory, number>()
  const trackedItems = METROID_TRACKED_ITEMS.map(({ name, category }) => {
    const total = METROID_TRACKED_ITEMS.filter((item) => item.category === category).length
    const at = seen.get(category) ?? 0
    seen.set(category, at + 1)
    // The power lets the finds lag behind the progress: at 50, ten things of a kind would give 10
    // × 0.406, rounded to 4. Entries without a name are kept here, under the name of their
    // category.
    return { name: name || category, category, obtained: at < Math.min(total, Math.round(total * (p / 100) ** 1.3)) }
  })
  return {
    gameMode: 0,
    areaId,
    areaName: areaNameOf(areaId),
    mapPosX: 18,
    mapPosY: 22,
    scrollDirection: 3,
    scrollX: 0,
    scrollY: 0,
    ppuNameTable: 0,
    samusNameTable: 0,
    currentEnergy: p > 0 ? Math.round(maxEnergy * (0.42 + (p / 100) * 0.55)) : maxEnergy,
    maxEnergy,
    energyTanks,
    gear: METROID_EQUIPMENT.filter(({ from }) => p >= from).map(({ id }) => id),
    missiles: Math.round(0.6 * maxMissiles),
    maxMissiles,
    kraidStatue: p >= 84 ? STATUE_RAISED : 0,
    ridleyStatue: p >= 96 ? STATUE_RAISED : 0,
    samusAgeLo: time % 256,
    samusAgeMid: (time >> 8) % 256,
    samusAgeHi: time >> 16,
    trackedItems,
  }
}
