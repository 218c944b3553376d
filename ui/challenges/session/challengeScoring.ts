import type { Challenge, ChallengeStage } from '../../../common/records'

const POINTS_DEFAULT = 100

export const challengeLimitFrames = (
  challenge: Pick<Challenge, 'timeLimitFrames'> | null | undefined,
  stage: Pick<ChallengeStage, 'timeLimitFrames'> | null | undefined,
): number => challenge?.timeLimitFrames ?? stage?.timeLimitFrames ?? 0

/** A cleared challenge earns its points, and up to twice as many again for the time that was left. */
export function challengeScore(points: number | null, elapsedFrames: number, limitFrames: number): number {
  const share = limitFrames > 0 ? Math.min(1, Math.max(0, (limitFrames - elapsedFrames) / limitFrames)) : 0
  return Math.max(1, Math.round((points ?? POINTS_DEFAULT) * (1 + 2 * share)))
}
