// Where the rooms of a recorded map lie, told from where the player leaves one and enters the next.

export type AutomapDirection = 'right' | 'left' | 'down' | 'up' | 'teleport'

export interface AutomapPosition {
  x: number
  y: number
}

interface AutomapCell {
  col: number
  row: number
}

export interface AutomapRoom extends AutomapCell {
  /** The game's own number of the room. No two rooms of a map have the same. */
  roomId: number
  image: Blob
  /** An object URL of `image`, for the screen. */
  imageUrl: string
  fromRoomId: number | null
  direction: AutomapDirection
  /** Where the player left the previous room. Rooms of a loaded map have neither this nor `entry`. */
  exit?: AutomapPosition | null
  entry?: AutomapPosition
}

interface Size {
  width: number
  height: number
}

/** As the game's makers write it: in hexadecimal, at least two digits. */
export const automapRoomLabel = (roomId: number): string => `$${roomId.toString(16).toUpperCase().padStart(2, '0')}`

/** The smallest grid that holds all rooms. */
export function automapBounds(rooms: readonly AutomapCell[]) {
  if (!rooms.length) return { minCol: 0, minRow: 0, gridCols: 1, gridRows: 1 }
  const [cols, rows] = [rooms.map(({ col }) => col), rooms.map(({ row }) => row)]
  const [minCol, minRow] = [Math.min(...cols), Math.min(...rows)]
  return { minCol, minRow, gridCols: Math.max(...cols) - minCol + 1, gridRows: Math.max(...rows) - minRow + 1 }
}

const EDGE_SHARE = 0.1875
const EDGE_MIN = 8

/** Through which side of the picture the player went. */
export function automapExitDirection(
  exit: AutomapPosition,
  entry: AutomapPosition,
  { width, height }: Size,
): AutomapDirection {
  const edge = Math.max(EDGE_MIN, Math.round(EDGE_SHARE * width))
  const [right, bottom] = [width - edge, height - edge]
  if (exit.x >= right && entry.x <= edge) return 'right'
  if (exit.x <= edge && entry.x >= right) return 'left'
  if (exit.y >= bottom && entry.y <= edge) return 'down'
  if (exit.y <= edge && entry.y >= bottom) return 'up'
  // The last position seen in a room can lie before its edge. Then the place of arrival decides.
  const candidates = [
    { direction: 'up', isNear: entry.y >= bottom, way: height - entry.y, isLikely: exit.y <= height / 2 },
    { direction: 'down', isNear: entry.y <= edge, way: entry.y, isLikely: exit.y >= height / 2 },
    { direction: 'right', isNear: entry.x <= edge, way: entry.x, isLikely: exit.x >= width / 2 },
    { direction: 'left', isNear: entry.x >= right, way: width - entry.x, isLikely: exit.x <= width / 2 },
  ] as const
  const [best] = candidates
    .filter(({ isNear }) => isNear)
    .sort((one, other) => Number(other.isLikely) - Number(one.isLikely) || one.way - other.way)
  return best?.direction ?? 'teleport'
}

const STEPS: Record<Exclude<AutomapDirection, 'teleport'>, AutomapCell> = {
  right: { col: 1, row: 0 },
  left: { col: -1, row: 0 },
  down: { col: 0, row: 1 },
  up: { col: 0, row: -1 },
}
const TELEPORT_COLS = 2

export function automapPlaceRoom(
  rooms: readonly AutomapCell[],
  previous: AutomapCell | null,
  direction: AutomapDirection,
): AutomapCell {
  if (!rooms.length) return { col: 0, row: 0 }
  if (!previous) {
    const { minCol, minRow, gridRows } = automapBounds(rooms)
    return automapNearestFreeCell(rooms, { col: minCol, row: minRow + gridRows + 1 })
  }
  if (direction === 'teleport')
    return automapNearestFreeCell(rooms, { col: previous.col + TELEPORT_COLS, row: previous.row })
  const step = STEPS[direction]
  const target = { col: previous.col + step.col, row: previous.row + step.row }
  const isTaken = rooms.some(({ col, row }) => col === target.col && row === target.row)
  return isTaken ? automapNearestFreeCell(rooms, target) : target
}

const RINGS = 512

/** The nearest cell without a neighbour, so that rooms which do not belong together do not touch. */
export function automapNearestFreeCell(occupied: readonly AutomapCell[], target: AutomapCell): AutomapCell {
  const taken = new Set(occupied.map(({ col, row }) => `${col} ${row}`))
  const isFree = ({ col, row }: AutomapCell) =>
    [[0, 0], ...Object.values(STEPS).map((step) => [step.col, step.row])].every(
      ([right = 0, down = 0]) => !taken.has(`${col + right} ${row + down}`),
    )
  for (let ring = 0; ring < RINGS; ring++) {
    let best: { cell: AutomapCell; score: number } | undefined
    for (let down = -ring; down <= ring; down++) {
      const step = Math.abs(down) === ring ? 1 : 2 * ring
      for (let right = -ring; right <= ring; right += step) {
        const cell = { col: target.col + right, row: target.row + down }
        const score = (Math.abs(right) + Math.abs(down)) * 4 - (right > 0 ? 2 : 0) - (down > 0 ? 1 : 0)
        if ((!best || score < best.score) && isFree(cell)) best = { cell, score }
      }
    }
    if (best) return best.cell
  }
  return target
}

const WHOLE_WITHIN = 0.02

/** How much of a screenshot shows the room. Some cores leave out the edges of the console's picture. */
export function automapCropSize(picture: Size, native: Size, cell: Size): Size {
  const scale = picture.width / Math.max(1, native.width)
  const isWhole = Math.abs(scale - Math.round(scale)) <= WHOLE_WITHIN
  const [width, height] = isWhole
    ? [Math.max(1, Math.round(cell.width * scale)), cell.height * scale]
    : [picture.width, (picture.height * cell.height) / Math.max(1, native.height)]
  return { width, height: Math.max(1, Math.min(picture.height, Math.round(height))) }
}
