/*
 * Checks the map helpers against one small map: two neighbouring cells in different regions, with
 * a door between them. The last test puts made-up answers behind the lookup instead and compares
 * the calls it made.
 */
import { expect, test } from 'vitest'
import type { DynamicBezelMap } from '../../../../common/records'
import { ipcStandIn } from '../../../testing/ipcStandIn'
import { cellDoors, dynamicMapCellStyle, mapViewportBounds, resolveMapRegionId } from './dynamicMap'
import { resolveDynamicBezelMap } from './useDynamicBezelMap'

const map: DynamicBezelMap = {
  id: 'm',
  gridCols: 8,
  gridRows: 8,
  cellWidth: 256,
  cellHeight: 240,
  offsetX: 8,
  offsetY: 16,
  sourceImageUrl: 'https://pictures.example/a"b.png',
  sourceImageWidth: 2048,
  sourceImageHeight: 1936,
  regions: [
    { id: 'k', regionKey: '', label: "Kraid's Lair" },
    { id: 'n', label: 'Norfair' },
  ],
  cells: [
    { col: 2, row: 3, regionId: 'k', doorRight: '1', doorRightColor: '#11223344' },
    { col: 3, row: 3, regionId: 'n', doorLeft: true, doorUp: 1, doorUpColor: '#fff' },
  ],
}

test('a region is found by the start of its name, and by a part of it from four letters on', () => {
  const found = ['kraids lair', 'kra', 'air', 'lair', 'norfair', 'ridley'].map((text) =>
    resolveMapRegionId(map, text, null),
  )
  // "air" is part of "kraidslair" too, but three letters count only at the start of a name.
  expect(found).toEqual(['k', 'k', undefined, 'k', 'n', undefined])
  expect(resolveMapRegionId(map, 'ridley', { col: 3, row: 3 })).toBe('n')
  expect(mapViewportBounds(map, 'ridley', null)).toBeNull()
  // Without region ids all cells count, and the player's place widens them: columns 2 to 3 become
  // 1 to 3, row 3 becomes 3 to 5.
  const oneCave = { ...map, cells: map.cells.map(({ col, row }) => ({ col, row })) }
  const bounds = { minCol: 1, minRow: 3, maxCol: 3, maxRow: 5 }
  expect(mapViewportBounds(oneCave, null, { col: 1, row: 5 })).toEqual(bounds)
})

test('a door between two cells is drawn once, and in no colour that is none', () => {
  const [left, right] = map.cells as [DynamicBezelMap['cells'][0], DynamicBezelMap['cells'][0]]
  // The colour is cut after six digits. Below, "#fff" is too short and gives way to the grey.
  expect(cellDoors(map, left, undefined, undefined)).toEqual([{ side: 'right', colour: '#112233' }])
  expect(cellDoors(map, right, left, undefined)).toEqual([{ side: 'up', colour: '#475569' }])
})

test('one cell of the picture fills its box', () => {
  const { backgroundSize, backgroundPosition, backgroundImage } = dynamicMapCellStyle(map, { col: 2, row: 1 }, 32)
  // The width scales by 32/256, an eighth: 2048 becomes 256, and -(8 + 2 * 256) becomes -65. The
  // height scales by 32/240.
  expect([backgroundSize, backgroundPosition]).toEqual([`256px ${(1936 * 32) / 240}px`, `-65px ${(-256 * 32) / 240}px`])
  expect(backgroundImage).toBe(String.raw`url("https://pictures.example/a\"b.png")`)
})

test('a region without a map has the one of the game, and a refusal is none', async () => {
  const core = ipcStandIn({
    apiVantor: { dynamicBezelMapResolveGet: ({ regionKey }) => (regionKey ? { statusCode: 500 } : map) },
  })
  // The refused region is followed by a second call without it, hence the first two calls listed
  // below.
  expect(await resolveDynamicBezelMap('g', 'norfair')).toEqual(map)
  core.answersAdd({ apiVantor: { dynamicBezelMapResolveGet: () => ({}) } })
  expect(await resolveDynamicBezelMap('g', null)).toBeNull()
  expect(core.callsOf('apiVantor', 'dynamicBezelMapResolveGet')).toEqual([
    [{ gameId: 'g', regionKey: 'norfair' }],
    [{ gameId: 'g' }],
    [{ gameId: 'g' }],
  ])
})
