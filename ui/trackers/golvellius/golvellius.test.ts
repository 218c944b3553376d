/*
 * Checks the tracker without drawing anything: decoding from memory, the preview, the life pips,
 * the regions, the markers and the map model. Memory is faked as a sparse table of addresses and
 * bytes, while the marker and map tests feed plain states and cells to the functions.
 */
import { expect, test } from 'vitest'
import type { DynamicBezelMap } from '../../../common/records'
import { cellKey } from '../kit/map/dynamicMap'
import { memoryEmulatorCreate } from '../testing/memoryEmulator'
import { golvelliusLifePips } from './GolvelliusCards'
import { buildGolvelliusMapModel } from './golvelliusMap'
import { GOLVELLIUS_LOCATIONS, GOLVELLIUS_MAP_LEGEND, golvelliusMarkersByCell } from './golvelliusPlaces'
import { golvelliusDecode, golvelliusPreviewState, isGolvelliusStateValid } from './golvelliusState'
import { golvelliusScreenArea } from './golvelliusTables'
import { golvelliusScreensWalked } from './useGolvelliusVisitedScreens'

const decode = (bytes: Record<number, number>) => golvelliusDecode(memoryEmulatorCreate(bytes).emulator)!

// Gold is held as decimal digits, two to a byte, and counted in tens: 12 34 56 reads 1,234,560. A
// digit above nine, as in 0x1a, makes the whole amount 0. The cap is read the same way from 2114
// to 2116, and the number of bibles follows from it. Potions, life and crystals stop at their
// limits.
test.each([
  [{ 2111: 0x12, 2112: 0x34, 2113: 0x56 }, { gold: 1_234_560 }],
  [{ 2111: 0x12, 2112: 0x1a, 2113: 0x56 }, { gold: 0 }],
  [
    { 2115: 0x00, 2116: 0x99 },
    { goldCap: 990, bibles: 0 },
  ],
  [{ 2115: 0x01 }, { goldCap: 1000, bibles: 0 }],
  [{ 2114: 0x01 }, { goldCap: 100_000, bibles: 20 }],
  [{ 2105: 0x25 }, { potions: 19 }],
  [{ 2105: 0x0f }, { potions: 0 }],
  [{ 2074: 200 }, { life: 7 }],
  [{ 2074: 6, 2050: 19 }, { life: 0 }],
  [{ 2074: 6, 1631: 5 }, { life: 0 }],
  [{ 2119: 0xff }, { crystals: 7 }],
])('the memory %o reads %o', (bytes, expected) => {
  // Compares just the fields that a row names.
  expect(decode(bytes)).toMatchObject(expected)
})

test('the end of the game is told by no bit of its memory', () => {
  // All eight bits are set and still the eighth demon stands, so that byte tells of the first
  // seven alone.
  expect(decode({ 2117: 0xff }).demons).toEqual([true, true, true, true, true, true, true, false])
})

test('a game is in progress with a sword, with gold or with a purse', () => {
  // In the order of the expected results: an empty memory and one with life but no belongings are
  // refused, as is a missing state. A sword, some gold or a gold cap is each enough by itself.
  const memories: Record<number, number>[] = [{}, { 2074: 6, 2061: 86 }, { 2120: 1 }, { 2113: 1 }, { 2115: 1 }]
  expect([null, ...memories.map(decode)].map(isGolvelliusStateValid)).toEqual([false, false, false, true, true, true])
})

test.each([
  [0, { life: 4, potions: 1, gold: 250, goldCap: 1000, area: 'Desba Valley', ringsHeld: 0 }],
  [16, { ringsHeld: 3, ringsDelivered: 0 }],
  [45, { life: 5, potions: 9, bibles: 8, gold: 11_000, crystals: 2, area: 'Fosbos Swamp', ringsHeld: 2 }],
  [100, { life: 4, potions: 19, bibles: 18, gold: 20_000, crystals: 7, area: 'Heidi Forest', ringsDelivered: 3 }],
])('the preview at %d %%', (progress, expected) => {
  expect(golvelliusPreviewState(progress)).toMatchObject(expected)
})

test('pips of a life without a known limit', () => {
  expect([golvelliusLifePips(0, 7), golvelliusLifePips(3, 0), golvelliusLifePips(7, 14)]).toEqual([
    { filled: 0, cap: 7 },
    { filled: 3, cap: 3 },
    { filled: 4, cap: 7 },
  ])
})

test('screens have regions, and the first one counts only for who has been near it', () => {
  expect([86, 147, 200].map(golvelliusScreenArea)).toEqual(['Meadow', 'Beach', 'Desba Valley'])
  // Screen 0 is dropped when the only other screen is five columns away. Screen 14 lies diagonally
  // next to it on a grid 13 wide, so there it is kept.
  expect([...golvelliusScreensWalked([0, 5])]).toEqual([5])
  expect([...golvelliusScreensWalked([0, 14])]).toEqual([0, 14])
})

