/*
 * Pins down how found games are sorted, grouped, labelled and given covers, and which page numbers
 * the search offers. The cases are tables of small inputs, many of them ties, blanks or missing
 * values. Rows are built by `row` and compared through `ids`, which joins their ids into one
 * string.
 */
import { expect, test } from 'vitest'
import type { SystemCodeType } from '../../common/enumerations'
import { searchPageNumbers } from '../library/search/searchPages'
import {
  groupSearchResultsBySystem,
  type SearchGame,
  type SearchResultRow,
  type SearchSortKey,
  searchAlternateCoverUrl,
  searchCoverUrl,
  sortSearchResults,
  yearAndRegion,
} from './SearchResultHelpers'

/**
 * The cast lets a row carry just the three fields that sorting and grouping read.
 */
const row = (id: string, systemCode: string, title = id) => ({ game: { id, systemCode, title } }) as SearchResultRow
const ids = (rows: SearchResultRow[]) => rows.map(({ game }) => game.id).join(' ')

// "match" ignores the direction, so it gives b a c even when descending. "alien" and "Alien" are
// equal without case, so a stays before b in both directions.
test.each<[SearchSortKey, boolean, string]>([
  ['match', true, 'b a c'],
  ['title', false, 'a b c'],
  ['title', true, 'c a b'],
])('sorted by %s, descending %s: %s', (key, isDescending, sorted) => {
  const rows = [row('a', 'NES', 'alien'), row('b', 'NES', 'Alien'), row('c', 'NES', 'Bomber')]
  // Gives b place 0, a place 1 and c place 2.
  const matchOrder = new Map([...'bac'].map((id, at) => [id, at]))
  expect(ids(sortSearchResults(rows, key, isDescending, matchOrder))).toBe(sorted)
})

test('systems stand in their order, those of the same place as the rows name them', () => {
  // GBA and PS1 both fall back to 999, so they follow NES in the order of their first rows.
  const sortOrders: Partial<Record<SystemCodeType, number>> = { NES: 1 }
  const rows = [row('1', 'GBA'), row('2', 'PS1'), row('3', 'NES'), row('4', 'GBA')]
  const groups = groupSearchResultsBySystem(
    rows,
    (code) => `System ${code}`,
    (code) => sortOrders[code] ?? 999,
  )
  expect(groups.map(({ systemTitle, results }) => `${systemTitle}: ${ids(results)}`)).toEqual([
    'System NES: 3',
    'System GBA: 1 4',
    'System PS1: 2',
  ])
})

// A year of 0 or null is left out. An "UNKNOWN" region of the rom still wins over the versions, so
// JP does not appear.
test.each([
  [{ year: 1991, rom: { region: 'NA' } }, '1991 · USA'],
  [{ year: 0, versions: [{ region: 'KR' }] }, 'KR'],
  [{ year: 1991, rom: { region: 'UNKNOWN' }, versions: [{ region: 'JP' }] }, '1991'],
  [{ year: null }, ''],
])('%j came out: %s', (game, text) => expect(yearAndRegion(game as unknown as SearchGame)).toBe(text))

// Blank URLs count as missing, and a front cover that equals the first one after trimming is no
// alternate.
test.each([
  ['p', 'f', 'p', 'f'],
  [' ', ' f ', 'f', null],
  ['p', ' p ', 'p', null],
  [null, null, null, null],
])('of the covers %j and %j the first is %j, then %j', (portrait, front, cover, alternate) => {
  const game = { urlFrontCoverPortrait: portrait, urlFrontCover: front }
  expect([searchCoverUrl(game), searchAlternateCoverUrl(game)]).toEqual([cover, alternate])
})

// Seven pages are all listed. With eight, the first, the last, and the current page with its
// neighbours remain.
test.each([
  [1, 7, [1, 2, 3, 4, 5, 6, 7]],
  [1, 8, [1, 2, 8]],
  [5, 8, [1, 4, 5, 6, 8]],
  [8, 8, [1, 7, 8]],
])('on page %i of %i the pages %j can be chosen', (current, pages, numbers) => {
  expect(searchPageNumbers(current, pages)).toEqual(numbers)
})
