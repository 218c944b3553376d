import type { MapCellPlace } from '../kit/map/dynamicMap'
import {
  columnWrap,
  hasLevelCompass,
  hasLevelMap,
  isPieceHeld,
  overworldKey,
  roomOf,
  type ZeldaState,
  zeldaCurrentRoom,
} from './zeldaState'

/** The screen of the overworld with the way into each level, from the first on. */
export const DUNGEON_ENTRANCES: readonly MapCellPlace[] = [
  { col: 7, row: 3 },
  { col: 12, row: 3 },
  { col: 4, row: 7 },
  { col: 5, row: 4 },
  { col: 11, row: 0 },
  { col: 2, row: 2 },
  { col: 2, row: 4 },
  { col: 13, row: 6 },
  { col: 5, row: 0 },
]

export interface ZeldaMapCell {
  key: string
  isExplored: boolean
  /** The player has not been there, but has found the map of the dungeon, which shows the room. */
  isKnown: boolean
  isEntrance: boolean
  isTarget: boolean
  isPlayer: boolean
  /** The way to the next cell; "dim" where one of the two is only known. */
  right?: 'open' | 'dim'
  down?: 'open' | 'dim'
}

const OVERWORLD_COLS = 16
const DUNGEON_COLS = 8
const ROWS = 8

const clampStart = (start: number) => Math.min(DUNGEON_COLS, Math.max(0, start))

/** Of the 16 columns of a dungeon, 8 are shown: those with its rooms, and always the one with the player. */
export function dungeonWindowStart(layoutColumns: readonly number[], player: number | null): number {
  if (!layoutColumns.length) return player !== null && player >= DUNGEON_COLS ? DUNGEON_COLS : 0
  const first = Math.min(...layoutColumns)
  const width = Math.max(...layoutColumns) - first + 1
  const start = clampStart(width <= DUNGEON_COLS ? first - Math.floor((DUNGEON_COLS - width) / 2) : first)
  if (player === null) return start
  if (player < start) return clampStart(player)
  return player >= start + DUNGEON_COLS ? clampStart(player - DUNGEON_COLS + 1) : start
}

/** The map around the player. `stored` are the rooms that were visited in earlier games, too. */
export function zeldaMapCells(state: ZeldaState, stored: readonly number[]): { cols: number; cells: ZeldaMapCell[] } {
  const { mapCol, mapRow } = state
  const isOverworld = state.level === 0
  const cols = isOverworld ? OVERWORLD_COLS : DUNGEON_COLS
  if (mapCol === null || mapRow === null) return { cols, cells: [] }
  const rotation = isOverworld ? 0 : state.submenuMapRotation
  const shownColumn = (column: number) => columnWrap(column + rotation)
  const layout = new Set(state.dungeonLayoutRooms)
  const player = shownColumn(mapCol)
  const start = isOverworld
    ? 0
    : dungeonWindowStart(
        state.dungeonLayoutRooms.map((room) => shownColumn(room % OVERWORLD_COLS)),
        player,
      )
  const here = zeldaCurrentRoom(state)
  const walked = [...stored, ...(isOverworld ? state.overworldVisited : state.dungeonMapped)]
  const explored = new Set([
    ...walked.filter((room) => isOverworld || layout.has(room)),
    ...(here === null ? [] : [here]),
  ])
  const hasMap = !isOverworld && hasLevelMap(state)
  const target = hasLevelCompass(state) ? state.compassTargetLocation : null
  const entrances = new Map(DUNGEON_ENTRANCES.map((place, at) => [roomOf(place), at + 1]))

  const cells = Array.from({ length: cols * ROWS }, (_, at): ZeldaMapCell => {
    const [column, row] = [at % cols, Math.floor(at / cols)]
    const room = roomOf({ col: columnWrap(start + column - rotation), row })
    const isExplored = explored.has(room)
    const level = isOverworld ? entrances.get(room) : undefined
    return {
      key: `${room % OVERWORLD_COLS}-${row}`,
      isExplored,
      isKnown: hasMap && !isExplored && layout.has(room),
      isEntrance: level !== undefined && (isExplored || isPieceHeld(state, level)),
      isTarget: room === target,
      isPlayer: start + column === player && row === mapRow,
    }
  })
  if (isOverworld) return { cols, cells }
  const isWalkable = ({ isExplored, isKnown, isPlayer }: ZeldaMapCell) => isExplored || isKnown || isPlayer
  const way = (one: ZeldaMapCell, other: ZeldaMapCell | undefined) => {
    if (!other || !isWalkable(one) || !isWalkable(other)) return undefined
    return [one, other].some(({ isKnown, isPlayer }) => isKnown && !isPlayer) ? 'dim' : 'open'
  }
  return {
    cols,
    cells: cells.map((cell, at) => ({
      ...cell,
      right: way(cell, (at + 1) % cols ? cells[at + 1] : undefined),
      down: way(cell, cells[at + cols]),
    })),
  }
}

/** All screens of the overworld that the player has seen. */
export function overworldSeen(state: ZeldaState, stored: readonly number[]): Set<number> {
  const here = state.level === 0 ? zeldaCurrentRoom(state) : null
  return new Set([...stored, ...state.overworldVisited, ...(here === null ? [] : [here])])
}

/** Where the player is on the overworld: inside a level, at its entrance. */
export function overworldPlace({ level, mapCol, mapRow }: ZeldaState): MapCellPlace | null {
  if (level === 0) return mapCol === null || mapRow === null ? null : { col: mapCol, row: mapRow }
  return DUNGEON_ENTRANCES[(level ?? 0) - 1] ?? null
}

export const overworldRegionOf = ({ quest }: ZeldaState): string => overworldKey(quest)
