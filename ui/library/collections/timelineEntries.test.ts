/*
 * Checks how one small list of entries is put in order in two ways: grouped into a timeline by
 * title and year, and laid flat as the covers of a collection grid. Both tests read the same list,
 * so a change to it shifts the expectations of both. The slug table stands by itself.
 */
import { expect, test } from 'vitest'
import type { Game } from '../../../common/records'
import { systemCodeFromTopGamesSlug } from '../../state/collections/topGamesSlug'
import { collectionGamesByYear, gamesOrdered } from './CollectionGameGrid'
import { timelineEntries } from './timelineEntries'

const entry = (id: string, title: string, year: number | null, systemCode: string) => {
  return { id, gameId: id, game: { id, title, year, systemCode } as Game }
}

/**
 * The three Tetris entries of 1989 differ in case and spaces but share the key "tetris__1989",
 * while the one of 2001 keeps its own. Year 0 counts as undated, like null. The last entry has no
 * game and must not show up.
 */
const entries = [
  entry('undated', 'Zeta', null, 'NES'),
  entry('tetris gb', 'Tetris', 1989, 'GB'),
  entry('tetris nes', ' tetris ', 1989, 'NES'),
  entry('tetris late', 'Tetris', 2001, 'GBA'),
  entry('year 0', 'Alpha', 0, 'SNES'),
  entry('early', 'Boulder', 1984, 'MSX'),
  entry('atari', 'TETRIS', 1989, 'ATARI2600'),
  { id: 'gone', gameId: 'gone' },
]

test.each([
  {
    order: 'oldest-first',
    years: [1984, 1989, 2001, null, null],
    titles: ['Boulder', 'Tetris', 'Tetris', 'Alpha', 'Zeta'],
  },
  {
    order: 'newest-first',
    years: [null, null, 2001, 1989, 1984],
    titles: ['Alpha', 'Zeta', 'Tetris', 'Tetris', 'Boulder'],
  },
] as const)('one entry for each title and year, $order', ({ order, years, titles }) => {
  const shown = timelineEntries(entries, order)
  expect(shown.map(({ year }) => year)).toEqual(years)
  // Compared without case or outer spaces, because a group takes its title from whichever spelling
  // sorts first.
  expect(shown.map(({ title }) => title.trim().toLowerCase())).toEqual(titles.map((title) => title.toLowerCase()))
  expect(shown.find(({ year }) => year === 1989)!.games.map(({ id }) => id)).toEqual([
    'atari',
    'tetris gb',
    'tetris nes',
  ])
})

test('covers stand from the oldest game to the newest, undated ones last', () => {
  // Within one year the order of the input holds: "atari" follows "tetris nes", and "undated"
  // stands before "year 0" although Alpha sorts before Zeta.
  const ordered = ['early', 'tetris gb', 'tetris nes', 'atari', 'tetris late', 'undated', 'year 0']
  expect(gamesOrdered(collectionGamesByYear(entries)).map(({ gameId }) => gameId)).toEqual(ordered)
})

test.each([
  ['top-library-games-snes', 'SNES'],
  ['top-library-games-SNES', 'SNES'],
  ['TOP-LIBRARY-GAMES-snes', null],
  ['top-library-games-everywhere', null],
  [null, null],
])('the slug %s names the system %s', (slug, code) => {
  expect(systemCodeFromTopGamesSlug(slug)).toBe(code)
})
