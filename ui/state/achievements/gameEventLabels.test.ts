/*
 * Checks which event labels a game gets, with which text and in which order. All rows of the table
 * share one set of groups and one hub list and differ only in the ids of the game, so a row passes
 * only when matching, sorting and wording agree.
 */
import { expect, test } from 'vitest'
import type { PlayJamHubGame, RaEventGroup } from '../../../common/records'
import { gameEventLabels } from './gameEventLabels'

const group = (slug: string, achievement: object, rest: object = {}) =>
  ({ slug, kind: 'OTHER', achievements: [achievement], ...rest }) as RaEventGroup
const ours = { appGameId: 'game', raGameId: 7 }
/**
 * The weekly groups stand here as 10 before 2, and sorting their numbers as text would leave them
 * so. The first slug has capitals and must still count as weekly.
 */
const activeEventGroups = [
  group('Vantor-Weekly-10', ours),
  group('aotw-12', ours),
  group('vantor-weekly-2', ours),
  group('vantor-daily', ours),
  group('vantor-daily-5', { appGameId: null, raGameId: 7 }),
  group('summer', ours, { title: ' Summer Party ' }),
  group('roulette-1', { appGameId: 'other', raGameId: 8 }),
]
const weeklyHubGames = [{ appGameId: null, raGameId: 7 }] as PlayJamHubGame[]

test.each([
  {
    why: 'a game is known by either id',
    game: { gameId: 'game', raGameId: '7' },
    labels: [
      'Vantor Daily 5pt',
      'Vantor Daily',
      'Vantor Weekly 2pt',
      'Vantor Weekly 10pt',
      'Achievement of the Week',
      'Summer Party',
      'PlayJam',
    ],
  },
  { why: 'another game takes part elsewhere', game: { gameId: 'other', raGameId: null }, labels: ['Roulette'] },
  { why: 'a game without ids takes part in nothing', game: { gameId: ' ', raGameId: '' }, labels: [] },
])('$why', ({ game, labels }) => {
  const found = gameEventLabels({ ...game, activeEventGroups, weeklyHubGames })
  expect(found.map(({ label }) => label)).toEqual(labels)
})
