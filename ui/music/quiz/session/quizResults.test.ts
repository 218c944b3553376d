import { expect, test } from 'vitest'
import type { QuizResult } from '../../../../common/records'
import { quizSessionRankOf } from '../library/quizSessionRanks'
import { bestStreakOf } from './quizResults'
import { quizTitleInitials } from './quizTitleInitials'
import { runningScoreOf, streakOf } from './useMusicQuiz'

const answers = (marks: string) =>
  [...marks].map((mark) => ({ correct: mark === '+', submitted: mark !== '?' }) as never)

test('score and streak count what is answered, the streak only what lies before the question', () => {
  expect(runningScoreOf(answers('+-+??'))).toBe(67)
  expect([streakOf(answers('+-++?'), 4), streakOf(answers('+-++?'), 3), streakOf([], 0)]).toEqual([2, 1, 0])
})

test.each([
  ['++-++', { length: 2, first: 1, last: 2 }],
  ['-+++', { length: 3, first: 2, last: 4 }],
  ['--', null],
])('the best streak of %s', (marks, streak) => {
  expect(bestStreakOf(answers(marks) as QuizResult['answers'])).toEqual(streak)
})

test.each([
  [100, 'Shogun Listener', 'Top rank reached'],
  [70, 'Sound Hunter', '10 percentage points to rank A'],
  [0, 'Novice', '35 percentage points to rank D'],
])('%i %% right make a %s: %s', (accuracy, name, progressText) => {
  expect(quizSessionRankOf(accuracy)).toMatchObject({ rank: { name }, progressText })
})

test.each([
  ['Final Fantasy', 'FF'],
  ['Tetris', 'TET'],
  [' ', '…'],
])('"%s" is short for %s', (title, initials) => {
  expect(quizTitleInitials(title)).toBe(initials)
})
