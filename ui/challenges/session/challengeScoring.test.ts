import { expect, test } from 'vitest'
import { challengeScore, stageGrade, stageStarFrames } from './challengeScoring'

const times = { timeLimitFrames: null, twoStarFrames: null, threeStarFrames: null, rainbowFrames: null }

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

test('times for stars are summed, and a challenge can have its own', () => {
  expect(stageStarFrames([times], 3600)).toEqual({ twoStars: 3119, threeStars: 2399, rainbow: 1919 })
  const own = { ...times, timeLimitFrames: 1800, threeStarFrames: 1700 }
  expect(stageStarFrames([times, own], 3600)).toEqual({ twoStars: 3119 + 1559, threeStars: 2399 + 1700, rainbow: 2878 })
  expect(stageStarFrames([{ ...times, timeLimitFrames: 1 }], 3600)).toEqual({ twoStars: 1, threeStars: 1, rainbow: 1 })
})

test.each([
  { totalFrames: 1919, lives: 6, stars: 3, isRainbow: true },
  { totalFrames: 1920, lives: 6, stars: 3, isRainbow: false },
  { totalFrames: 1919, lives: 5, stars: 3, isRainbow: false },
  { totalFrames: 2399, lives: 2, stars: 2, isRainbow: false },
  { totalFrames: 2399, lives: 1, stars: 1, isRainbow: false },
  { totalFrames: 2400, lives: 6, stars: 2, isRainbow: false },
  { totalFrames: 3120, lives: 6, stars: 1, isRainbow: false },
  { totalFrames: 1000, lives: 2, maxLives: 2, stars: 2, isRainbow: true },
])('$totalFrames frames with $lives lives left earn $stars stars', ({ stars, isRainbow, maxLives = 6, ...run }) => {
  const starFrames = stageStarFrames([times], 3600)
  expect(stageGrade({ ...run, maxLives, starFrames })).toEqual({ stars, isRainbow })
})
