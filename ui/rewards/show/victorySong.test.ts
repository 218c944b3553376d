/*
 * Checks the card sequence against the campaign's titles, and the cue table against that sequence.
 * Cards are named by their place, counted from 1 as in the table, so a shifted sequence shows up
 * as wrong ids.
 */
import { expect, test } from 'vitest'
import { summitTrialsSetTitles } from '../../../common/challenges/summitTrials'
import { VictoryCueTable, victoryActiveCards, victoryFocusCard } from './victoryCues'
import { VICTORY_CARD_SEQUENCE, VICTORY_LYRIC_LINES, VICTORY_SONG_LINES } from './victorySong'

const cardAt = (place: number) => VICTORY_CARD_SEQUENCE[place - 1]!.id

test('each set has one card, and so has each line that names none and is sung once', () => {
  // The 27 titles and 12 lyric lines make the 39 cards.
  expect([VICTORY_SONG_LINES.length, VICTORY_LYRIC_LINES.size, VICTORY_CARD_SEQUENCE.length]).toEqual([49, 12, 39])
  const sets = VICTORY_CARD_SEQUENCE.filter(({ kind }) => kind === 'set').map(({ title }) => title)
  expect(sets.toSorted()).toEqual([...summitTrialsSetTitles].sort())
  expect([25, 28, 29, 30, 33, 35, 36, 39].map(cardAt)).toEqual([
    'v2-01',
    'v2-04',
    'Sky Ajar',
    'pc-02',
    'br-02',
    'br-04',
    'out-01',
    'out-04',
  ])
})

// A cue includes its start and excludes its end: at 5978 cards 1 and 2 are out and 3 is lit. The
// empty lists lie before, between and after the cues.
test.each([
  [3999, []],
  [4000, [1, 2]],
  [5978, [3]],
  [20_899, [4]],
  [67_000, []],
  [70_292, [25]],
  [125_159, [24]],
  [125_160, [31, 32]],
  [137_000, []],
  [157_360, [13]],
  [168_200, [19, 20]],
  [202_479, [39]],
  [202_480, []],
])('at %i ms of the song the cards %j are lit, and the first of them is in the middle', (songMs, places) => {
  expect([...victoryActiveCards(songMs)]).toEqual(places.map(cardAt))
  expect(victoryFocusCard(songMs)).toBe(places[0] && cardAt(places[0]))
})

test('the cues are in the order of the song, and none is empty', () => {
  // The 12 chorus cards come three times and the other 27 once: 36 + 27 = 63.
  expect(VictoryCueTable).toHaveLength(63)
  for (const [at, { startMs, endMs }] of VictoryCueTable.entries()) {
    expect(endMs).toBeGreaterThan(startMs)
    expect(startMs).toBeGreaterThanOrEqual(VictoryCueTable[at - 1]?.startMs ?? 0)
  }
  expect(new Set(VictoryCueTable.map(({ cardId }) => cardId)).size).toBe(39)
})
