// What follows from the records of challenges alone: whether a set can be played, and what the player is told when not.
import type { Challenge, ChallengeSet } from '../../../common/records'

/** The console whose memory the triggers of challenges read, as RetroAchievements counts consoles: the NES. */
export const CHALLENGE_RA_CONSOLE_ID = 7

interface PlayableOptions {
  /** For authors, who also play what is not published. */
  includeUnpublished?: boolean
}

type ChallengeSetState = Pick<ChallengeSet, 'publishedAt' | 'locked' | 'requiredSetTitle' | 'playable'>

export const isChallengeSetPublished = (set: Pick<ChallengeSet, 'publishedAt'> | null | undefined): boolean =>
  Boolean(set?.publishedAt)

export function challengeSetLockedMessage(
  set: Pick<ChallengeSet, 'locked' | 'requiredSetTitle'> | null | undefined,
): string | null {
  if (!set?.locked) return null
  return set.requiredSetTitle ? `Complete "${set.requiredSetTitle}" first` : 'Complete the previous challenge set first'
}

export const isChallengeSetPlayable = (
  set: ChallengeSetState | null | undefined,
  { includeUnpublished = false }: PlayableOptions = {},
): boolean => Boolean(set?.playable && (includeUnpublished || isChallengeSetPublished(set)))

const NO_FILE = 'No matching game file on this computer'

/** What keeps the player from a set that `isChallengeSetPlayable` refuses. */
export function challengeSetUnplayableReason(
  set: ChallengeSetState | null | undefined,
  { includeUnpublished = false }: PlayableOptions = {},
): string {
  if (!set) return NO_FILE
  if (!includeUnpublished && !isChallengeSetPublished(set)) return 'Coming soon'
  return challengeSetLockedMessage(set) ?? NO_FILE
}

export function challengeGameLabel(challenge: Pick<Challenge, 'systemCode' | 'game'> | null | undefined) {
  const parts = [challenge?.systemCode, challenge?.game?.title].map((part) => part?.trim()).filter(Boolean)
  return parts.length > 0 ? parts.join(' - ') : null
}
