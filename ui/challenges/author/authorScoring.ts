// The times of a challenge as its author sets them, in seconds. The service counts frames.
import type { ChallengeFrames } from '../../../common/channel/challenges'
import type { ChallengeDraft } from '../../../common/records'
import { CHALLENGE_FPS } from '../../state/challenges/challengeRules'

export type ScoringField = 'limit' | 'twoStar' | 'threeStar' | 'rainbow'
export type ScoringTimes = Record<ScoringField, number>

/**
 * The conversions below walk this list, so a time that had no entry here would be neither turned
 * into frames nor compared with what is stored.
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
const LIMIT_USUAL = 10
/** What a challenge without star times begins with, as parts of its limit. */
const SHARES: Record<Exclude<ScoringField, 'limit'>, number> = { twoStar: 13 / 15, threeStar: 10 / 15, rainbow: 8 / 15 }

/**
 * Rounds to hundredths of a second: at 60 frames a second, 100 frames give 1.67. Null, undefined
 * and 0 all take the fallback.
 */
const secondsOf = (frames: number | null | undefined, fallback: number) =>
  frames ? Math.max(SECONDS_MIN, Math.round((frames / CHALLENGE_FPS) * 100) / 100) : fallback

/**
 * Only null or undefined falls back to the stage's limit. A stored 0 is kept here, and secondsOf
 * then replaces it.
 */
const limitFramesOf = ({ timeLimitFrames, stage }: ChallengeDraft) => timeLimitFrames ?? stage.timeLimitFrames

export function scoringTimesOf(draft: ChallengeDraft): ScoringTimes {
  const limit = secondsOf(limitFramesOf(draft), LIMIT_USUAL)
  // Whole seconds, at least 1. With a limit of 10 the shares give 9, 7 and 5.
  const usual = (share: number) => Math.max(1, Math.round(share * limit))
  return {
    limit,
    twoStar: secondsOf(draft.twoStarFrames, usual(SHARES.twoStar)),
    threeStar: secondsOf(draft.threeStarFrames, usual(SHARES.threeStar)),
    rainbow: secondsOf(draft.rainbowFrames, usual(SHARES.rainbow)),
  }
}

/**
 * Rounding to whole frames undoes the rounding of secondsOf: 1.67 s is 100.2 and becomes 100
 * frames again.
 */
export const scoringFramesOf = (times: ScoringTimes): ChallengeFrames => {
  const frames = scoringFields.map(({ id, frames }) => [frames, Math.round(times[id] * CHALLENGE_FPS)])
  return Object.fromEntries(frames) as ChallengeFrames
}

/**
 * The two-star time may equal the limit, while the other times must differ. NaN fails these
 * comparisons and so counts as invalid.
 */
export const isScoringValid = ({ limit, twoStar, threeStar, rainbow }: ScoringTimes): boolean =>
  0 < rainbow && rainbow < threeStar && threeStar < twoStar && twoStar <= limit

/** Whether the service holds other times, or none. */
export function isScoringChanged(draft: ChallengeDraft, times: ScoringTimes): boolean {
  // Compared in frames, since seconds are already rounded. A star time stored as null differs from
  // any number, so a draft without star times counts as changed.
  const frames = scoringFramesOf(times)
  const stored = { ...draft, timeLimitFrames: limitFramesOf(draft) }
  return scoringFields.some((field) => stored[field.frames] !== frames[field.frames])
}
