// How far the player has come in a set, and what is next for him.

import { CHALLENGE_FPS } from '../../../common/challenges/challengeTime'
import { romHashClean } from '../../../common/challenges/romHashes'
import { countText } from '../../../common/countText'
import type { Challenge, ChallengeSet, ChallengeStage } from '../../../common/records'
import {
  challengeSetUnplayableReason,
  isChallengeSetPlayable,
  isChallengeSetPublished,
} from '../../state/challenges/challengeRules'

const STAGE_STARS = 3

interface ChallengeSetProgress {
  /** Stars of all stages together. */
  best: number
  maximum: number
  /** Undefined until it is known. */
  stageCount: number | undefined
  attempts: number
  isCleared: boolean
  isMastered: boolean
  /** 0 to 3, for the whole set. */
  stars: number
}

export function challengeSetProgress({
  stages,
  stageCount: stageCountListed,
  progressByStageId,
}: ChallengeSet): ChallengeSetProgress {
  const stageCount = stages?.length ?? stageCountListed
  const maximum = STAGE_STARS * (stageCount ?? 0)
  const played = (stages ?? []).flatMap(({ id }) => progressByStageId?.[id] ?? [])
  const best = played.reduce((sum, { bestStars }) => sum + bestStars, 0)
  return {
    best,
    maximum,
    stageCount,
    attempts: played.reduce((sum, { attempts }) => sum + attempts, 0),
    isCleared: best > 0,
    isMastered: maximum > 0 && best === maximum,
    stars: best > 0 && maximum > 0 ? Math.max(1, Math.floor((best / maximum) * STAGE_STARS)) : 0,
  }
}

export const challengeSetSystemLabel = ({ stages }: ChallengeSet): string =>
  stages?.[0]?.challenges[0]?.systemCode ?? 'CHALLENGE'

export const stagesCountText = (count: number | undefined): string =>
  count === undefined ? '… stages' : countText(count, 'stage')

/** "unknown" until the player's stars are there. */
type ChallengeSetTone = 'mastered' | 'cleared' | 'open' | 'blocked' | 'unknown'

/** One line on a set: how far the player has come, or why he cannot play it. */
export function challengeSetStatus(set: ChallengeSet, isAuthor: boolean): { tone: ChallengeSetTone; text: string } {
  const options = { includeUnpublished: isAuthor }
  if (!isChallengeSetPlayable(set, options))
    return { tone: 'blocked', text: challengeSetUnplayableReason(set, options) }
  if (!set.stages) return { tone: 'unknown', text: '…' }
  const { isMastered, isCleared } = challengeSetProgress(set)
  if (isMastered) return { tone: 'mastered', text: 'Mastered' }
  return isCleared ? { tone: 'cleared', text: 'Cleared' } : { tone: 'open', text: 'Not cleared yet' }
}

/** A set that lacks nothing but a game file can be looked at: it tells which file. */
export const isOnlyFileMissing = (set: ChallengeSet, isAuthor: boolean): boolean =>
  !set.playable && !set.locked && (isAuthor || isChallengeSetPublished(set))

/**
 * A stage without stars, else one with fewer than three, else one without a rainbow; of several the one that was cleared
 * the fewest times. Nothing else leads to a stage, so each must have its turn, also when another one is too hard.
 */
function challengeStartStage({ stages, progressByStageId }: ChallengeSet): ChallengeStage | undefined {
  const rankOf = ({ id }: ChallengeStage) => {
    const { bestStars = 0, isRainbow = false, attempts = 0 } = progressByStageId?.[id] ?? {}
    const reached = bestStars === 0 ? 0 : bestStars < STAGE_STARS ? 1 : isRainbow ? 3 : 2
    return { reached, attempts }
  }
  // An author may have taken back all challenges of a stage.
  const open = (stages ?? []).filter(({ challenges }) => challenges.length > 0)
  return open.toSorted((one, other) => {
    const [first, second] = [rankOf(one), rankOf(other)]
    return first.reached - second.reached || first.attempts - second.attempts
  })[0]
}

/** Where the next stage of a set is played; null when it cannot be. `returnHref` is the page that offers it. */
export function challengeRunHref(set: ChallengeSet, isAuthor: boolean, returnHref: string): string | null {
  const stage = challengeStartStage(set)
  const challenge = stage?.challenges[0]
  const romHash = romHashClean(challenge?.romHash)
  const userFileId = set.romHashToUserFileId[romHash]
  if (!stage || !challenge || !userFileId || !isChallengeSetPlayable(set, { includeUnpublished: isAuthor })) return null
  const query = new URLSearchParams({
    id: challenge.gameId,
    userFileId,
    romHash,
    raGameId: challenge.raGameId ? String(challenge.raGameId) : '',
    setId: set.id,
    stageId: stage.id,
    return: returnHref,
  })
  return `/webEmulator/challenge?${query}`
}

export const runStartLabel = (set: ChallengeSet): string =>
  challengeSetProgress(set).best > 0 ? 'Run set again' : 'Start run'

/** Names each game file that the player would have to add; null when none is missing. */
export function missingRomsMessage({ stages, ...set }: ChallengeSet): string | null {
  if (set.playable || set.missingRomHashes.length === 0) return null
  const challenges = (stages ?? []).flatMap((stage) => stage.challenges)
  const items = [...new Set(set.missingRomHashes)].map((hash) => {
    const title = challenges.find(({ romHash }) => romHashClean(romHash) === hash)?.game?.title?.trim()
    const isWrongRevision = set.wrongRevisionRomHashes?.includes(hash)
    return `${title ? `${title} (${hash})` : hash}${isWrongRevision ? ' (your copy is a different revision)' : ''}`
  })
  return `Import the required ROM${items.length === 1 ? '' : 's'}: ${items.join(', ')}`
}

/** Shorter than on leaderboards: hundredths count only below a minute. */
export function challengeBestTimeLabel(frames: number | null | undefined): string {
  if (!frames) return '—'
  const seconds = frames / CHALLENGE_FPS
  if (seconds < 60) return `${seconds.toFixed(2)}s`
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`
}

export interface ChallengeTileFacts {
  challenge: Challenge
  stage: ChallengeStage
  /** It belongs to the stage that is played next. */
  isNext: boolean
  /** That stage begins with it. */
  isStart: boolean
}

/** The challenges of a set in the order in which they are played. */
export function challengeTiles(set: ChallengeSet): ChallengeTileFacts[] {
  const next = set.playable ? challengeStartStage(set) : undefined
  return (set.stages ?? []).flatMap((stage) =>
    stage.challenges.map((challenge, index) => ({
      challenge,
      stage,
      isNext: stage === next,
      isStart: stage === next && index === 0,
    })),
  )
}
