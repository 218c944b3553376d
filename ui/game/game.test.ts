import { expect, test } from 'vitest'
import { RegionType } from '../../common/enumerations'
import { cheatGroupLabels, cheatRowsByRegion } from '../gamePage/cheats/cheatRows'
import { gamePageUrl } from './gamePageUrl'

const { BR, JP, NA, US, UNKNOWN, W } = RegionType

test.each([
  [
    [BR, JP, US],
    [US, JP, BR],
  ],
  [
    [US, NA, US],
    [NA, US],
  ],
  [
    [undefined, BR, W],
    [W, BR, UNKNOWN],
  ],
])('cheats of the regions %j stand in the order %j', (regions, groups) => {
  expect(cheatRowsByRegion(regions.map((region) => ({ region }))).map((group) => group.region)).toEqual(groups)
})

test('rows of one region stay in their order', () => {
  const rows = ['b', 'a'].map((title) => ({ title, region: JP }))
  expect(cheatRowsByRegion(rows)).toEqual([{ region: JP, rows }])
})

test.each([
  [{ entries: [0, 1].map((index) => ({ index, description: ' ' })) }, ['Group 1', 'Group 2']],
  [{ entries: [{ index: 4, description: ' Infinite lives ' }], title: 'Lives' }, ['Infinite lives']],
  [{ entries: [], pnachFileName: 'Widescreen.PNACH', title: 'Wide' }, ['Widescreen']],
  [{ pnachFileName: null, title: '' }, ['Patch']],
])('a row %j has the labels %j', (row, labels) => {
  expect(cheatGroupLabels(row, 'Patch')).toEqual(labels)
})

test('a game without a system has no page', () => {
  expect(gamePageUrl({ id: '7', systemCode: 'NES' })).toBe('/library/games/game?id=7&code=NES')
  expect(gamePageUrl({ id: '7' })).toBeNull()
})
