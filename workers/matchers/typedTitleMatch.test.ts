/*
 * Feeds hand-made catalogue rows to `typedTitleMatch` and checks which candidates come back, in
 * which order and with what score. Builders fill in the fields a test does not care about, and
 * `found` reduces the answer to pairs of id and score. The typed title is "Star Quest" on PC
 * unless a test sets another.
 */
import { expect, test } from 'vitest'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { MatchCatalogs, MatchOutsideRow } from '../../common/records'
import type { GamesQueryInput } from '../protocol/WorkerJobs'
import { typedTitleMatch } from './typedTitleMatch'

const own = (gameId: string, titleCompare: string, matchLabel = gameId): MatchCatalogs['vantorRows'][number] => ({
  gameId,
  canonicalTitle: gameId,
  matchLabel,
  titleCompare,
})
const outside = (id: string, titleCompare: string, more: Partial<MatchOutsideRow> = {}): MatchOutsideRow => ({
  id,
  title: id,
  titleCompare,
  ...more,
})
const match = (catalogs: Partial<MatchCatalogs>, more: Partial<GamesQueryInput> = {}) =>
  typedTitleMatch({ systemCode: 'PC', query: 'Star Quest', catalogs, ...more })
/**
 * Undefined if the answer has no result at all, which differs from a result with an empty list.
 */
const found = (...values: Parameters<typeof match>) =>
  match(...values).results[0]?.matches.map(({ targetId, score }) => [targetId, score])

// Three candidates reach 100, and equals keep the order in which the catalogues are joined: our
// own, IGDB, Steam. `starquest2` goes on beyond the nine typed letters and gets 99 times the root
// of 9/10, rounded to 94. Of the two rows for `game` the better one counts, and its label becomes
// the alias.
test('candidates of all catalogues stand in one list, best first, a game of ours once', () => {
  const answer = match({
    steamRows: [outside('steam', 'starquest', { steamAppId: '10', releaseYear: 1999 })],
    igdbRows: [outside('igdb', 'starquest', { linkedGameId: 'game' })],
    launchBoxRows: [outside('box', 'starquest2')],
    vantorRows: [own('game', 'starquestthefirst'), own('other', 'starquist'), own('game', 'starquest', 'Star Quest')],
  })
  expect(answer).toMatchObject({ totalWithMatches: 1, results: [{ sourceTitle: 'Star Quest', topScore: 100 }] })
  expect(answer.results[0]?.matches).toEqual([
    {
      targetId: 'game',
      targetTitle: 'game',
      score: 100,
      targetData: {
        matchCatalog: 'vantor',
        matchCatalogLabel: 'Vantor',
        catalogRecordId: 'game',
        matchedAlias: 'Star Quest',
      },
    },
    expect.objectContaining({ targetId: 'igdb', targetData: expect.objectContaining({ existingGameId: 'game' }) }),
    expect.objectContaining({
      targetId: 'steam',
      targetData: {
        matchCatalog: 'steam',
        matchCatalogLabel: 'Steam',
        catalogRecordId: 'steam',
        year: 1999,
        steamAppId: '10',
      },
    }),
    expect.objectContaining({ targetId: 'box', score: 94 }),
    expect.objectContaining({ targetId: 'other', score: 89 }),
  ])
})

// The long book title holds "Zelda" only at its very end and still comes before "Zeldar", which is
// far more alike in letters. The order of the typed words does not matter, and "2" finds "II".
test('a title that holds all typed words stands before one that does not', () => {
  const titles = [
    'Axelay',
    'Zeldar the Lost Link',
    'The Legend of Zelda: A Link to the Past',
    'Zelda II: The Adventure of Link',
    'Pokémon Puzzle League',
    'The Big Book of Games That Are All Called by One Very Long Name, Including Zelda',
  ]
  const rows = titles.map((title) => outside(title, titleAdjust(title)))
  const order = (query: string) => found({ igdbRows: rows }, { query })!.map(([title]) => titles.indexOf(String(title)))
  expect(order('zelda')).toEqual([3, 2, 5, 1, 0, 4])
  expect(order('link the zelda 2')[0]).toBe(3)
  expect(order('pokemon')[0]).toBe(4)
  expect(order('zeld')).toEqual([1, 3, 2, 5, 0, 4])
})

// With `exact` present even our own game at 100 is left out; with only `near`, at 94, the full
// list comes back.
test('asked for, only exact games of IGDB are answered, if there are any', () => {
  const vantorRows = [own('game', 'starquest')]
  const exactOnly = { preferExactIgdbOnly: true }
  const igdbRows = [outside('near', 'starquest2'), outside('exact', 'starquest')]
  expect(found({ vantorRows, igdbRows }, exactOnly)).toEqual([['exact', 100]])
  expect(found({ vantorRows, igdbRows: igdbRows.slice(0, 1) }, exactOnly)).toEqual([
    ['game', 100],
    ['near', 94],
  ])
})

// Ten from each of four catalogues make 40, and the joint list is cut to 24.
test('each catalogue gives ten candidates at most, all together 24', () => {
  const many = Array.from({ length: 50 }, (_, number) => outside(`${number}`, 'starquest'))
  const vantorRows = many.map(({ id, titleCompare }) => own(id, titleCompare))
  expect(found({ vantorRows })).toHaveLength(10)
  expect(found({ vantorRows, igdbRows: many, launchBoxRows: many, steamRows: many })).toHaveLength(24)
})

test('a title of which nothing is left finds nothing; neither does a refused catalogue', () => {
  // The row with the empty key must not come up, even for a query that is empty too.
  const vantorRows = [own('empty', ''), own('game', 'starquest')]
  for (const query of ['The', 'ドラゴン', ''])
    expect(match({ vantorRows }, { query })).toMatchObject({ results: [], totalWithMatches: 0 })
  // An empty query falls back on the adjusted one that comes with the catalogues.
  expect(found({ vantorRows, queryAdjusted: 'starquest' }, { query: '' })).toEqual([['game', 100]])
  // Without rows there is still one result, holding no matches.
  expect(match({})).toMatchObject({ results: [{ matches: [], topScore: 0 }], totalWithMatches: 0 })
})
