/*
 * Grades runs by frames and lives. starFrames settles the limits of one challenge, and stageGrade
 * adds them up over the stage, compares the total time through starsByTime and then lets the lives
 * lower the stars.
 */
import type { Challenge } from '../../../common/records'

type Limits = Pick<Challenge, 'timeLimitFrames' | 'twoStarFrames' | 'threeStarFrames' | 'rainbowFrames'>

export const MAX_LIVES = 6

/** Where a challenge names no times of its own, they are shares of its limit. */
export function starFrames(challenge: Limits, stageLimitFrames: number) {
  const limit = challenge.timeLimitFrames ?? stageLimitFrames
  // Gives the last whole frame before the fraction is reached, and at least 1. For a limit of 600
  // frames, two stars end at 519, three at 399 and the rainbow at 319.
  const share = (fifteenths: number) => Math.max(1, Math.ceil((fifteenths * limit) / 15) - 1)
  return {
    two: challenge.twoStarFrames ?? share(13),
    three: challenge.threeStarFrames ?? share(10),
    rainbow: challenge.rainbowFrames ?? share(8),
  }
}

export const starsByTime = (frames: number, limits: { two: number; three: number }) =>
  frames <= limits.three ? 3 : frames <= limits.two ? 2 : 1

/** Lost lives cost stars; the rainbow is for those who lost none. */
export function stageGrade(
  challenges: Limits[],
  stageLimitFrames: number,
  result: { elapsedFrames: number; livesRemaining: number; maxLives: number },
): { stars: number; isRainbow: boolean } {
  const limits = challenges.map((challenge) => starFrames(challenge, stageLimitFrames))
  const sum = (name: 'two' | 'three' | 'rainbow') => limits.reduce((total, limit) => total + limit[name], 0)
  const { elapsedFrames, livesRemaining, maxLives } = result
  const stars = starsByTime(elapsedFrames, { two: sum('two'), three: sum('three') })
  // Two lives left allow two stars at most, and even with none left one star remains.
  return {
    stars: Math.min(stars, Math.max(1, livesRemaining)),
    isRainbow: livesRemaining >= maxLives && elapsedFrames <= sum('rainbow'),
  }
}

/** 741 frames are "12.35s", 3930 are "1:05.50". */
export function timeLabel(frames: number): string {
  const seconds = frames / 60
  if (seconds < 60) return `${seconds.toFixed(2)}s`
  const minutes = Math.floor(seconds / 60)
  return `${minutes}:${(seconds - minutes * 60).toFixed(2).padStart(5, '0')}`
}
