/*
 * Turns bytes of the console's memory into one state object for the tracker, and makes the same
 * kind of object from a progress figure for a preview. Both ways first build a RawState and hand
 * it to stateOf, so cells, region, owned items and counts follow one set of rules. olympusDecode
 * gives null when no reader can be made, and olympusIsPlausible takes that null as well as states
 * that don't look like play. The item tables decide which flag bits are looked up.
 */
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader, type MemoryRange } from '../../webEmulator/memory/memoryRangeReader'
import { clampRound, flagBitGet, flagBitSet } from '../kit/flagBits'
import {
  AMBROSIA_BITS,
  FRAGMENT_BITS,
  KEY_BIT,
  NECTAR_BIT,
  OLYMPUS_EQUIPMENT,
  OLYMPUS_REGIONS,
  OLYMPUS_SACRED_ITEMS,
  OLYMPUS_WEAPONS,
  STAFF_FIRE_BIT,
} from './olympusTables'

export interface OlympusState {
  /** What the game shows: play, or one of its other screens. */
  gui: number
  music: number
  hp: number
  hpMax: number
  /** Cells of the stamina bar, four points each. */
  life: number
  lifeCap: number
  olives: number
  skins: number
  /**
   * The byte as read. Several values can stand for one region, so look places up by regionId
   * instead.
   */
  location: number
  region: string
  /**
   * Null for a location above 11, for which region then reads 'Greece'.
   */
  regionId: number | null
  selectedWeapon: number
  selectedTool: number
  /**
   * Five bytes, enough for bit numbers 0 to 39; the highest that the tables use is 33.
   */
  flags: number[]
  /** One for each row of the item's table. */
  weapons: boolean[]
  sacred: boolean[]
  equipment: boolean[]
  fragments: number
  ambrosia: number
  nectarFull: boolean
  staffFire: boolean
  keyOwned: boolean
}

// Addresses in the console's memory.
const GUI = 0x00
const STAMINA = 0x4a
const LOCATION = 0xdf
const STAMINA_MAX = 0xef
const FLAGS = 0xf0
const MUSIC = 0xf5
const OLIVES_ONES = 0xe0
const OLIVES_TENS = 0xe1
const SKINS = 0xe2
export const SELECTED_WEAPON = 0x6e
export const SELECTED_TOOL = 0x6f

/**
 * olympusDecode's reader is made from these ranges alone, so an address it reads has to lie in one
 * of them. The last range runs from 0xdf to 0xf5 and so takes in the olives, skins, stamina
 * maximum and flags as well.
 */
export const OLYMPUS_RAM_RANGES: readonly MemoryRange[] = [
  { start: GUI, end: GUI },
  { start: STAMINA, end: STAMINA },
  { start: SELECTED_WEAPON, end: SELECTED_TOOL },
  { start: LOCATION, end: MUSIC },
]

const POINTS_PER_CELL = 4
const TARTARUS = 8
const LOCATION_LAST = 11

/**
 * Locations 8 to 11 all become region 8, the last row of OLYMPUS_REGIONS: 5 stays 5, 10 becomes 8,
 * and 12 gives null.
 */
const regionIdOf = (location: number): number | null => (location > LOCATION_LAST ? null : Math.min(location, TARTARUS))

type RawState = Pick<
  OlympusState,
  'gui' | 'music' | 'hp' | 'hpMax' | 'olives' | 'skins' | 'location' | 'selectedWeapon' | 'selectedTool' | 'flags'
>

/**
 * Adds the derived fields. The three lists keep the row order of their tables, since other code
 * pairs them with the rows by place.
 */
function stateOf(raw: RawState): OlympusState {
  const { hp, hpMax, flags } = raw
  const regionId = regionIdOf(raw.location)
  const has = (bit: number) => flagBitGet(flags, bit)
  const count = (bits: readonly number[]) => bits.filter(has).length
  const owned = (items: readonly { bit: number }[]) => items.map(({ bit }) => has(bit))
  // Cells are rounded down: 30 points give 7 cells, and 3 points give 0 although hp is still 3.
  return {
    ...raw,
    life: Math.floor(Math.max(0, hp) / POINTS_PER_CELL),
    lifeCap: Math.floor(Math.max(0, hpMax) / POINTS_PER_CELL),
    regionId,
    region: regionId === null ? 'Greece' : OLYMPUS_REGIONS[regionId]!.name,
    weapons: owned(OLYMPUS_WEAPONS),
    sacred: owned(OLYMPUS_SACRED_ITEMS),
    equipment: owned(OLYMPUS_EQUIPMENT),
    fragments: count(FRAGMENT_BITS),
    ambrosia: count(AMBROSIA_BITS),
    nectarFull: has(NECTAR_BIT),
    staffFire: has(STAFF_FIRE_BIT),
    keyOwned: has(KEY_BIT),
  }
}

