/*
 * Works out what the full map shows from the map's regions and the screens walked. Regions and
 * their cells are put in order first, because a preview uncovers that list from its start. Both
 * ways yield a player's cell and a set of explored cells, from which the grid, the counts and the
 * current area follow.
 */
import type { DynamicBezelMap } from '../../../common/records'
import { cellKey, type MapCellPlace, windowCells } from '../kit/map/dynamicMap'
import { FIRST_REGION, golvelliusScreenCell, SCREEN_COLS, SCREEN_ROWS } from './golvelliusTables'

interface GolvelliusMapModel {
  /** Where the player is. */
  area: string
  explored: number
  /**
   * Cells that belong to a region; the whole grid if there are none.
   */
  total: number
  cols: number
  rows: number
  cells: (MapCellPlace & { area?: string; isExplored: boolean; isPlayer: boolean })[]
  /** Each in the middle of its region. */
  labels: (MapCellPlace & { name: string })[]
}

interface MapModelOptions {
  map: DynamicBezelMap
  screen: number
  /** Null in a preview, which uncovers as much of the map as the run has of the game. */
  visited: ReadonlySet<number> | null
  /** In percent. */
  progress: number
}

/**
 * A preview runs from 8% of the cells at the start to 96% at the end.
 */
const PREVIEW_FIRST = 0.08
const PREVIEW_SHARE = 0.88
/**
 * An empty list would give NaN, so regions without cells get no label.
 */
const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

export function buildGolvelliusMapModel({ map, screen, visited, progress }: MapModelOptions): GolvelliusMapModel {
  // A size of 0 counts as not given, too.
  const [cols, rows] = [map.gridCols || SCREEN_COLS, map.gridRows || SCREEN_ROWS]
  const regions = map.regions
    .toSorted((a, b) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0) || a.label.localeCompare(b.label))
    .map(({ id, label }) => ({
      label,
      cells: map.cells.filter(({ regionId }) => regionId === id).toSorted((a, b) => a.row - b.row || a.col - b.col),
    }))
  const ordered = regions.flatMap(({ cells }) => cells)
  const areas = new Map(regions.flatMap(({ label, cells }) => cells.map((cell) => [cellKey(cell), label])))

  const share = PREVIEW_FIRST + (PREVIEW_SHARE * Math.min(100, Math.max(0, progress))) / 100
  // At least one cell, so that a small map still has a place for the player.
  const previewed = ordered.slice(0, Math.max(1, Math.round(ordered.length * share)))
  const player = visited ? golvelliusScreenCell(screen) : (previewed.at(-1) ?? null)
  const walked = visited ? [...visited].map(golvelliusScreenCell).filter((cell) => cell !== null) : previewed
  // The player's own cell is added at once, and the set of keys keeps it from counting twice.
  const explored = new Set([...walked, ...(player ? [player] : [])].map(cellKey))
  return {
    area: (player && areas.get(cellKey(player))) ?? regions[0]?.label ?? FIRST_REGION,
    explored: explored.size,
    total: ordered.length || cols * rows,
    cols,
    rows,
    cells: windowCells({ col: 0, row: 0 }, cols, rows).map((cell) => ({
      ...cell,
      area: areas.get(cellKey(cell)),
      isExplored: explored.has(cellKey(cell)),
      isPlayer: player !== null && cellKey(player) === cellKey(cell),
    })),
    labels: regions
      .filter(({ cells }) => cells.length)
      .map(({ label, cells }) => ({
        name: label,
        col: mean(cells.map(({ col }) => col)),
        row: mean(cells.map(({ row }) => row)),
      })),
  }
}
