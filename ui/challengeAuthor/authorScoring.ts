// The times of a challenge as its author sets them, in seconds. The service counts frames.
import { CHALLENGE_FPS } from '../../common/challenges/challengeTime'
import { STAR_FIFTEENTHS } from '../../common/challenges/stageGrade'
import type { ChallengeFrames } from '../../common/channel/challenges'
import type { ChallengeDraft } from '../../common/records'

export type ScoringField = 'limit' | 'twoStar' | 'threeStar' | 'rainbow'
export type ScoringTimes = Record<ScoringField, number>

/**
 * Ties each sidebar field to its frame count in the service. Conversion and change detection both
 * walk this list, so a field missing here would be neither sent nor compared.
 */
export const scoringFields: { id: ScoringField; label: string; frames: keyof ChallengeFrames }[] = [
  { id: 'limit', label: 'Time limit', frames: 'timeLimitFrames' },
  { id: 'twoStar', label: '2 stars', frames: 'twoStarFrames' },
  { id: 'threeStar', label: '3 stars', frames: 'threeStarFrames' },
  { id: 'rainbow', label: 'Rainbow', frames: 'rainbowFrames' },
]

export const authorScoringFieldLabel = (id: string): string =>
  scoringFields.find((field) => field.id === id)?.label ?? id

const SECONDS_MIN = 0.01
const LIMIT_DEFAULT = 10

/**
 * Null, undefined and 0 all take the fallback. Two decimals are enough: the rounding error of at
 * most 0.005 s is 0.3 frames at 60 a second, so `scoringFramesOf` finds the same whole frame
 * again.
 */
const secondsOf = (frames: number | null | undefined, fallback: number) =>
  frames ? Math.max(SECONDS_MIN, Math.round((frames / CHALLENGE_FPS) * 100) / 100) : fallback

/**
 * A draft without a limit of its own takes the one of its stage.
 */
const limitFramesOf = ({ timeLimitFrames, stage }: ChallengeDraft) => timeLimitFrames ?? stage.timeLimitFrames

/**
 * Star times that the draft lacks are derived from the limit, in whole seconds and at least 1.
 * With a limit of 10 s, 13 fifteenths are 8.67 and become 9.
 */
export function scoringTimesOf(draft: ChallengeDraft): ScoringTimes {
  const limit = secondsOf(limitFramesOf(draft), LIMIT_DEFAULT)
  /** What a challenge without star times begins with. */
  const secondsDefault = (fifteenths: number) => Math.max(1, Math.round((fifteenths * limit) / 15))
  return {
    limit,
    twoStar: secondsOf(draft.twoStarFrames, secondsDefault(STAR_FIFTEENTHS.twoStars)),
    threeStar: secondsOf(draft.threeStarFrames, secondsDefault(STAR_FIFTEENTHS.threeStars)),
    rainbow: secondsOf(draft.rainbowFrames, secondsDefault(STAR_FIFTEENTHS.rainbow)),
  }
}

export const scoringFramesOf = (times: ScoringTimes): ChallengeFrames => {
  const frames = scoringFields.map(({ id, frames }) => [frames, Math.round(times[id] * CHALLENGE_FPS)])
  return Object.fromEntries(frames) as ChallengeFrames
}

/**
 * The star times must differ from each other, but two stars may take the whole limit.
 */
export const isScoringValid = ({ limit, twoStar, threeStar, rainbow }: ScoringTimes): boolean =>
  0 < rainbow && rainbow < threeStar && threeStar < twoStar && twoStar <= limit

/** Whether the service holds other times, or none. */
export function isScoringChanged(draft: ChallengeDraft, times: ScoringTimes): boolean {
  const frames = scoringFramesOf(times)
  // The limit is resolved as in `scoringTimesOf`, so one inherited from the stage is no change. A
  // missing star time differs from any number and therefore counts as one.
  const stored = { ...draft, timeLimitFrames: limitFramesOf(draft) }
  return scoringFields.some((field) => stored[field.frames] !== frames[field.frames])
}
