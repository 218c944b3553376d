// Maps of games as the service has them: one picture, laid out in cells, and what lies in which of them.
import type { CSSProperties } from 'react'
import type { DynamicBezelMap, DynamicBezelMapCell } from '../../../../common/records'

export interface MapCellPlace {
  col: number
  row: number
}

/** Both ends are included. */
export interface MapBounds {
  minCol: number
  minRow: number
  maxCol: number
  maxRow: number
}

export const cellKey = ({ col, row }: MapCellPlace): string => `${col}-${row}`

const ROOMS_A_SIDE = 32
/** How a visited room is stored; null outside the largest map that can be stored. */
export const roomIndexOf = ({ col, row }: MapCellPlace): number | null =>
  col >= 0 && row >= 0 && col < ROOMS_A_SIDE && row < ROOMS_A_SIDE ? ROOMS_A_SIDE * row + col : null

export const isOnMap = ({ gridCols, gridRows }: DynamicBezelMap, { col, row }: MapCellPlace): boolean =>
  col >= 0 && row >= 0 && col < gridCols && row < gridRows

/** The cells of a window, row by row. */
export const windowCells = ({ col, row }: MapCellPlace, cols: number, rows: number): MapCellPlace[] =>
  Array.from({ length: cols * rows }, (_, at) => ({ col: col + (at % cols), row: row + Math.floor(at / cols) }))

const atLeastOne = (value: number) => Math.max(1, value)
const pictureUrl = ({ sourceImageUrl }: DynamicBezelMap) => `url(${JSON.stringify(sourceImageUrl)})`

/** One cell of the picture as the background of a box. */
export function dynamicMapCellStyle(
  map: DynamicBezelMap,
  { col, row }: MapCellPlace,
  width: number,
  height = width,
): CSSProperties {
  const [cellWidth, cellHeight] = [atLeastOne(map.cellWidth), atLeastOne(map.cellHeight)]
  const [scaleX, scaleY] = [atLeastOne(width) / cellWidth, atLeastOne(height) / cellHeight]
  const size = [atLeastOne(map.sourceImageWidth) * scaleX, atLeastOne(map.sourceImageHeight) * scaleY]
  const place = [-(map.offsetX + col * cellWidth) * scaleX, -(map.offsetY + row * cellHeight) * scaleY]
  return {
    backgroundImage: pictureUrl(map),
    backgroundRepeat: 'no-repeat',
    backgroundSize: size.map((length) => `${length}px`).join(' '),
    backgroundPosition: place.map((length) => `${length}px`).join(' '),
  }
}

/** The whole picture, laid over a box that shows a window of it. Moving the window loads and decodes nothing again. */
export function dynamicMapViewportImageStyle(
  map: DynamicBezelMap,
  { col, row }: MapCellPlace,
  cols: number,
  rows: number,
): CSSProperties {
  const [cellWidth, cellHeight] = [atLeastOne(map.cellWidth), atLeastOne(map.cellHeight)]
  const [width, height] = [atLeastOne(map.sourceImageWidth), atLeastOne(map.sourceImageHeight)]
  const [left, top] = [(map.offsetX + col * cellWidth) / width, (map.offsetY + row * cellHeight) / height]
  return {
    position: 'absolute',
    top: 0,
    left: 0,
    width: `${(width / cellWidth / atLeastOne(cols)) * 100}%`,
    height: `${(height / cellHeight / atLeastOne(rows)) * 100}%`,
    maxWidth: 'none',
    transform: `translate3d(${-left * 100}%, ${-top * 100}%, 0)`,
    willChange: 'transform',
  }
}

const plainText = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]/g, '')

const CONTAINED_FROM = 4

function isRegionMeant({ regionKey, label }: DynamicBezelMap['regions'][number], search: string): boolean {
  return [regionKey, label].some((name) => {
    const text = plainText(name ?? '')
    return text !== '' && (text.startsWith(search) || (search.length >= CONTAINED_FROM && text.includes(search)))
  })
}

/** The region that the text names, or else the one that the player is in. */
export function resolveMapRegionId(map: DynamicBezelMap, text: string | null, player: MapCellPlace | null) {
  const search = plainText(text ?? '')
  const named = search ? map.regions.find((region) => isRegionMeant(region, search))?.id : undefined
  if (named && map.cells.some(({ regionId }) => regionId === named)) return named
  return player ? map.cells.find(({ col, row }) => col === player.col && row === player.row)?.regionId : undefined
}

export function cellBounds(cells: readonly MapCellPlace[]): MapBounds | null {
  if (!cells.length) return null
  const [cols, rows] = [cells.map(({ col }) => col), cells.map(({ row }) => row)]
  return {
    minCol: Math.min(...cols),
    minRow: Math.min(...rows),
    maxCol: Math.max(...cols),
    maxRow: Math.max(...rows),
  }
}

/** What a map of the whole region shows. Null when the map has several regions, and none of them is meant. */
export function mapViewportBounds(map: DynamicBezelMap, text: string | null, player: MapCellPlace | null) {
  const regionId = resolveMapRegionId(map, text, player)
  if (regionId) return cellBounds(map.cells.filter((cell) => cell.regionId === regionId))
  const tagged = map.cells.filter((cell) => cell.regionId)
  if (new Set(tagged.map((cell) => cell.regionId)).size > 1) return null
  return cellBounds([...(tagged.length ? tagged : map.cells), ...(player ? [player] : [])])
}

export type DoorSide = 'up' | 'right' | 'down' | 'left'

const DOORS = {
  up: { flag: 'doorUp', colour: 'doorUpColor' },
  right: { flag: 'doorRight', colour: 'doorRightColor' },
  down: { flag: 'doorDown', colour: 'doorDownColor' },
  left: { flag: 'doorLeft', colour: 'doorLeftColor' },
} as const

const DOOR_COLOUR = '#38bdf8'
const DOOR_COLOUR_UNREADABLE = '#475569'

const hasDoor = (cell: DynamicBezelMapCell | undefined, side: DoorSide) => {
  const flag: unknown = cell?.[DOORS[side].flag]
  return flag === true || flag === 1 || flag === '1'
}

function doorColour(cell: DynamicBezelMapCell, side: DoorSide, mapColour: string | null | undefined): string {
  const colour = cell[DOORS[side].colour]?.trim() || mapColour?.trim() || DOOR_COLOUR
  return /^#.{6}/.test(colour) ? colour.slice(0, 7) : DOOR_COLOUR_UNREADABLE
}

/** The doors to draw on a cell. One between two cells is drawn once, by the left or the upper one. */
export const cellDoors = (
  map: DynamicBezelMap,
  cell: DynamicBezelMapCell,
  leftCell: DynamicBezelMapCell | undefined,
  upperCell: DynamicBezelMapCell | undefined,
): { side: DoorSide; colour: string }[] =>
  (['up', 'right', 'down', 'left'] as const)
    .filter((side) => hasDoor(cell, side))
    .filter(
      (side) => !(side === 'left' && hasDoor(leftCell, 'right')) && !(side === 'up' && hasDoor(upperCell, 'down')),
    )
    .map((side) => ({ side, colour: doorColour(cell, side, map.doorColor) }))
