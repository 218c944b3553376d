import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'

export interface RygarState {
  tone: number | null
  /** Experience. */
  last: number | null
  mind: number | null
  /** Two for each segment of the bar, as `maxHp`. */
  hp: number | null
  maxHp: number | null
  attackAssailCount: number | null
  /** Not 0 while a game is in progress. */
  playHints: number
  topRowItems: string[]
  bottomRowItems: string[]
}

const RANGES = [
  { start: 0x1c, end: 0x34 },
  { start: 0xc0, end: 0xcf },
]
const PLAY_HINTS = [0x1c, 0x20, 0x2e, 0x2f, 0x34]

type ItemBit = readonly [bit: number, name: string]
/** Bits of the upper half of $C0 and of $C1. */
const TOP_ROW: readonly ItemBit[] = [
  [8, 'Grappling Hook'],
  [4, 'Wind Pulley'],
  [2, 'Crossbow'],
]
const BOTTOM_ROW: readonly ItemBit[] = [
  [1, 'Life Potion'],
  [2, 'Pegasus Flute'],
  [4, 'Coat of Arms'],
  [8, "Indora's Armor"],
]
const itemsOf = (byte: number, row: readonly ItemBit[]) => row.flatMap(([bit, name]) => ((byte >> 4) & bit ? name : []))

/** `from` is the share of the way through the game from which the preview has the item. */
export const RYGAR_ITEMS = [
  { name: 'Grappling Hook', sprite: 'grapple', from: 12, isTopRow: true },
  { name: 'Wind Pulley', sprite: 'pulley', from: 30, isTopRow: true },
  { name: 'Crossbow', sprite: 'crossbow', from: 42, isTopRow: true },
  { name: "Indora's Armor", sprite: 'armor', from: 58, isTopRow: false },
  { name: 'Coat of Arms', sprite: 'coat', from: 70, isTopRow: false },
  { name: 'Life Potion', sprite: 'potion', from: 82, isTopRow: false },
  { name: 'Pegasus Flute', sprite: 'flute', from: 94, isTopRow: false },
] as const

export const RYGAR_SEGMENTS_MAX = 12
export const rygarHpSegments = (hp: number): number => (hp < 2 ? 0 : Math.min(RYGAR_SEGMENTS_MAX, hp >> 1))

/** The experience that brings the fourth segment, the fifth, and so on. */
const HP_THRESHOLDS = [48, 96, 192, 336, 496, 992, 2000, 3000, 4000]
const SEGMENTS_AT_START = 3

/** How much experience the next segment still takes; null where there is none to come. */
export function rygarLastMissing({ last, maxHp }: RygarState): number | null {
  if (last === null || maxHp === null || rygarHpSegments(maxHp) >= RYGAR_SEGMENTS_MAX) return null
  return Math.max(0, HP_THRESHOLDS[Math.max(0, rygarHpSegments(maxHp) - SEGMENTS_AT_START)]! - last)
}

export function rygarDecode(emulator: MemoryEmulator): RygarState | null {
  const reader = createMemoryRangeReader(emulator, RANGES)
  if (!reader) return null
  return {
    tone: reader.readU16LE(0xc6),
    last: reader.readU16LE(0xc8),
    mind: reader.readU8(0xc3),
    hp: reader.readU8(0xcb),
    maxHp: reader.readU8(0xca),
    attackAssailCount: reader.readU8(0xcd),
    playHints: PLAY_HINTS.reduce((hints, address) => hints | (reader.readU8(address) ?? 0), 0),
    topRowItems: itemsOf(reader.readU8(0xc0) ?? 0, TOP_ROW),
    bottomRowItems: itemsOf(reader.readU8(0xc1) ?? 0, BOTTOM_ROW),
  }
}

const isWithin = (value: number | null, least: number, most: number) =>
  value !== null && value >= least && value <= most

export const rygarIsLive = (state: RygarState | null): boolean =>
  state !== null &&
  state.playHints !== 0 &&
  isWithin(state.maxHp, 2, 25) &&
  isWithin(state.hp, 0, 25) &&
  isWithin(state.mind, 0, 8) &&
  isWithin(state.attackAssailCount, 0, 10)

/** What a game looks like this far through, from 0 to 100. */
export function rygarPreviewState(progress: number): RygarState {
  const percent = Math.min(100, Math.max(0, progress))
  const share = percent / 100
  const segments = Math.min(RYGAR_SEGMENTS_MAX, SEGMENTS_AT_START + Math.round(9 * share))
  const items = (isTop: boolean) =>
    RYGAR_ITEMS.filter(({ from, isTopRow }) => isTopRow === isTop && percent >= from).map(({ name }) => name)
  return {
    tone: 50 * Math.round((2500 * share ** 1.2) / 50),
    last: percent >= 100 ? 0 : Math.min(4, 1 + Math.floor(4 * share)),
    mind: Math.round(0.7 * Math.min(8, Math.round(8 * share))),
    hp: 2 * (percent === 0 ? segments : Math.max(1, Math.round(segments * (0.55 + 0.45 * share)))),
    maxHp: 2 * segments,
    attackAssailCount: Math.round(10 * share),
    playHints: 11,
    topRowItems: items(true),
    bottomRowItems: items(false),
  }
}
