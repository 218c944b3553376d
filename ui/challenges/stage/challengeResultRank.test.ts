/*
 * Starts from one flawless run and changes a few fields per case, so that each of the six rank
 * names is reached once.
 */
import { expect, test } from 'vitest'
import { challengeResultRankGet } from './challengeResultRank'

/**
 * With `elapsedFrames` at 100 the run is exactly on the threshold, which still counts as fast
 * enough.
 */
const run = { stars: 3, isRainbow: false, lives: 6, maxLives: 6, newBest: false, threeStarThresholdFrames: 100 }
test.each([
  { changes: { isRainbow: true, newBest: true }, name: 'Grand Vantor' },
  { changes: { isRainbow: true, stars: 1, lives: 1, maxLives: 1 }, name: 'Rainbow Runner' },
  { changes: { newBest: true }, name: 'Flawless Run' },
  { changes: { lives: 5 }, name: 'Speed Runner' },
  { changes: { stars: 2 }, name: 'Stage Scrapper' },
  { changes: { stars: 1 }, name: 'Credit Surfer' },
])('a stage can earn the rank of $name', ({ changes, name }) => {
  expect(challengeResultRankGet({ ...run, elapsedFrames: 100, ...changes }).name).toBe(name)
})
