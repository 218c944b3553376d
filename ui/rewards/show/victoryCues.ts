import { VICTORY_CARD_SEQUENCE } from './victorySong'

/** The card's place in the sequence, counted from 1, and when it lights up and goes out, in milliseconds of the song. */
type CueRow = readonly [card: number, startMs: number, endMs: number]

// biome-ignore format: a table, one line of the song a row.
const CUES: CueRow[] = [
  // First verse.
  [1, 4000, 5978], [2, 4000, 5978],
  [3, 5978, 8398],
  [4, 8398, 20900],
  [5, 20900, 23419], [6, 20900, 23419],
  [7, 23419, 25922],
  [8, 25922, 28425],
  [9, 28425, 30927],
  [10, 30927, 33430],
  [11, 33430, 35932],
  [12, 35932, 40938],
  // Chorus.
  [13, 40938, 42189], [14, 42189, 43440],
  [15, 43440, 45943],
  [16, 45943, 48446], [17, 45943, 48446],
  [18, 48446, 50948],
  [19, 50948, 53451], [20, 50948, 53451],
  [21, 53451, 55953],
  [22, 55953, 58456],
  [23, 58456, 60960], [24, 58456, 60960],
  // Second verse.
  [25, 67820, 70293],
  [26, 70293, 72790],
  [27, 72790, 75290],
  [28, 75290, 77790],
  [29, 77790, 81540],
  [30, 81540, 86072],
  // Chorus.
  [13, 86072, 87240], [14, 87240, 88490],
  [15, 88490, 90990],
  [16, 90990, 93490], [17, 90990, 93490],
  [18, 93490, 95990],
  [19, 95990, 98500], [20, 95990, 98500],
  [21, 98500, 101000],
  [22, 101000, 103500],
  [23, 103500, 105542], [24, 105542, 125160],
  // Bridge.
  [31, 125160, 128110], [32, 125160, 128110],
  [33, 128110, 130610],
  [34, 130610, 133115],
  [35, 133115, 136480],
  // Last chorus.
  [13, 157360, 158588], [14, 158588, 159863],
  [15, 159863, 162365],
  [16, 162365, 164868], [17, 162365, 164868],
  [18, 164868, 167370],
  [19, 167370, 169873], [20, 168145, 169873],
  [21, 169873, 172376],
  [22, 172376, 174878],
  [23, 174878, 176150], [24, 176150, 177435],
  // The end.
  [36, 177435, 179880],
  [37, 179880, 182380],
  [38, 182380, 184841],
  [39, 184841, 202480],
]

export const VictoryCueTable = CUES.map(([card, startMs, endMs]) => ({
  cardId: VICTORY_CARD_SEQUENCE[card - 1]!.id,
  startMs,
  endMs,
}))

/** The cards that are lit at a time of the song. */
export const victoryActiveCards = (songMs: number): Set<string> =>
  new Set(
    VictoryCueTable.filter(({ startMs, endMs }) => startMs <= songMs && songMs < endMs).map(({ cardId }) => cardId),
  )

/** Of the cards lit at the same time the first one of the sequence, or undefined. */
export function victoryFocusCard(songMs: number): string | undefined {
  const active = victoryActiveCards(songMs)
  return VICTORY_CARD_SEQUENCE.find(({ id }) => active.has(id))?.id
}
