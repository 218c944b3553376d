import { beforeEach, expect, test, vi } from 'vitest'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { libraryCardDimensions, libraryGridColumns, pageLimitForCardSize } from './cardSizes'
import { useSystemFiltersStore } from './SystemFiltersStore'

let core: IpcStandIn
let stored: Record<string, unknown>

beforeEach(() => {
  useSystemFiltersStore.setState(useSystemFiltersStore.getInitialState(), true)
  stored = {}
  core = ipcStandIn({
    apiLocalStorage: {
      get: (key) => stored[key],
      set: (key, value) => {
        stored[key] = value
      },
    },
  })
})

const { initSystemFilters, updateSystemFilters, getFilters } = useSystemFiltersStore.getState()
const writes = () => core.callsOf('apiLocalStorage', 'set')

test('a change made before the stored record is there changes that record, not the defaults', async () => {
  stored.FILTERS_SYSTEM_NES = { genre: 'racing', own: 1, cardAspectRatio: 'aspect-1/1' }
  updateSystemFilters('NES', { ratingMin: 8 })
  updateSystemFilters('NES', { startingLetter: 'B' })
  await vi.waitFor(() => expect(writes()).toHaveLength(1))
  expect(stored.FILTERS_SYSTEM_NES).toMatchObject({ genre: 'racing', own: 1, ratingMin: 8, startingLetter: 'B' })
  expect(stored.FILTERS_SYSTEM_NES).not.toHaveProperty('cardAspectRatio')
  expect(getFilters('NES').cardAspectRatio).toBe('aspect-5/7')
})

test('a burst of changes is written once, with pages as long as the covers are many; no change writes nothing', async () => {
  await initSystemFilters('PC')
  expect(getFilters('PC')).toMatchObject({ cardAspectRatio: 'aspect-2/3', sortBy: 'title', limit: 90 })
  updateSystemFilters('PC', { cardSize: 15 })
  for (const cardSize of [16, 18, 20]) updateSystemFilters('PC', { cardSize })
  await vi.waitFor(() => expect(writes()).toHaveLength(1))
  expect(stored.FILTERS_SYSTEM_PC).toMatchObject({ cardSize: 20, limit: 70 })
})

test('the size of covers gives cards, columns and pages', () => {
  expect(libraryCardDimensions(15, 'aspect-5/7', 'VANTOR')).toEqual({
    cardWidth: 160,
    cardHeight: 248,
    imageWidth: 160,
    imageHeight: 224,
  })
  expect(libraryCardDimensions(15, 'aspect-2/3', 'POSTER').cardHeight).toBe(288)
  expect(libraryCardDimensions(15, 'aspect-[5/7]', 'VANTOR').imageHeight).toBe(213)
  expect(libraryCardDimensions(30, 'aspect-5/7', 'VANTOR').cardWidth).toBe(104)
  expect([0, 100, 1000].map((width) => libraryGridColumns(width, 160))).toEqual([1, 1, 5])
  expect([0, 15, 22, 25].map(pageLimitForCardSize)).toEqual([150, 90, 62, 60])
})