test('every place has a cell of its own, and the legend counts them', () => {
  // Two places on one cell would make the set smaller than 102.
  expect(new Set(GOLVELLIUS_LOCATIONS.map(cellKey)).size).toBe(102)
  // Reads the numbers out of the texts. The row of friends has none and drops out, which leaves
  // nine counts for ten rows.
  const counts = GOLVELLIUS_MAP_LEGEND.flatMap(({ text }) => text.match(/\d+/g) ?? []).map(Number)
  expect(counts).toEqual([10, 11, 3, 20, 18, 7, 8, 3, 6])
})

test('what is sold is found when the player has it, and everything else when he has been there', () => {
  const [shop, ringDungeon, lastDungeon] = ['2-7', '1-3', '3-1']
  // Gives the title and state of each marker for the three cells in a fixed order, whether or not
  // the cell is among the seen ones.
  const marks = (cells: string[], state: Parameters<typeof golvelliusMarkersByCell>[1]) => {
    const markers = golvelliusMarkersByCell(new Set(cells), state)
    return [shop, ringDungeon, lastDungeon].map((cell) => markers.get(cell)!.map(({ title, state }) => [title, state]))
  }
  const start = golvelliusPreviewState(0)
  // The shop has been seen but the boots are not owned, so they stay off. The ring dungeon needs
  // no more than a visit, and both of its markers are found.
  expect(marks([shop, ringDungeon], start)).toEqual([
    [['Aqua Boots — 20,000 gold', 'off']],
    [
      ["Crawky's Dungeon / Emerald Ring", 'found'],
      ['Emerald Ring', 'found'],
    ],
    [["Golvellius' Dungeon", 'off']],
  ])
  // With no cell seen, the shop stays off whatever the player owns.
  expect(marks([], golvelliusPreviewState(50))[0]).toEqual([['Aqua Boots — 20,000 gold', 'off']])
  const end = marks([shop, lastDungeon], golvelliusPreviewState(100))
  expect([end[0]![0]![1], end[2]![0]![1]]).toEqual(['found', 'done'])
})

/**
 * The grid size of 0 makes the model use its own. The regions are listed against their sort order,
 * and the cell at 0, 0 belongs to none, so it is left out of the total.
 */
const map: DynamicBezelMap = {
  id: 'm',
  gridCols: 0,
  gridRows: 0,
  cellWidth: 96,
  cellHeight: 72,
  offsetX: 0,
  offsetY: 0,
  sourceImageUrl: 'https://pictures.example/valley.png',
  sourceImageWidth: 1248,
  sourceImageHeight: 1008,
  regions: [
    { id: 'b', label: 'Beach', sortOrder: 2 },
    { id: 'm', label: 'Meadow', sortOrder: 1 },
  ],
  cells: [
    { col: 2, row: 7, regionId: 'b' },
    { col: 8, row: 6, regionId: 'm' },
    { col: 8, row: 7, regionId: 'm' },
    { col: 0, row: 0 },
  ],
}

test('the map shows what was walked, and in a preview its regions in their order', () => {
  const shown = (model: ReturnType<typeof buildGolvelliusMapModel>) => ({
    area: model.area,
    explored: model.explored,
    total: model.total,
    size: model.cells.length,
    cells: model.cells.filter(({ isExplored }) => isExplored).map(cellKey),
    player: model.cells.filter(({ isPlayer }) => isPlayer).map(cellKey),
  })
  // Screen 99 is not among the visited ones, yet it counts as explored because the player stands
  // there.
  const walked = buildGolvelliusMapModel({ map, screen: 99, visited: new Set([86]), progress: 100 })
  expect(shown(walked)).toEqual({
    area: 'Meadow',
    explored: 2,
    total: 3,
    size: 182,
    cells: ['8-6', '8-7'],
    player: ['8-7'],
  })
  expect(walked.labels).toEqual([
    { name: 'Meadow', col: 8, row: 6.5 },
    { name: 'Beach', col: 2, row: 7 },
  ])
  // 45% uncovers 0.08 + 0.88 × 0.45 = 0.476 of three cells, which rounds to one: the first of the
  // Meadow.
  const previewed = buildGolvelliusMapModel({ map, screen: -1, visited: null, progress: 45 })
  expect(shown(previewed)).toMatchObject({ explored: 1, player: ['8-6'], area: 'Meadow' })
  // Screen 200 has no cell, so there is no player, and the area falls back to the first region
  // although the explored cell is on the Beach.
  const nowhere = buildGolvelliusMapModel({ map, screen: 200, visited: new Set([93]), progress: 0 })
  expect(shown(nowhere)).toMatchObject({ explored: 1, player: [], area: 'Meadow' })
})
