import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { type DifficultyProfile, phantasyStar1Difficulty } from './phantasyStar1Difficulty'
import { phantasyStar1ScaleRewards } from './phantasyStar1Rewards'

export interface PhantasyStar1Member {
  /** Bit 7 for poison, bit 6 for a curse. */
  status: number
  hp: number
  tp: number
  exp: number
  level: number
  hpMax: number
  tpMax: number
  attack: number
  defense: number
  weapon: number
  armor: number
  shield: number
}

/** In the order in which the game has them. */
export const PHANTASY_STAR1_CHARACTERS = [
  { key: 'alis', name: 'Alis' },
  { key: 'myau', name: 'Myau' },
  { key: 'odin', name: 'Odin' },
  { key: 'noah', name: 'Noah' },
] as const
export type CharacterKey = (typeof PHANTASY_STAR1_CHARACTERS)[number]['key']

export interface PhantasyStar1State extends Record<CharacterKey, PhantasyStar1Member> {
  meseta: number
  /** The first three tell where the party stands; the others only help those who study the game's memory. */
  dungeonProbe: {
    /** From the north, clockwise. */
    dungeonDirection: number
    dungeonPosition: number
    dungeonIndex: number
    idx000cEngineGuess: number
    idx0075FacingGuess: number
    idx125aMapCellGuess: number
    idx125b: number
    idx125c: number
  }
  gameMode: number
  /** The floor's 16 × 16 tiles, row by row. */
  dungeonLayoutTiles: number[]
  /** 0 to 2 is the open land of a planet, 3 is space, and above are towns. */
  mapGroup: number
  locationId: number
  activeDifficulty: DifficultyProfile
  mapMoveRepeatDelay: number
  mapMoveMode: number
}

const GAME_MODE = 0x202
const MOVE_DELAY = 0x265
const LAYOUT = 0xb00
const MESETA = 0x4e0
const SLOTS: Record<CharacterKey, number> = { alis: 0x400, myau: 0x410, odin: 0x420, noah: 0x430 }

const PHANTASY_STAR1_RAM_RANGES = [
  { start: GAME_MODE, end: GAME_MODE },
  { start: MOVE_DELAY, end: MOVE_DELAY },
  { start: LAYOUT, end: 0xbff },
  { start: SLOTS.alis, end: MESETA + 1 },
  { start: 0x00c, end: 0x00c },
  { start: 0x075, end: 0x075 },
  { start: 0x308, end: 0x30e },
  { start: 0x125a, end: 0x125c },
]

/** Also raises what the party wins in battle. Null without a look into the memory. */
export function phantasyStar1Decode(emulator: MemoryEmulator): PhantasyStar1State | null {
  phantasyStar1ScaleRewards(emulator)
  const reader = createMemoryRangeReader(emulator, PHANTASY_STAR1_RAM_RANGES)
  if (!reader) return null
  const read = (address: number) => reader.readU8(address) ?? 0
  const readWord = (address: number) => reader.readU16LE(address) ?? 0
  const memberRead = (slot: number): PhantasyStar1Member => ({
    status: read(slot),
    hp: read(slot + 1),
    tp: read(slot + 2),
    exp: readWord(slot + 3),
    level: read(slot + 5),
    hpMax: read(slot + 6),
    tpMax: read(slot + 7),
    attack: read(slot + 8),
    defense: read(slot + 9),
    weapon: read(slot + 10),
    armor: read(slot + 11),
    shield: read(slot + 12),
  })
  return {
    meseta: readWord(MESETA),
    alis: memberRead(SLOTS.alis),
    myau: memberRead(SLOTS.myau),
    odin: memberRead(SLOTS.odin),
    noah: memberRead(SLOTS.noah),
    dungeonProbe: {
      dungeonDirection: read(0x30a),
      dungeonPosition: read(0x30c),
      dungeonIndex: read(0x30d),
      idx000cEngineGuess: read(0x00c),
      idx0075FacingGuess: read(0x075),
      idx125aMapCellGuess: read(0x125a),
      idx125b: read(0x125b),
      idx125c: read(0x125c),
    },
    gameMode: read(GAME_MODE),
    dungeonLayoutTiles: Array.from({ length: 256 }, (_, tile) => read(LAYOUT + tile)),
    mapGroup: read(0x308),
    locationId: read(0x309),
    activeDifficulty: phantasyStar1Difficulty(),
    mapMoveRepeatDelay: read(MOVE_DELAY),
    mapMoveMode: read(0x30e),
  }
}

/** While the title, the start of a game or its end is shown. */
const phantasyStar1IsHiddenMode = (mode: number): boolean => [0, 1, 2, 3, 16, 17].includes(mode & 0x1f)

/** While the party walks: what it wears then is what attack and defense are compared with. */
export const phantasyStar1IsBaselineMode = (mode: number): boolean => [5, 9, 11, 15].includes(mode)

/** Before a character joins the party, the game has no values for him. */
export function isMemberPresent(member: PhantasyStar1Member): boolean {
  const { exp, level, hpMax, tpMax, attack, defense, weapon, armor, shield } = member
  return [exp, level, hpMax, tpMax, attack, defense, weapon, armor, shield].some((value) => value > 0)
}

/** Whether the memory tells of a game in progress. */
export const isPhantasyStar1StateValid = (state: PhantasyStar1State | null): boolean =>
  state !== null &&
  !phantasyStar1IsHiddenMode(state.gameMode) &&
  PHANTASY_STAR1_CHARACTERS.some(({ key }) => isMemberPresent(state[key]))

export const POISONED = 0x80
export const CURSED = 0x40

export function phantasyStar1StatusLabel(status: number): { label: string; tone: 'normal' | 'warn' } {
  const label = [status & POISONED && 'Poison', status & CURSED && 'Curse'].filter(Boolean)
  if (label.length === 0) return { label: 'Normal', tone: 'normal' }
  return { label: label.length > 1 ? 'P+C' : String(label[0]), tone: 'warn' }
}
