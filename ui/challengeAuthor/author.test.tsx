/*
 * Checks the pure functions beneath the author's sidebar: frames to seconds and back, arrow
 * movement between controls, and the list of seconds on offer. Nothing is rendered, and each case
 * builds its own draft or grid.
 */
import { expect, test } from 'vitest'
import type { ChallengeDraft } from '../../common/records'
import { type AuthorControlId, authorFocusGrid, authorFocusKeep, authorFocusMove } from './authorFocus'
import { isScoringChanged, isScoringValid, scoringFramesOf, scoringTimesOf } from './authorScoring'
import { secondsOffered } from './SecondsPickerDialog'

const draftCreate = (frames: Partial<ChallengeDraft>) =>
  ({ timeLimitFrames: null, stage: { timeLimitFrames: 900 }, ...frames }) as ChallengeDraft

// At 60 frames a second, 607 frames are 10.1167 s and open as 10.12; 10.12 * 60 = 607.2 rounds
// back to 607, so the stored count survives the trip.
test.each([
  [{ timeLimitFrames: 600 }, [10, 9, 7, 5]],
  [{ timeLimitFrames: 1800 }, [30, 26, 20, 16]],
  [{}, [15, 13, 10, 8]],
  [{ timeLimitFrames: 607, twoStarFrames: 601 }, [10.12, 10.02, 7, 5]],
])('a draft with %o opens with the times %o', (frames, expected) => {
  const times = scoringTimesOf(draftCreate(frames))
  expect(Object.values(times)).toEqual(expected)
  expect(scoringFramesOf(times)).toMatchObject(frames)
  expect(isScoringValid(times)).toBe(true)
  // A draft that lacks star times counts as changed, since the defaults shown are not stored yet.
  expect(isScoringChanged(draftCreate(frames), times)).toBe(true)
  expect(isScoringChanged(draftCreate(scoringFramesOf(times)), times)).toBe(false)
})

test('arrows lead through the controls that can be used', () => {
  const move = (from: AuthorControlId, action: 'moveUp' | 'moveDown' | 'moveRight', ...skipped: AuthorControlId[]) =>
    authorFocusMove(
      authorFocusGrid((id) => skipped.includes(id)),
      from,
      action,
    )
  // The seventh column is cut to the only one in the row below.
  expect(move('advance60', 'moveDown')).toBe('cheats')
  expect(move('advance60', 'moveDown', 'cheats')).toBe('loadState')
  expect(move('rainbow', 'moveDown')).toBe('save')
  expect(move('save', 'moveUp')).toBe('limit')
  // Past the end of a row or of the grid the focus stays where it is.
  expect(move('publish', 'moveRight')).toBe('publish')
  expect(move('publish', 'moveDown')).toBe('publish')
  expect(authorFocusKeep([['limit'], ['save']], 'test')).toBe('limit')
})

test('seconds are whole, except for the present value', () => {
  expect(secondsOffered(8.67, 1, 12.5)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 8.67, 9, 10, 11, 12])
})
