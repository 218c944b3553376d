import type { SystemCodeType } from '../../common/enumerations'
import type { DynamicBezelMapCell } from '../../common/records'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { chance, seededGameId } from './seedGames'

interface Area {
  key: string
  label: string
  /** First and last column, first and last row. */
  place?: [number, number, number, number]
  /** In the place of a rectangle: first and last number of cells that are counted row by row. */
  spans?: string
}

interface MapRow {
  game: { systemCode: SystemCodeType; title: string; year: number }
  regionKey: string | null
  label: string
  grid: [cols: number, rows: number]
  cell: [width: number, height: number]
  areas: Area[]
  /** Doors and things to find, as caves have them. */
  isCave?: boolean
}

const zelda = { systemCode: 'NES', title: 'The Legend of Zelda', year: 1987 } as const
const metroid = { systemCode: 'NES', title: 'Metroid', year: 1987 } as const
const golvellius = { systemCode: 'SMS', title: 'Golvellius: Valley of Doom', year: 1988 } as const

const caves: Area[] = [
  { key: 'brinstar', label: 'Brinstar', place: [1, 20, 2, 14] },
  { key: 'norfair', label: 'Norfair', place: [14, 30, 15, 22] },
  { key: 'kraid', label: "Kraid's Hideout", place: [5, 13, 18, 29] },
  { key: 'ridley', label: "Ridley's Hideout", place: [14, 28, 23, 30] },
  { key: 'tourian', label: 'Tourian', place: [1, 10, 0, 1] },
]

const valley: Area[] = [
  { key: 'desba', label: 'Desba Valley', spans: '153-155 166-168 179-181' },
  { key: 'rolick', label: 'Rolick Desert', spans: '51 63-64 75-77 88-90 101-103 114-116 126-129 140-142' },
  { key: 'meadow', label: 'Meadow', spans: '86 99-100 112-113 123-125 136-139 152' },
  { key: 'graveyard', label: 'Graveyard', spans: '8-12 21-25 34-38 47-50 60-62 73-74 87' },
  { key: 'fosbos', label: 'Fosbos Swamp', spans: '148-151 161-165 174-178' },
  { key: 'beach', label: 'Beach', spans: '93-95 106-108 119-122 134-135 147' },
  { key: 'warlic', label: 'Warlic Lake', spans: '91-92 104-105 117-118 130-133 143-146 156-160 169-173' },
  { key: 'crawky', label: 'Crawky Forest', spans: '0-4 13-17 26-30 39-42 52-55 65-67 78-80' },
  { key: 'heidi', label: 'Heidi Forest', spans: '5-7 18-20 31-33 43-46 56-59 68-72 81-85 96-98 109-111' },
]

const rows: MapRow[] = [
  ...(['overworld-q1', 'overworld-q2'] as const).map((regionKey, index) => ({
    game: zelda,
    regionKey,
    label: `Overworld, quest ${index + 1}`,
    grid: [16, 8] as [number, number],
    cell: [128, 88] as [number, number],
    areas: [{ key: 'overworld', label: 'Overworld', place: [0, 15, 0, 7] as Area['place'] }],
  })),
  { game: metroid, regionKey: null, label: 'Zebes', grid: [32, 32], cell: [64, 60], areas: caves, isCave: true },
  {
    game: metroid,
    regionKey: 'brinstar',
    label: 'Brinstar',
    isCave: true,
    grid: [32, 32],
    cell: [64, 60],
    areas: caves.slice(0, 1),
  },
  { game: golvellius, regionKey: null, label: 'The valley', grid: [13, 14], cell: [96, 72], areas: valley },
]

const FINDS = ['Energy Tank', 'Missile Tank', 'Missile Tank']

function spanCells(spans: string, cols: number, regionId: string): DynamicBezelMapCell[] {
  return spans.split(' ').flatMap((span) => {
    const [first = 0, last = first] = span.split('-').map(Number)
    return Array.from({ length: last - first + 1 }, (_, at) => {
      const cell = first + at
      return { col: cell % cols, row: Math.floor(cell / cols), regionId }
    })
  })
}

function cellsCreate(id: string, { areas, grid, isCave }: MapRow): DynamicBezelMapCell[] {
  return areas.flatMap(({ key, spans, place: [left, right, top, bottom] = [0, 0, 0, 0] }) => {
    if (spans) return spanCells(spans, grid[0], `${id}.${key}`)
    const cells: DynamicBezelMapCell[] = []
    for (let row = top; row <= bottom; row++)
      for (let col = left; col <= right; col++) {
        const cell: DynamicBezelMapCell = { col, row, regionId: `${id}.${key}` }
        const luck = chance(id, `${col} ${row}`)
        if (isCave && luck < 0.2 && col < right) cell.doorRight = true
        if (isCave && luck > 0.97) cell.specialLabel = FINDS[(col + row) % FINDS.length]
        cells.push(cell)
      }
    return cells
  })
}

export function trackerMapsSeed(store: Store) {
  for (const map of rows) {
    const gameId = seededGameId(map.game)
    const id = idOf('trackerMap', `${gameId} ${map.regionKey}`)
    const [gridCols, gridRows] = map.grid
    const [cellWidth, cellHeight] = map.cell
    store.put('trackerMap', {
      id,
      gameId,
      regionKey: map.regionKey,
      isDraft: false,
      label: map.label,
      gridCols,
      gridRows,
      cellWidth,
      cellHeight,
      offsetX: 0,
      offsetY: 0,
      sourceImage: null,
      sourceImageWidth: gridCols * cellWidth,
      sourceImageHeight: gridRows * cellHeight,
      regions: map.areas.map(({ key, label }, sortOrder) => ({ id: `${id}.${key}`, regionKey: key, label, sortOrder })),
      cells: cellsCreate(id, map),
    })
  }
}
