import type { Challenge, ChallengeStage } from '../../../common/records'

type StarTimes = Pick<Challenge, 'timeLimitFrames' | 'twoStarFrames' | 'threeStarFrames' | 'rainbowFrames'>

export interface StageStarFrames {
  twoStars: number
  threeStars: number
  rainbow: number
}

const POINTS_USUAL = 100
/** The best times that earn a grade lie below these shares of the time limit, in fifteenths. */
const [TWO_STARS, THREE_STARS, RAINBOW] = [13, 10, 8]

export const challengeLimitFrames = (
  challenge: Pick<Challenge, 'timeLimitFrames'> | null | undefined,
  stage: Pick<ChallengeStage, 'timeLimitFrames'> | null | undefined,
): number => challenge?.timeLimitFrames ?? stage?.timeLimitFrames ?? 0

const framesBelow = (fifteenths: number, limit: number) => Math.max(1, Math.ceil((fifteenths * limit) / 15) - 1)

/** Up to these times, in frames, a whole stage earns its stars and the rainbow. */
export function stageStarFrames(challenges: readonly StarTimes[], stageLimitFrames: number): StageStarFrames {
  const sums = { twoStars: 0, threeStars: 0, rainbow: 0 }
  for (const challenge of challenges) {
    const limit = challenge.timeLimitFrames ?? stageLimitFrames
    sums.twoStars += challenge.twoStarFrames ?? framesBelow(TWO_STARS, limit)
    sums.threeStars += challenge.threeStarFrames ?? framesBelow(THREE_STARS, limit)
    sums.rainbow += challenge.rainbowFrames ?? framesBelow(RAINBOW, limit)
  }
  return sums
}

/** A cleared challenge earns its points, and up to twice as many again for the time that was left. */
export function challengeScore(points: number | null, elapsedFrames: number, limitFrames: number): number {
  const share = limitFrames > 0 ? Math.min(1, Math.max(0, (limitFrames - elapsedFrames) / limitFrames)) : 0
  return Math.max(1, Math.round((points ?? POINTS_USUAL) * (1 + 2 * share)))
}

interface StageRun {
  totalFrames: number
  lives: number
  maxLives: number
  starFrames: StageStarFrames
}

/** Lives count as much as time: with two lives left there are two stars at most, with the last one a single star. */
export function stageGrade({ totalFrames, lives, maxLives, starFrames }: StageRun) {
  const starsByTime = totalFrames <= starFrames.threeStars ? 3 : totalFrames <= starFrames.twoStars ? 2 : 1
  return {
    stars: Math.min(starsByTime, Math.max(1, lives)),
    isRainbow: lives === maxLives && totalFrames <= starFrames.rainbow,
  }
}
