import { expect, test } from 'vitest'
import { RegionType } from '../../common/enumerations'
import type { UserFile } from '../../common/records'
import { cheatGroupLabels, cheatRowsByRegion } from '../gamePage/cheats/cheatRows'
import { gamePageUrl } from './gamePageUrl'
import { orderUserFiles } from './orderUserFiles'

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

test('files are offered by region, version and disc, with the default file first', () => {
  const file = (id: string, region: string, version: string | null = null, discNumber: number | null = null) =>
    ({ id, region, version, discNumber }) as UserFile
  const files = [
    file('no version', 'US'),
    file('de', 'DE'),
    file('eu', 'EU'),
    file('jp', 'JP'),
    file('b', 'US', '1.1'),
    file('disc 2', 'US', '1.0', 2),
    file('disc 1', 'US', '1.0', 1),
  ]
  const sorted = ['disc 1', 'disc 2', 'b', 'no version', 'jp', 'eu', 'de']
  const ids = (defaultId?: string) => orderUserFiles(files, defaultId).map(({ id }) => id)
  expect(ids()).toEqual(sorted)
  expect(ids('gone')).toEqual(sorted)
  expect(ids('eu')).toEqual(['eu', ...sorted.filter((id) => id !== 'eu')])
  expect(orderUserFiles(null)).toEqual([])
})
