/*
 * Works out places on the map: the real one from the decoded state, and a made-up path for
 * previews. metroidRoomCell starts from the room that the game names and shifts it by one cell
 * where the scroll calls for it. metroidPreviewMap picks a stage by the progress and lets
 * previewPath walk from a fixed seed, so the same progress gives the same path on each render.
 */
import type { MapCellPlace } from '../kit/map/dynamicMap'
import { METROID_PREVIEW_STAGES, type MetroidState } from './metroidState'

const UP = 0
const DOWN = 1
const RIGHT = 2
const LEFT = 3
/** Where the player is when he is not yet, or no longer, in the room that the game names. */
const NEIGHBOURS: Readonly<Partial<Record<number, MapCellPlace>>> = {
  [UP]: { col: 0, row: 1 },
  [DOWN]: { col: 0, row: -1 },
  [RIGHT]: { col: 1, row: 0 },
  [LEFT]: { col: -1, row: 0 },
}

/** The room that the player is in, also while the picture moves on to the next one. */
export function metroidRoomCell(state: MetroidState): MapCellPlace | null {
  const { mapPosX, mapPosY, scrollDirection: direction, samusNameTable, ppuNameTable } = state
  if (mapPosX === null || mapPosY === null) return null
  const room = { col: mapPosX - 1, row: mapPosY - 1 }
  if (samusNameTable === null || ppuNameTable === null || direction === null) return room
  const isMoving = Boolean(direction === UP || direction === DOWN ? state.scrollY : state.scrollX)
  const isSameScreen = (samusNameTable & 1) === (ppuNameTable & 1)
  // Going up or right, the named room holds while both name tables agree; going down or left,
  // while they differ. Otherwise the player is one cell off: column 17, going left with a scroll
  // of 9 and equal tables, becomes 16.
  if (!isMoving || isSameScreen === (direction === UP || direction === RIGHT)) return room
  const step = NEIGHBOURS[direction]
  return step ? { col: room.col + step.col, row: room.row + step.row } : null
}

export const PREVIEW_MAP = { cols: 8, rows: 9 }
const PREVIEW_ROWS_WALKED = 8
/**
 * Right stands here three times among six steps, so about half of the draws go that way.
 */
const PREVIEW_STEPS: readonly (readonly [col: number, row: number])[] = [
  ...([1, 2, 3].map(() => [1, 0]) as [number, number][]),
  ...([
    [0, 1],
    [0, -1],
    [-1, 0],
  ] as const),
]
const TRIES = 12

function previewPath(seed: number, length: number): MapCellPlace[] {
  // A BigInt, because the product can exceed 2^53, where a number would lose digits and the path
  // would come out differently.
  let state = BigInt(seed)
  const draw = () => {
    state = (state * 1103515245n + 12345n) % 2147483648n
    return Number(state % 100n)
  }
  const path: MapCellPlace[] = [{ col: 1, row: 3 }]
  const isFree = ({ col, row }: MapCellPlace) =>
    Math.min(col, row) >= 0 &&
    Math.max(col, row) < PREVIEW_ROWS_WALKED &&
    !path.some((cell) => cell.col === col && cell.row === row)
  while (path.length < length) {
    const last = path.at(-1)!
    let next: MapCellPlace | undefined
    for (let tries = 0; tries < TRIES && !next; tries++) {
      const [col, row] = PREVIEW_STEPS[draw() % PREVIEW_STEPS.length]!
      const place = { col: last.col + col, row: last.row + row }
      if (isFree(place)) next = place
    }
    // A walk that finds no free cell in 12 draws ends here, shorter than asked for.
    if (!next) break
    path.push(next)
  }
  return path
}

const PATH_SEED = 7919

/** A made-up way through an area, for previews. It grows with the progress inside the area. */
export function metroidPreviewMap(progress: number): { path: MapCellPlace[]; doors: MapCellPlace[] } {
  const at = METROID_PREVIEW_STAGES.findIndex(({ until }) => progress < until)
  const stage = at < 0 ? METROID_PREVIEW_STAGES.length - 1 : at
  const from = METROID_PREVIEW_STAGES[stage - 1]?.until ?? 0
  const share = (progress - from) / Math.max(1, METROID_PREVIEW_STAGES[stage]!.until - from)
  // At 34 the stage runs from 20 to 46, so the share is 14/26 and 2 + 6.46 is rounded to 8 rooms.
  const path = previewPath(PATH_SEED * (stage + 1), Math.max(2, Math.round(2 + 12 * share)))
  return { path, doors: path.filter((_, place) => place % 4 === 3 && place < path.length - 1) }
}
