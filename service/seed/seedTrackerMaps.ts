import type { SystemCodeType } from '../../common/enumerations'
import type { DynamicBezelMapCell } from '../../common/records'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { chance, seededGameId } from './seedGames'

interface Area {
  key: string
  label: string
  /** First and last column, first and last row. */
  place: [number, number, number, number]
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

const valley: Area[] = Array.from({ length: 7 }, (_, index) => ({
  key: `valley-${index + 1}`,
  label: `Valley ${index + 1}`,
  place: [0, 12, index * 2, index * 2 + 1],
}))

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
    ...{ game: metroid, regionKey: 'brinstar', label: 'Brinstar', isCave: true },
    ...{ grid: [32, 32], cell: [64, 60], areas: caves.slice(0, 1) },
  },
  { game: golvellius, regionKey: null, label: 'The valley', grid: [13, 14], cell: [96, 72], areas: valley },
]

const FINDS = ['Energy Tank', 'Missile Tank', 'Missile Tank']

function cellsCreate(id: string, { areas, isCave }: MapRow): DynamicBezelMapCell[] {
  return areas.flatMap(({ key, place: [left, right, top, bottom] }) => {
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
      ...{ id, gameId, regionKey: map.regionKey, isDraft: false, label: map.label },
      ...{ gridCols, gridRows, cellWidth, cellHeight, offsetX: 0, offsetY: 0 },
      sourceImage: null,
      sourceImageWidth: gridCols * cellWidth,
      sourceImageHeight: gridRows * cellHeight,
      regions: map.areas.map(({ key, label }, sortOrder) => ({ id: `${id}.${key}`, regionKey: key, label, sortOrder })),
      cells: cellsCreate(id, map),
    })
  }
}
