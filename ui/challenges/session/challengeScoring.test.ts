/*
 * Checks how points, time left and missing values make up a challenge's score.
 */
import { expect, test } from 'vitest'
import { challengeScore } from './challengeScoring'

// One of 400 frames gives 299.5, rounded up to 300; zero points still earn 1.
test.each([
  { points: 100, elapsed: 0, limit: 3600, score: 300 },
  { points: 100, elapsed: 900, limit: 3600, score: 250 },
  { points: null, elapsed: 1200, limit: 3600, score: 233 },
  { points: 100, elapsed: 1, limit: 400, score: 300 },
  { points: 100, elapsed: 3700, limit: 3600, score: 100 },
  { points: 0, elapsed: 10, limit: 3600, score: 1 },
  { points: 100, elapsed: 0, limit: 0, score: 100 },
])('$points points in $elapsed of $limit frames give $score', ({ points, elapsed, limit, score }) => {
  expect(challengeScore(points, elapsed, limit)).toBe(score)
})
