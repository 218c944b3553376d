import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { clampRound, packedDecimalRead } from '../kit/flagBits'
import {
  type Piece,
  SPELLCASTER_ARMOR,
  SPELLCASTER_JOURNEY,
  SPELLCASTER_QUEST_ITEMS,
  SPELLCASTER_SPELLS,
  SPELLCASTER_WEAPONS,
} from './spellCasterTables'

export interface SpellCasterState {
  mode: number
  /** Null for bytes that are no decimal number, as this and `energy` are while the game loads. */
  strength: number | null
  energy: number | null
  /** 0 for none. */
  selectedSpell: number
  weapons: boolean[]
  armor: boolean[]
  quest: boolean[]
  /** Which scene of the adventure is shown. Null in a preview. */
  adventureScreen: number | null
}

export const ADDRESS = { mode: 0x21, selectedSpell: 0x29 }
const STRENGTH = 0x25
const ENERGY = 0x27
const ARMOR = 0x32
const WEAPONS = 0x36
const ADVENTURE_SCREEN = 0x205
const QUEST = 0x2e0
const SPELLCASTER_RAM_RANGES = [
  { start: ADDRESS.mode, end: 0x39 },
  { start: ADVENTURE_SCREEN, end: ADVENTURE_SCREEN },
  { start: QUEST, end: 0x2e7 },
]

const MODE = { other: 4, adventure: 8, action: 9 }
/** Shown as the most strength that Kane can have. */
export const STRENGTH_MAX = 399
export const ENERGY_MAX = 999

const modeIs = (wanted: number) => (mode: number | null | undefined) => ((mode ?? 0) & 0x7f) === wanted
export const spellCasterIsAdventure = modeIs(MODE.adventure)
export const spellCasterIsAction = modeIs(MODE.action)

const hasDecimalDigits = (word: number) => [0, 4, 8, 12].every((shift) => ((word >> shift) & 15) < 10)

export function spellCasterDecode(emulator: MemoryEmulator): SpellCasterState | null {
  const reader = createMemoryRangeReader(emulator, SPELLCASTER_RAM_RANGES)
  if (!reader) return null
  const decimalAt = (address: number) => {
    const word = reader.readU16LE(address)
    return word !== null && hasDecimalDigits(word) ? packedDecimalRead(word) : null
  }
  const ownedFrom = (address: number, pieces: readonly Piece[]) =>
    pieces.map((_, at) => ![null, 0, 0xff].includes(reader.readU8(address + at)))
  return {
    mode: reader.readU8(ADDRESS.mode) ?? 0,
    strength: decimalAt(STRENGTH),
    energy: decimalAt(ENERGY),
    selectedSpell: reader.readU8(ADDRESS.selectedSpell) ?? 0,
    weapons: ownedFrom(WEAPONS, SPELLCASTER_WEAPONS),
    armor: ownedFrom(ARMOR, SPELLCASTER_ARMOR),
    quest: ownedFrom(QUEST, SPELLCASTER_QUEST_ITEMS),
    adventureScreen: reader.readU8(ADVENTURE_SCREEN),
  }
}

/** Whether the memory tells of a game in progress. */
export function spellCasterIsValid(state: SpellCasterState | null): boolean {
  if (!state) return false
  const { mode, strength, energy, selectedSpell } = state
  const isCounted = (value: number | null) => value !== null && value <= ENERGY_MAX
  return (
    Object.values(MODE).some((known) => modeIs(known)(mode)) &&
    isCounted(strength) &&
    isCounted(energy) &&
    selectedSpell <= SPELLCASTER_SPELLS.length
  )
}

/** The stage of the journey in which a scene of the adventure plays; -1 for scenes that tell nothing. */
const stageOfScene = (scene: number | null) =>
  SPELLCASTER_JOURNEY.findIndex(({ scenes }) =>
    scenes.some((each) => {
      const [first, last] = typeof each === 'number' ? [each, each] : each
      return scene !== null && first <= scene && scene <= last
    }),
  )

/** How far Kane has come, from 0 to 100, as his things and the scene tell. */
export function spellCasterRunProgress({ weapons, armor, quest, adventureScreen }: SpellCasterState): number {
  const reached = (pieces: readonly Piece[], owned: readonly boolean[]) =>
    pieces.flatMap(({ from }, at) => (owned[at] ? from : []))
  return Math.max(
    0,
    ...reached(SPELLCASTER_WEAPONS, weapons),
    ...reached(SPELLCASTER_ARMOR, armor),
    ...reached(SPELLCASTER_QUEST_ITEMS, quest),
    SPELLCASTER_JOURNEY[stageOfScene(adventureScreen)]?.from ?? 0,
  )
}

/** The stage of the journey that Kane is at. */
export const spellCasterJourneyIndex = ({ adventureScreen }: SpellCasterState, progress: number): number =>
  Math.max(
    0,
    SPELLCASTER_JOURNEY.findLastIndex(({ from }) => from <= progress),
    stageOfScene(adventureScreen),
  )

/** The most strength that a preview has this far through the game. */
export const strengthCapPreview = (progress: number) => Math.min(STRENGTH_MAX, 20 + Math.round(3.8 * progress))

/** What a game looks like this far through, from 0 to 100. */
export function spellCasterPreviewState(progress: number, isAdventure: boolean): SpellCasterState {
  const p = Math.min(100, Math.max(0, progress))
  const isOwned = ({ from, until = Infinity }: Piece & { until?: number }) => p >= from && p < until
  return {
    mode: isAdventure ? MODE.adventure : MODE.action,
    strength: clampRound(strengthCapPreview(p) * (0.55 + ((7 * p) % 10) * 0.04), 4, STRENGTH_MAX),
    energy: clampRound(20 + 8.6 * p * (((3 * p) % 10) / 10 + 0.2), 0, ENERGY_MAX),
    selectedSpell: 1,
    weapons: SPELLCASTER_WEAPONS.map(isOwned),
    armor: SPELLCASTER_ARMOR.map(isOwned),
    quest: SPELLCASTER_QUEST_ITEMS.map(isOwned),
    adventureScreen: null,
  }
}
