/*
 * Covers when a challenge set is held back and why, which rows of a leaderboard are shown, and
 * when the player's own times stand in for a board. The cases are tables of plain values, and rows
 * are reduced to short strings, so that order, gaps and the own mark can be compared at once.
 */
import { expect, test } from 'vitest'
import type { ChallengeSet } from '../../../common/records'
import { challengeLeaderboardResolve, challengeLeaderboardRows } from './challengeLeaderboard'
import { challengeSetUnplayableReason, isChallengeSetPlayable } from './challengeRules'

const published = { publishedAt: '2025-11-03', locked: false, requiredSetTitle: null, playable: false }
// Each row gives the set, then the result for players and for authors. The locked set is not
// playable either, yet the lock is the reason told. The unpublished one is held back from players
// only.
test.each([
  [null, 'No matching game file on this computer', 'No matching game file on this computer'],
  [published, 'No matching game file on this computer', 'No matching game file on this computer'],
  [{ ...published, locked: true, requiredSetTitle: 'One' }, 'Complete "One" first', 'Complete "One" first'],
  [{ ...published, publishedAt: null, playable: true }, 'Coming soon', 'playable'],
])('the set %j is held back with a reason, for players and for authors', (set, player, author) => {
  // A reason is asked for only once the set has proved unplayable.
  const reasonFor = (includeUnpublished: boolean) =>
    isChallengeSetPlayable(set, { includeUnpublished })
      ? 'playable'
      : challengeSetUnplayableReason(set, { includeUnpublished })
  expect([reasonFor(false), reasonFor(true)]).toEqual([player, author])
})

const leader = (rank: number, displayName: string, userId?: string) => {
  return { rank, displayName, userId, timeLabel: '', timeFrames: rank * 60 }
}
/**
 * Out of order on purpose, as the rows must come sorted by rank. Ranks 3 and 4 are absent, which
 * makes the gap before 5.
 */
const leaders = [leader(5, 'Robin', 'AB-12'), leader(1, 'Kim'), leader(2, 'Sam')]
// Names match without regard to case and outer spaces, ids also without dashes. A top of 1 still
// keeps the own row at 5. Blank names and ids match nobody; otherwise entries without a user id
// would count as the player's. Two leaders sharing rank 1 have no gap between them, and an empty
// board gets no "unranked" row.
test.each([
  { entries: leaders, top: null, player: ' robin ', rows: ['1', '2', 'gap', '5 own'] },
  { entries: leaders, top: 1, player: { userId: 'ab12' }, rows: ['1', 'gap', '5 own'] },
  { entries: leaders, top: 3, player: { displayName: '', userId: '' }, rows: ['1', '2', 'unranked'] },
  { entries: [leader(1, 'Kim'), leader(1, 'Sam')], top: 3, player: 'Sam', rows: ['1', '1 own'] },
  { entries: [], top: 3, player: 'Sam', rows: [] },
])('the top $top of the board for $player: $rows', ({ entries, top, player, rows }) => {
  const shown = challengeLeaderboardRows(entries, top, player).map((row) =>
    row.kind === 'entry' ? `${row.entry.rank}${row.entry.isCurrentUser ? ' own' : ''}` : row.kind,
  )
  expect(shown).toEqual(rows)
})

test("without a board, the player's own times make one as soon as none is missing", () => {
  const stages = [
    { id: 'a', challenges: [{ id: 'a1' }, { id: 'a2' }] },
    { id: 'b', challenges: [{ id: 'b1' }] },
  ] as ChallengeSet['stages']
  const best = (bestTimeFrames: number) => ({ bestTimeFrames, bestStars: 1, attempts: 1, isRainbow: false })
  // The board passed in has no entries, so the result rests on the player's own times.
  const boardOf = (byStage: Record<string, number>, byChallenge: Record<string, number>) =>
    challengeLeaderboardResolve(
      { runCount: 0, entries: [] },
      {
        stages,
        progressByStageId: Object.fromEntries(Object.entries(byStage).map(([id, frames]) => [id, best(frames)])),
        progressByChallengeId: Object.fromEntries(
          Object.entries(byChallenge).map(([id, frames]) => [id, best(frames)]),
        ),
      },
      'You',
    )?.entries.map(({ displayName, timeLabel }) => `${displayName} ${timeLabel}`)
  // 600 + 60 = 660 frames, shown as 11 seconds at 60 frames each.
  expect(boardOf({ a: 600, b: 60 }, {})).toEqual(['You 11.00s'])
  // A time of 0 counts as missing, so the stage times are dropped as a whole and the challenges
  // are summed: 180 frames.
  expect(boardOf({ a: 600, b: 0 }, { a1: 60, a2: 60, b1: 60 })).toEqual(['You 3.00s'])
  // Stage b has no time in either record, so no own board is made and the empty one comes back.
  expect(boardOf({ a: 600 }, { a1: 60, a2: 60 })).toEqual([])
})
