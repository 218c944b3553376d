import type { SystemCodeType } from '../enumerations'
import type { Id, SignedUrl, Time, Url } from './basics'

// Times are counted in frames, 60 to the second. Hashes are in lower case.

export interface ChallengeSet {
  id: Id
  title: string
  slug: string
  groupSlug: string | null
  urlThumb: Url | null
  // Null: a draft.
  publishedAt: Time | null
  locked: boolean
  requiredSetTitle: string | null
  // 6 when missing.
  maxLives?: number | null
  playable: boolean
  totalStars: number
  stageCount: number
  romHashToUserFileId: Record<string, Id>
  missingRomHashes: string[]
  wrongRevisionRomHashes?: string[] | null
  leaderboard: ChallengeLeaderboard | null
  // This and the members below come only when a single set is asked for.
  stages?: ChallengeStage[] | null
  progressByStageId?: Record<Id, StageProgress> | null
  progressByChallengeId?: Record<Id, ChallengeProgress> | null
}

export interface ChallengeProgress {
  bestTimeFrames: number | null
  // 0 to 3.
  bestStars: number
}

export interface StageProgress extends ChallengeProgress {
  attempts: number
  isRainbow: boolean
}

export interface ChallengeLeaderboard {
  runCount: number
  entries: ChallengeLeaderboardEntry[]
}

export interface ChallengeLeaderboardEntry {
  rank: number
  displayName: string
  userId?: Id | null
  timeLabel: string
  timeFrames: number
}

export interface ChallengeStage {
  id: Id
  index: number
  timeLimitFrames: number
  challenges: Challenge[]
}

export interface Challenge {
  id: Id
  title: string
  objectiveText: string
  // 1 to 10.
  difficulty: number
  gameId: Id
  systemCode: SystemCodeType
  game: { title: string }
  raGameId: number | null
  // The ROM it was made with, and the other revisions that serve.
  romHash: string
  supportedRomHashes?: string[] | null
  // The core that made the state, and the lowest revision that loads it.
  coreKey: string
  corePackageRevision: number
  urlState: SignedUrl | null
  urlStateThumb: Url | null
  successTrigger: string
  failTrigger: string | null
  // The defaults where these are null: the stage's limit, star times derived from the limit, 100 points.
  timeLimitFrames: number | null
  twoStarFrames: number | null
  threeStarFrames: number | null
  rainbowFrames: number | null
  points: number | null
}

// A challenge as its author sees it.
export interface ChallengeDraft extends Challenge {
  // "PUBLISHED" or other.
  status: string
  sourceRaAchievementId: number
  sourceBadgeName: string
  validation: { valid: boolean; errors: string[] } | null
  stage: { id: Id; timeLimitFrames: number }
}

export interface Campaign {
  id: Id
  slug: string
  groupSlug: string
  title: string
  description: string | null
  urlBanner: Url | null
  urlThumb: Url | null
  setCount: number
}
