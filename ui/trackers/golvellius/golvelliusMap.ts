import { useEffect, useMemo, useRef, useState } from 'react'
import type { DynamicBezelMap } from '../../../common/records'
import { useTrackerDataStore } from '../../webEmulator/session/TrackerDataStore'
import { cellKey, type MapCellPlace, windowCells } from '../kit/map/dynamicMap'
import {
  CRAWKY_FOREST,
  FIRST_REGION,
  golvelliusScreenArea,
  golvelliusScreenCell,
  SCREEN_COLS,
  SCREEN_ROWS,
} from './golvelliusTables'

const NONE: readonly number[] = []

/** Every screen that was walked in this game file. */
export function useGolvelliusVisitedScreens(screen: number, isPlaying: boolean): ReadonlySet<number> {
  const stored =
    useTrackerDataStore(
      ({ mergedData }) =>
        (mergedData.golvellius as { visitedScreenIndices?: readonly number[] } | undefined)?.visitedScreenIndices,
    ) ?? NONE
  // A game that is not in the library has no place where it could be stored.
  const [seen, setSeen] = useState(NONE)
  const previous = useRef(-1)
  useEffect(() => {
    if (!isPlaying || !golvelliusScreenCell(screen)) return
    const from = previous.current
    previous.current = screen
    // Between two places the game's memory says 0, too.
    if (screen === 0 && from !== 1 && from !== SCREEN_COLS) return
    setSeen((current) => (current.includes(screen) ? current : [...current, screen]))
    useTrackerDataStore.getState().golvelliusAddVisitedScreen(screen)
  }, [screen, isPlaying])
  return useMemo(() => golvelliusScreensWalked([...stored, ...seen]), [stored, seen])
}

/** Screen 0 counts only for who has been near it. */
export function golvelliusScreensWalked(recorded: readonly number[]): Set<number> {
  const screens = new Set(recorded)
  const isNear = recorded.some((screen) => screen !== 0 && golvelliusScreenArea(screen) === CRAWKY_FOREST)
  if (!isNear) screens.delete(0)
  return screens
}

interface GolvelliusMapModel {
  /** Where the player is. */
  area: string
  explored: number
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

const [PREVIEW_FIRST, PREVIEW_SHARE] = [0.08, 0.88]
const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

export function buildGolvelliusMapModel({ map, screen, visited, progress }: MapModelOptions): GolvelliusMapModel {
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
  const previewed = ordered.slice(0, Math.max(1, Math.round(ordered.length * share)))
  const player = visited ? golvelliusScreenCell(screen) : (previewed.at(-1) ?? null)
  const walked = visited ? [...visited].map(golvelliusScreenCell).filter((cell) => cell !== null) : previewed
  const explored = new Set([...walked, ...(player ? [player] : [])].map(cellKey))
  return {
    area: (player && areas.get(cellKey(player))) ?? regions[0]?.label ?? FIRST_REGION,
    explored: explored.size,
    total: ordered.length || cols * rows,
    ...{ cols, rows },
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
