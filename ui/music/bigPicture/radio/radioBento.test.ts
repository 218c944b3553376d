/*
 * Checks the placing of radio cards, the moves between them, their sizes and the order of stations
 * on the page. The layouts are small enough to draw by hand, with large cards that cover three
 * rows of their column.
 */
import { expect, test } from 'vitest'
import type { Playlist } from '../../../../common/records'
import { bigPictureStations } from './bigPictureStations'
import { radioBentoColumnTemplate, radioBentoMetrics, radioBentoNeighbor, radioBentoPlace } from './radioBento'

/**
 * Writes each cell as its column and row, so "21" is the third column of the second row.
 */
const places = (count: number, featured?: Set<number> | number) =>
  radioBentoPlace(count, featured)
    .map(({ col, row }) => `${col}${row}`)
    .join(' ')

test('later cards flow around the large ones', () => {
  expect(places(4)).toBe('00 10 20 01')
  expect(places(5, 0)).toBe('00 10 20 11 21')
  // The first two cards fill columns 0 and 1 down to row 2, so cards 2, 3 and 4 stack in the last
  // column and card 5 begins row 3.
  expect(places(7, new Set([0, 1]))).toBe('00 10 20 21 22 03 13')
  // Three large cards fill the whole width, and the fourth starts below them at row 3.
  expect(places(4, new Set([0, 1, 2, 3]))).toBe('00 10 20 03')
})

// In this layout card 3 stands at column 2, row 1. Left of it is the middle of card 1, which still
// counts as a hit. Down from card 1 skips its full height to card 6. Card 4 has nothing below and
// index 9 doesn't exist, so both stay put.
test.each([
  [0, 'right', 1],
  [3, 'left', 1],
  [1, 'down', 6],
  [4, 'down', 4],
  [5, 'up', 0],
  [9, 'up', 9],
] as const)('from card %i, %s leads to %i', (index, direction, next) => {
  expect(radioBentoNeighbor(radioBentoPlace(7, new Set([0, 1])), index, direction)).toBe(next)
})

// (1500 - 40) / 3 × 0.75 is 365. Three rows and the two gaps between them, 3 × 108.33 + 40, add up
// to the same.
test('a large card is a square', () => {
  const { posterSize, rowHeight } = radioBentoMetrics(1500, 20)
  expect([posterSize, rowHeight * 3 + 40]).toEqual([365, 365])
  expect(radioBentoMetrics(0, 20)).toEqual({ posterSize: 0, rowHeight: 0 })
  // Five large columns are cut to the three that exist.
  expect(radioBentoColumnTemplate(365, 5)).toBe('365px 365px 365px')
})

test('each station stands on the page once', () => {
  const station = (id: string, fields: Partial<Playlist>) =>
    ({ id, name: id, slug: id, systemCodes: [], ...fields }) as never
  const { stations } = bigPictureStations(
    {
      systemRadios: [
        station('late', { systemCodes: ['PS1'] }),
        station('early', { systemCodes: ['NES'], priority: 2 }),
        station('radio-event-x', { systemCodes: ['NES'], priority: 1 }),
        station('nowhere', {}),
      ],
      personalizedRadios: [station('own', {})],
      promotedUserPlaylists: [station('radio-vantor', {}), station('other', {})],
    },
    'page',
  )
  // "other" and "own" are in order of name, "early" goes before "late" for its priority, and
  // "nowhere" is missing because it has no system. The event has a system too, yet stands there
  // once.
  expect(stations.map(({ id }) => id)).toEqual(['radio-vantor', 'radio-event-x', 'other', 'own', 'early', 'late'])
})
