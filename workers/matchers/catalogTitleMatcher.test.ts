/*
 * Covers the way from a search score to a percentage and the choice between catalogue entries that
 * fit equally well. The exact map and the fuzzy search get the same entries, because both must
 * settle on the same game.
 */
import { expect, test } from 'vitest'
import type { CatalogTitleRow } from '../../common/records'
import { exactMatchMapBuild, fuzzyMatchBestGet } from './catalogTitleMatcher'
import { buildTitleCompareFuzzyIndex, fuzzyScoreToPercent } from './pcFuzzyCore'

// A score of 0 can still give less than 100 when the found title goes on: 11 more letters leave 83
// after 26 wanted letters, but only 73 after 13.
test.each([
  { score: 0, wanted: 'starquest', found: 'starquest', percent: 100 },
  { score: 0.001, wanted: 'starquest', found: 'starquesu', percent: 99 },
  { score: 0.25, wanted: 'star', found: 'stav', percent: 75 },
  { score: 0, wanted: 'legendofzeldaocarinaoftime', found: 'legendofzeldaocarinaoftimemasterquest', percent: 83 },
  { score: 0, wanted: 'ocarinaoftime', found: 'ocarinaoftimemasterquest', percent: 73 },
  { score: 0.1, wanted: 'starquest', found: 'quest', percent: 90 },
])('$wanted is $percent % $found', ({ score, wanted, found, percent }) => {
  expect(fuzzyScoreToPercent(score, wanted, found)).toBe(percent)
})

/**
 * Entries share one `titleCompare` unless a test sets another, so that they compete for the same
 * title.
 */
const entry = (id: string, more: Partial<CatalogTitleRow> = {}): CatalogTitleRow => ({
  id,
  gameId: id,
  title: id,
  titleCompare: 'starquest',
  releaseType: 'RELEASED',
  ...more,
})
const homebrew = (id: string) => entry(id, { releaseType: 'HOMEBREW' })
const child = (id: string) => entry(id, { titleParent: 'Star Saga' })

// In the first case the released game wins although it has a parent title and the homebrew has
// none: the release type is weighed first.
test.each([
  ['a released game', [homebrew('a'), child('b')], 'b'],
  ['a game without parent', [child('a'), entry('b')], 'b'],
  ['the smaller id', [entry('c'), entry('b'), entry('d')], 'b'],
])('of games with the same title, %s is taken', (_, catalog, id) => {
  // The reversed catalogue shows that the winner does not depend on which entry comes first.
  for (const rows of [catalog, catalog.toReversed()]) {
    expect(exactMatchMapBuild(rows).get('starquest')?.id).toBe(id)
    // One wrong letter of nine is a score of 0.111, which leaves 89 percent.
    expect(fuzzyMatchBestGet(buildTitleCompareFuzzyIndex(rows), 'starquist')).toMatchObject({ item: { id }, score: 89 })
  }
})

test('the title that goes on least beyond the wanted one wins, wherever the search had it', () => {
  const titles = ['starquesttwothereturn', 'starquestdx', 'starquestforever']
  const index = buildTitleCompareFuzzyIndex(titles.map((titleCompare) => entry(titleCompare, { titleCompare })))
  // All three begin with the wanted text and so tie in the index, which returns them in row order.
  // The percentage then favours the title with only two letters more.
  expect(fuzzyMatchBestGet(index, 'starquest')).toMatchObject({ item: { id: 'starquestdx' }, score: 90 })
  expect(fuzzyMatchBestGet(index, 'zzz')).toBeNull()
})
