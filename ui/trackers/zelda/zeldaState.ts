/*
 * Decodes a running game's memory into a plain ZeldaState, answers questions about that state, and
 * makes up sample states for a preview. zeldaDecode reads RAM in one pass, and for levels 1 to 9
 * it adds what levelInfoRead finds in a separate block that has to match the level. That block's
 * last good result is kept at module level, so a decode can depend on an earlier one. The small
 * functions after it work on a state alone, without the emulator. zeldaPreviewState builds the
 * same shape from a progress number and needs no memory at all.
 */
import { CoreMemoryId, coreMemoryReadAsync, type MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { createMemoryRangeReader } from '../../webEmulator/memory/memoryRangeReader'
import { clampRound } from '../kit/flagBits'
import type { MapCellPlace } from '../kit/map/dynamicMap'
import { SLOT, ZELDA_INVENTORY, type ZeldaItemId } from './zeldaTables'

/** Rooms are numbered row by row, 16 in each. */
export interface ZeldaState {
  /**
   * In a decoded state, null in the fields read from single bytes means that the byte could not be
   * read, which is not the same as 0 or false.
   */
  gameMode: number | null
  saveSlot: number | null
  /** 1 for the second one. */
  quest: number | null
  /** 0 is the overworld. */
  level: number | null
  mapCol: number | null
  mapRow: number | null
  bombs: number | null
  maxBombs: number | null
  /** One bit for each level, as in the next two. */
  triforceBits: number | null
  lastBossDefeated: boolean | null
  compassBits: number | null
  mapBits: number | null
  level9Compass: boolean | null
  level9Map: boolean | null
  selectedItemSlot: number | null
  /**
   * zeldaDecode leaves out items that a better one replaces, while zeldaPreviewState keeps both,
   * so look for each tier of a line as zeldaAvailableSlots does.
   */
  inventory: ZeldaItemId[]
  overworldVisited: number[]
  overworldItemTaken: number[]
  overworldStairsFound: number[]
  /**
   * Room numbers from a block of flags that several levels share, so the list alone does not tell
   * which of those dungeons a room belongs to.
   */
  dungeonMapped: number[]
  /** Of the map that the rooms belong to. */
  regionKey: string | null
  compassTargetLocation: number | null
  /** By how many columns the game's own map of the dungeon is turned. */
  submenuMapRotation: number
  /**
   * Rooms that the level's own layout bytes mark, already turned back by submenuMapRotation, so
   * they can be compared with the other room numbers.
   */
  dungeonLayoutRooms: number[]
}

/**
 * Both ends are included: 0x16 and 0xeb are themselves read, and the last late dungeon flag is
 * 0x77f + 127 = 0x7fe. An address that zeldaDecode or the inventory table newly needs must lie
 * within one of these ranges.
 */
const RAM_RANGES = [
  { start: 0x10, end: 0x16 },
  { start: 0xe0, end: 0xeb },
  { start: 0x62d, end: 0x62f },
  { start: 0x656, end: 0x7fe },
]
export const SELECTED_SLOT = 0x656
const ROOMS = 128
const COLUMNS = 16
/**
 * One byte for each of the 128 rooms, so the three blocks follow one another without a gap: 0x67f
 * + 0x80 = 0x6ff, and 0x6ff + 0x80 = 0x77f.
 */
const OVERWORLD_FLAGS = 0x67f
const DUNGEON_FLAGS = 0x6ff
const LATE_DUNGEON_FLAGS = 0x77f

/**
 * Column 7 of row 3 is 16 * 3 + 7 = 55. The column has to be 0 to 15 already, or the number falls
 * in another row; columnWrap sees to that.
 */
export const roomOf = ({ col, row }: MapCellPlace): number => COLUMNS * row + col
/** Columns of a dungeon's map go round. */
export const columnWrap = (column: number): number => ((column % COLUMNS) + COLUMNS) % COLUMNS

/**
 * The stored quest counts from 0 and the key from 1. An unknown quest gets the key of the first.
 */
export const overworldKey = (quest: number | null): string => `overworld-q${quest === 1 ? 2 : 1}`
/**
 * Level 0 gives an overworld key, and level 3 in the first quest gives "dungeon-q1-3". An unknown
 * level has no key, since its rooms could belong to any map.
 */
const regionKeyOf = (level: number | null, quest: number | null) =>
  level === null ? null : level === 0 ? overworldKey(quest) : `dungeon-q${quest === 1 ? 2 : 1}-${level}`

export function zeldaDecode(emulator: MemoryEmulator): ZeldaState | null {
  const reader = createMemoryRangeReader(emulator, RAM_RANGES)
  if (!reader) return null
  const { readU8 } = reader
  // Keeps an unreadable byte as null, so that "not known" does not turn into "not held".
  const flag = (address: number) => {
    const byte = readU8(address)
    return byte === null ? null : byte !== 0
  }
  // Lists the rooms whose byte has at least one of the given bits. With 0x90, either 0x80 or 0x10
  // is enough. Unreadable bytes count as 0, so their rooms are left out.
  const rooms = (base: number, bits: number) =>
    Array.from({ length: ROOMS }, (_, room) => room).filter((room) => ((readU8(base + room) ?? 0) & bits) !== 0)

  const [gameMode, level, saveSlot, place] = [readU8(0x12), readU8(0x10), readU8(0x16), readU8(0xeb)]
  // The three slots have a byte each from 0x62d on, so slot 2 reads 0x62f, the end of its range. A
  // higher slot number would read past it and leaves the quest null.
  const quest = saveSlot !== null && saveSlot <= 2 ? Number(readU8(0x62d + saveSlot) === 1) : null
  // Tiers that share an address are all owned up to the value there: with 2 at 0x657, both
  // woodenSword and whiteSword pass. isReplaced then drops woodenSword, because whiteSword is
  // owned too.
  const owned = ZELDA_INVENTORY.filter(({ address, least }) => (readU8(address) ?? 0) >= least)
  // Looks only at the item's own replacedBy and follows no chain, so a first tier has to name
  // every later one, as woodenSword does.
  const isReplaced = (item: (typeof owned)[number]) =>
    'replacedBy' in item && owned.some(({ id }) => (item.replacedBy as readonly string[]).includes(id))
  // The room byte holds the row in its high half and the column in its low half: 0x37 is row 3,
  // column 7. Levels from 7 up take their mapped rooms from the later block. The fields of
  // LevelInfo are spread in last, with NO_INFO standing in outside levels 1 to 9.
  return {
    gameMode,
    level,
    saveSlot,
    quest,
    regionKey: regionKeyOf(level, quest),
    mapCol: place === null ? null : place % COLUMNS,
    mapRow: place === null ? null : place >> 4,
    bombs: readU8(0x658),
    maxBombs: readU8(0x67c),
    triforceBits: readU8(0x671),
    compassBits: readU8(0x667),
    mapBits: readU8(0x668),
    selectedItemSlot: readU8(SELECTED_SLOT),
    lastBossDefeated: flag(0x672),
    level9Compass: flag(0x669),
    level9Map: flag(0x66a),
    inventory: owned.filter((item) => !isReplaced(item)).map(({ id }) => id),
    overworldVisited: rooms(OVERWORLD_FLAGS, 0xff),
    overworldItemTaken: rooms(OVERWORLD_FLAGS, 0x90),
    overworldStairsFound: rooms(OVERWORLD_FLAGS, 0x40),
    dungeonMapped: rooms((level ?? 0) >= 7 ? LATE_DUNGEON_FLAGS : DUNGEON_FLAGS, 0x20),
    ...(level !== null && level >= 1 && level <= 9 ? levelInfoRead(emulator, level, gameMode) : NO_INFO),
  }
}

type LevelInfo = Pick<ZeldaState, 'compassTargetLocation' | 'submenuMapRotation' | 'dungeonLayoutRooms'>

const NO_INFO: LevelInfo = { compassTargetLocation: null, submenuMapRotation: 0, dungeonLayoutRooms: [] }
/**
 * The same block at two addresses, one for each way of reading it; the other numbers are offsets
 * into it. The layout takes one byte for each column, so 18 + 16 gives the length of 34.
 */
const INFO = { address: 0x6bab, inSaveRam: 0xbab, length: 34, level: 6, target: 3, layout: 18 }
const MODE_ENTERING = 2

/**
 * Replaced only by bytes that name the level asked for. Until such bytes come, a call for the same
 * level gets this result again and a call for another level gets NO_INFO.
 */
let lastInfo: { level: number; info: LevelInfo } | undefined

/** What the game has loaded of the dungeon that the player is in. It comes later than the player does. */
function levelInfoRead(emulator: MemoryEmulator, level: number, gameMode: number | null): LevelInfo {
  const held = lastInfo?.level === level ? lastInfo.info : NO_INFO
  // In this mode the block is not read at all, so what was held for the level stays.
  if (gameMode === MODE_ENTERING) return held
  // The block names its own level, which shows whether it is about the dungeon asked for or still
  // about another. Null bytes never match.
  const isOfLevel = (bytes: ArrayLike<number> | null) => bytes?.[INFO.level] === level
  const later = coreMemoryReadAsync(emulator, INFO.address, INFO.length)
  // Save RAM is read only when the first read gave nothing or the block of another level, and its
  // bytes must pass the same check.
  const bytes = isOfLevel(later) ? later : saveRamRead(emulator)
  if (!bytes || !isOfLevel(bytes)) return held
  const info = levelInfoOf(bytes)
  lastInfo = { level, info }
  return info
}

/**
 * Unreadable bytes become 0. If that happens to the level byte, the caller refuses the block,
 * because it asks for levels from 1 up.
 */
function saveRamRead(emulator: MemoryEmulator): number[] | null {
  const [start, end] = [INFO.inSaveRam, INFO.inSaveRam + INFO.length - 1]
  const reader = createMemoryRangeReader(emulator, [{ start, end }], CoreMemoryId.SAVE_RAM)
  return reader && Array.from({ length: INFO.length }, (_, at) => reader.readU8(start + at) ?? 0)
}

/**
 * Each layout byte is a column, with row 0 in the top bit. With a rotation of 3, a byte of 0x81 in
 * column 5 gives column 2, rows 0 and 7: rooms 2 and 114. Column 1 would wrap from -2 to 14. A
 * target of 0 or of 128 and more is no room and becomes null.
 */
export function levelInfoOf(bytes: ArrayLike<number>): LevelInfo {
  const [rotation, target] = [bytes[0]! & 15, bytes[INFO.target]!]
  const dungeonLayoutRooms: number[] = []
  for (let column = 0; column < COLUMNS; column++)
    for (let row = 0; row < 8; row++)
      if ((bytes[INFO.layout + column]! >> (7 - row)) & 1)
        dungeonLayoutRooms.push(roomOf({ col: columnWrap(column - rotation), row }))
  const isRoom = target >= 1 && target < ROOMS
  return { compassTargetLocation: isRoom ? target : null, submenuMapRotation: rotation, dungeonLayoutRooms }
}

const MODES_PLAYED = [2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 16, 17]
/**
 * Each fallback is a value that fails its own test (slot 3, level 10, mode 0), so a state with one
 * of these bytes unread is not live.
 */
export const zeldaIsLive = (state: ZeldaState | null): boolean =>
  state !== null && (state.saveSlot ?? 3) <= 2 && (state.level ?? 10) <= 9 && MODES_PLAYED.includes(state.gameMode ?? 0)

/**
 * The overworld has rows 0 to 7 only; a higher row there would give a number past 127, so it
 * counts as no room.
 */
export function zeldaCurrentRoom({ level, mapCol, mapRow }: ZeldaState): number | null {
  if (mapCol === null || mapRow === null) return null
  return level === 0 && mapRow > 7 ? null : roomOf({ col: mapCol, row: mapRow })
}

/**
 * Level 1 is bit 0, so bits of 5 mean levels 1 and 3. Level 9 has no bit in these bytes, and level
 * 0 would shift by -1, so both give false.
 */
const levelBit = (bits: number | null, level: number) =>
  level >= 1 && level <= 8 && (((bits ?? 0) >> (level - 1)) & 1) === 1

export const isPieceHeld = ({ triforceBits }: ZeldaState, level: number): boolean => levelBit(triforceBits, level)
/**
 * Level 9 has no triforce piece, so the defeat of the last boss counts for it.
 */
export const isLevelCleared = (state: ZeldaState, level: number): boolean =>
  level === 9 ? state.lastBossDefeated === true : isPieceHeld(state, level)
export const hasLevelMap = ({ mapBits, level9Map, level }: ZeldaState): boolean =>
  level === 9 ? level9Map === true : levelBit(mapBits, level ?? 0)
export const hasLevelCompass = ({ compassBits, level9Compass, level }: ZeldaState): boolean =>
  level === 9 ? level9Compass === true : levelBit(compassBits, level ?? 0)

/** What the player can take with the B button, in the order of the game's menu. */
export function zeldaAvailableSlots({ inventory, bombs }: Pick<ZeldaState, 'inventory' | 'bombs'>): number[] {
  const has = (...ids: ZeldaItemId[]) => ids.some((id) => inventory.includes(id))
  const hasPotion = has('lifePotion', 'secondPotion')
  const slots: [slot: number, isThere: boolean][] = [
    [0, has('boomerang', 'magicalBoomerang')],
    [SLOT.bombs, (bombs ?? 0) > 0],
    [SLOT.arrow, has('bow') && has('arrow', 'silverArrow')],
    [4, has('blueCandle', 'redCandle')],
    [5, has('recorder')],
    [6, has('bait')],
    [SLOT.potion, hasPotion],
    [8, has('magicalRod')],
    [SLOT.letter, has('letter') && !hasPotion],
  ]
  return slots.filter(([, isThere]) => isThere).map(([slot]) => slot)
}

/**
 * Each stage runs up to its until, which is not included, and findIndex takes the first that fits,
 * so the rows must stay in rising order. The last ends at 101 so that a progress of 100 still
 * finds one.
 */
const PREVIEW_STAGES = [
  { until: 10, level: 0, col: 7, row: 7 },
  { until: 16, level: 1, col: 3, row: 7 },
  { until: 24, level: 0, col: 5, row: 3 },
  { until: 33, level: 2, col: 5, row: 6 },
  { until: 47, level: 0, col: 11, row: 4 },
  { until: 57, level: 4, col: 2, row: 5 },
  { until: 66, level: 0, col: 14, row: 1 },
  { until: 72, level: 6, col: 4, row: 2 },
  { until: 93, level: 0, col: 12, row: 6 },
  { until: 101, level: 9, col: 4, row: 0 },
]
/**
 * An item is held from its threshold on. The rows need no order by threshold, since each is tested
 * by itself.
 */
const PREVIEW_ITEMS: readonly (readonly [from: number, id: ZeldaItemId])[] = [
  ...([
    [2, 'woodenSword'],
    [8, 'blueCandle'],
    [12, 'boomerang'],
    [20, 'arrow'],
    [24, 'letter'],
    [28, 'lifePotion'],
    [30, 'whiteSword'],
    [34, 'blueRing'],
    [40, 'magicalBoomerang'],
    [52, 'secondPotion'],
    [64, 'redCandle'],
    [82, 'redRing'],
    [86, 'magicalSword'],
    [94, 'silverArrow'],
  ] as const),
  ...([
    [16, 'raft'],
    [18, 'powerBracelet'],
    [26, 'bow'],
    [36, 'bait'],
    [44, 'recorder'],
    [48, 'magicalShield'],
    [58, 'stepLadder'],
    [72, 'magicalRod'],
    [78, 'magicalKey'],
    [88, 'book'],
  ] as const),
]
const PREVIEW_PIECES = [14, 22, 32, 46, 56, 70, 80, 92]

/** What a game looks like this far through, from 0 to 100. */
export function zeldaPreviewState(progress: number): ZeldaState {
  // At 54 the stage is level 4, which began at 47 and ends at 57, so share is 7 / 10 and both map
  // and compass are held. Four pieces are reached, which makes triforceBits 2 ** 4 - 1 = 15, the
  // bits of levels 1 to 4.
  const t = Math.min(100, Math.max(0, progress))
  const at = PREVIEW_STAGES.findIndex(({ until }) => t < until)
  const { until, level, col, row } = PREVIEW_STAGES[at]!
  const from = PREVIEW_STAGES[at - 1]?.until ?? 0
  const share = (t - from) / Math.max(1, until - from)
  const isDungeon = level > 0
  // Takes the rooms in a circle around the current one, with 14 columns as a reach of 1. At
  // progress 0 the reach is 0.08, or 1.12 columns: the room itself and its direct neighbours.
  const roomsWithin = (reach: number) =>
    Array.from({ length: ROOMS }, (_, room) => room).filter(
      (room) => Math.hypot((room % COLUMNS) - col, (room >> 4) - row) / 14 < reach,
    )
  // On the overworld the circle grows with progress; in a dungeon it sways between 0.6 and about
  // 0.77, which stays within the 0.98 used for the layout.
  const reach = isDungeon ? 0.6 + ((7 * t) % 10) / 60 : Math.min(1, 0.08 + (0.92 * t) / 100)
  const [hasMap, hasCompass] = [isDungeon && share > 0.3, isDungeon && share > 0.6]
  // Level 9 gets no bit here and has its own two flags instead, as levelBit expects.
  const bit = (isHeld: boolean) => (isHeld && level <= 8 ? 1 << (level - 1) : 0)
  const maxBombs = 8 + 4 * Math.floor(t / 30)
  const bombs = clampRound((((11 * t) % 10) * maxBombs) / 10, 0, maxBombs)
  const inventory = PREVIEW_ITEMS.filter(([threshold]) => t >= threshold).map(([, id]) => id)
  return {
    gameMode: 5,
    saveSlot: 0,
    quest: 0,
    level,
    mapCol: col,
    mapRow: row,
    regionKey: regionKeyOf(level, 0),
    bombs,
    maxBombs,
    inventory,
    selectedItemSlot: zeldaAvailableSlots({ inventory, bombs })[0] ?? 0,
    triforceBits: 2 ** PREVIEW_PIECES.filter((threshold) => t >= threshold).length - 1,
    lastBossDefeated: t >= 100,
    mapBits: bit(hasMap),
    compassBits: bit(hasCompass),
    level9Map: level === 9 && hasMap,
    level9Compass: level === 9 && hasCompass,
    compassTargetLocation: hasCompass ? roomOf({ col: columnWrap(col + 3), row: (row + 2) % 8 }) : null,
    overworldVisited: roomsWithin(reach),
    overworldItemTaken: roomsWithin(0.45 * reach),
    overworldStairsFound: [],
    submenuMapRotation: 0,
    dungeonMapped: isDungeon ? roomsWithin(reach) : [],
    dungeonLayoutRooms: isDungeon ? roomsWithin(0.98) : [],
  }
}