export function olympusDecode(emulator: MemoryEmulator): OlympusState | null {
  const reader = createMemoryRangeReader(emulator, OLYMPUS_RAM_RANGES)
  if (!reader) return null
  // A byte that the reader can't give counts as 0, so the decoded fields are numbers throughout.
  const byte = (address: number) => reader.readU8(address) ?? 0
  // The olives are stored as two decimal digits, a byte each: tens 4 and ones 7 make 47. If either
  // is above 9 it is no digit, and the count becomes 0.
  const [ones, tens] = [byte(OLIVES_ONES), byte(OLIVES_TENS)]
  return stateOf({
    gui: byte(GUI),
    music: byte(MUSIC),
    hp: byte(STAMINA),
    hpMax: byte(STAMINA_MAX),
    olives: ones > 9 || tens > 9 ? 0 : 10 * tens + ones,
    skins: Math.min(20, byte(SKINS)),
    location: byte(LOCATION),
    selectedWeapon: byte(SELECTED_WEAPON),
    selectedTool: byte(SELECTED_TOOL),
    flags: [0, 1, 2, 3, 4].map((place) => byte(FLAGS + place)),
  })
}

/**
 * One match in either list is enough for olympusIsPlausible to reject the state, whatever the
 * other fields hold.
 */
const SCREENS_WITHOUT_PLAY = [0x99, 0x3f, 0x1d]
const MUSIC_WITHOUT_PLAY = [0x0d, 0x0f, 0x10]

/** Whether the memory tells of a game in progress, and not of a title screen or of what the console was started with. */
export const olympusIsPlausible = (state: OlympusState | null): state is OlympusState =>
  state !== null &&
  !SCREENS_WITHOUT_PLAY.includes(state.gui) &&
  !MUSIC_WITHOUT_PLAY.includes(state.music) &&
  state.location <= LOCATION_LAST &&
  state.hpMax >= 8 &&
  state.hpMax <= 120 &&
  state.selectedWeapon <= 3 &&
  (state.weapons[0] === true || state.hpMax >= 16)

/**
 * Each place here belongs to the same place in FRAGMENT_BITS, as AMBROSIA_FROM does to
 * AMBROSIA_BITS, so the lists must stay equally long.
 */
const FRAGMENTS_FROM = [28, 52, 78]
const AMBROSIA_FROM = [24, 48, 60, 72, 88]
const STAFF_FIRE_FROM = 62
const SALAMANDER_FROM = 70
const PITCHER_FROM = 34

/** What a game looks like this far through, from 0 to 100. */
export function olympusPreviewState(progress: number): OlympusState {
  const p = Math.min(100, Math.max(0, progress))
  /** A share that goes up and down with the progress. */
  const wave = (factor: number) => ((factor * p) % 10) / 10
  const isReached = (from: number) => p >= from
  const flags = [0, 0, 0, 0, 0]
  for (const { bit, from } of [...OLYMPUS_WEAPONS, ...OLYMPUS_SACRED_ITEMS, ...OLYMPUS_EQUIPMENT])
    if (isReached(from)) flagBitSet(flags, bit)
  for (const [place, from] of AMBROSIA_FROM.entries()) if (isReached(from)) flagBitSet(flags, AMBROSIA_BITS[place]!)
  for (const [place, from] of FRAGMENTS_FROM.entries()) if (isReached(from)) flagBitSet(flags, FRAGMENT_BITS[place]!)
  if (isReached(STAFF_FIRE_FROM)) flagBitSet(flags, STAFF_FIRE_BIT)
  // The pitcher alternates between full and empty as the preview moves on: empty at 36, full at 37
  // and 38.
  if (isReached(PITCHER_FROM) && p % 3 !== 0) flagBitSet(flags, NECTAR_BIT)
  // At 50, two ambrosias are reached, which makes 16 + 16 = 32 points; all five make 56.
  const hpMax = Math.min(56, 16 + 8 * AMBROSIA_FROM.filter(isReached).length)
  // The first region starts at 0, so one is found for any clamped progress. The rows must stay
  // sorted by `from` for the last match to be the furthest.
  const location = OLYMPUS_REGIONS.findLast(({ from }) => isReached(from))!.id
  // At 50, hpMax is 32 and the wave is 0, so hp is 14 and shows as 3 of 8 cells. The selected
  // items are the last reached in table order, not by `from`: from 34 until 76 the tool is the
  // pitcher, id 6.
  return stateOf({
    gui: 0,
    music: location,
    hp: Math.max(4, Math.round(hpMax * (0.45 + wave(7) * 0.5))),
    hpMax,
    olives: clampRound(15 + wave(13) * 70, 0, 99),
    skins: isReached(SALAMANDER_FROM) ? 0 : clampRound((p - 52) * 1.6, 0, 20),
    location,
    selectedWeapon: OLYMPUS_WEAPONS.findLast(({ from }) => isReached(from))?.id ?? 0,
    selectedTool: OLYMPUS_SACRED_ITEMS.findLast(({ from }) => isReached(from))?.id ?? 0,
    flags,
  })
}
