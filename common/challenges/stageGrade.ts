// What a run is worth. The program shows the grade at once, and the service stores the same one.
import type { Challenge } from '../records'

type StarTimes = Pick<Challenge, 'timeLimitFrames' | 'twoStarFrames' | 'threeStarFrames' | 'rainbowFrames'>

/** The slowest times that still earn a grade. */
interface StarFrames {
  twoStars: number
  threeStars: number
  rainbow: number
}

/** The lives of a set that names no number of its own. */
export const LIVES_DEFAULT = 6
/** Where a challenge names no times of its own, they lie below these shares of its limit. */
export const STAR_FIFTEENTHS: Readonly<StarFrames> = { twoStars: 13, threeStars: 10, rainbow: 8 }

const framesBelow = (fifteenths: number, limit: number) => Math.max(1, Math.ceil((fifteenths * limit) / 15) - 1)

export function challengeStarFrames(challenge: StarTimes, stageLimitFrames: number): StarFrames {
  const limit = challenge.timeLimitFrames ?? stageLimitFrames
  return {
    twoStars: challenge.twoStarFrames ?? framesBelow(STAR_FIFTEENTHS.twoStars, limit),
    threeStars: challenge.threeStarFrames ?? framesBelow(STAR_FIFTEENTHS.threeStars, limit),
    rainbow: challenge.rainbowFrames ?? framesBelow(STAR_FIFTEENTHS.rainbow, limit),
  }
}

/** Of a whole stage: the sums over its challenges. */
export function stageStarFrames(challenges: readonly StarTimes[], stageLimitFrames: number): StarFrames {
  const sums = { twoStars: 0, threeStars: 0, rainbow: 0 }
  for (const challenge of challenges) {
    const { twoStars, threeStars, rainbow } = challengeStarFrames(challenge, stageLimitFrames)
    sums.twoStars += twoStars
    sums.threeStars += threeStars
    sums.rainbow += rainbow
  }
  return sums
}

export const starsByTime = (frames: number, { twoStars, threeStars }: StarFrames): number =>
  frames <= threeStars ? 3 : frames <= twoStars ? 2 : 1

interface StageRun {
  totalFrames: number
  lives: number
  maxLives: number
  starFrames: StarFrames
}

/** Lives count as much as time: with two lives left there are two stars at most, with the last one a single star. */
export const stageGrade = ({ totalFrames, lives, maxLives, starFrames }: StageRun) => ({
  stars: Math.min(starsByTime(totalFrames, starFrames), Math.max(1, lives)),
  isRainbow: lives >= maxLives && totalFrames <= starFrames.rainbow,
})
