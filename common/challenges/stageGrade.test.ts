import { expect, test } from 'vitest'
import { stageGrade, stageStarFrames } from './stageGrade'

const times = { timeLimitFrames: null, twoStarFrames: null, threeStarFrames: null, rainbowFrames: null }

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
  { totalFrames: 1919, lives: 2, stars: 2, isRainbow: false },
  { totalFrames: 2399, lives: 2, stars: 2, isRainbow: false },
  { totalFrames: 2399, lives: 1, stars: 1, isRainbow: false },
  { totalFrames: 2400, lives: 6, stars: 2, isRainbow: false },
  { totalFrames: 3120, lives: 6, stars: 1, isRainbow: false },
  { totalFrames: 1000, lives: 2, maxLives: 2, stars: 2, isRainbow: true },
  { totalFrames: 100, lives: 0, stars: 1, isRainbow: false },
])('$totalFrames frames with $lives lives left earn $stars stars', ({ stars, isRainbow, maxLives = 6, ...run }) => {
  const starFrames = stageStarFrames([times], 3600)
  expect(stageGrade({ ...run, maxLives, starFrames })).toEqual({ stars, isRainbow })
})
