// What is stored of achievements, music, quizzes and challenges. recordKinds.ts takes these kinds over.
import type { AlbumSource, AlbumType, SystemCodeType, TrackRatingType } from '../../common/enumerations'
import type { Challenge, Playlist, QuizAnswer } from '../../common/records'

interface Owned {
  accountId: string
}

export interface StoredTrack {
  id: string
  albumId: string
  gameId: string
  systemCode: SystemCodeType
  title: string
  trackNumber: number
  /** Whole seconds. */
  duration: number
  /** It is listed, but there is no sound of it. */
  isWithoutFile?: boolean
}

export interface StoredPlaylist
  extends Pick<
    Playlist,
    | 'id'
    | 'name'
    | 'description'
    | 'slug'
    | 'type'
    | 'sourceType'
    | 'isPromoted'
    | 'promotedOrder'
    | 'priority'
    | 'systemCodes'
    | 'radioStationMeta'
  > {
  /** Null: the service's own. */
  accountId: string | null
  trackIds: string[]
  /** It has tracks and does not broadcast them. */
  isOffAir?: boolean
}

export interface StoredQuizAttempt extends Owned {
  id: string
  systemCode: SystemCodeType
  /** Null in free play. */
  editionId: string | null
  timeLimitMs: number
  questions: { id: string; trackId: string; gameId: string }[]
  answers: QuizAnswer[]
  /** The questions whose choices the player has looked at. */
  choicesSeen: string[]
  isFinished: boolean
  unlocksAwarded: number
}

export interface StoredChallengeSet {
  id: string
  title: string
  slug: string
  groupSlug: string | null
  publishedAt: string | null
  /** Stays closed until this one is completed. */
  requiredSetId: string | null
  maxLives?: number
}

export interface StoredChallengeStage {
  id: string
  setId: string
  index: number
  timeLimitFrames: number
}

export interface StoredChallenge extends Omit<Challenge, 'game' | 'urlState' | 'urlStateThumb'> {
  stageId: string
  status: string
  sourceRaAchievementId: number
  sourceBadgeName: string
  /** Where the starting state is kept, with its picture beside it. */
  stateId: string | null
  hasStateThumb: boolean
  romPatchProfile?: string | null
  romPatchProfileHash?: string | null
  patchedRomHash?: string | null
}

export interface CommunityRecords {
  /** What an account has earned: achievements of our own, and those that came over from RetroAchievements. */
  achievementUnlock: Owned & {
    id: string
    source: 'VANTOR' | 'RETRO_ACHIEVEMENTS'
    /** Of the catalogue; null for RetroAchievements. */
    achievementId: string | null
    title: string
    description: string
    icon: string | null
    gameTitle: string | null
    points: number
    earnedAt: string
  }
  /** The id is the account's. Everything that was earned before unlocks were kept one by one. */
  earlierXp: { id: string; points: number; count: number }
  album: { id: string; gameId: string; title: string; type: AlbumType; source: AlbumSource; year: number | null }
  track: StoredTrack
  albumRequest: Owned & { id: string; gameId: string; url: string; status: 'PENDING' | 'FULFILLED' | 'REJECTED' }
  trackRating: Owned & { id: string; trackId: string; rating: TrackRatingType }
  playlist: StoredPlaylist
  quizAttempt: StoredQuizAttempt
  challengeSet: StoredChallengeSet
  challengeStage: StoredChallengeStage
  challenge: StoredChallenge
  /** What the starting state of a challenge is made from; the id is the state's. */
  startingPoint: { id: string; gameContentId: string; memory: Record<number, number> }
  challengeAttempt: Owned & {
    id: string
    challengeId: string
    elapsedFrames: number
    score: number
    createdAt: string
  }
  stageAttempt: Owned & {
    id: string
    setId: string
    stageId: string
    elapsedFrames: number
    livesRemaining: number
    score: number
    stars: number
    isRainbow: boolean
    createdAt: string
  }
  stageReplay: Owned & {
    id: string
    stageId: string
    stageAttemptId: string
    items: { challengeId: string; challengeAttemptId: string | null; elapsedFrames: number; score: number }[]
    /** Where the game file of the replays is kept. */
    romContentId: string | null
    core: Record<string, unknown>
    createdAt: string
  }
  campaign: {
    id: string
    slug: string
    groupSlug: string
    title: string
    description: string | null
    isActive: boolean
  }
}

export const communityKinds = {
  achievementUnlock: {
    fields: ['accountId', 'source', 'achievementId', 'points', 'earnedAt'],
    indexes: [['accountId', 'earnedAt']],
  },
  earlierXp: { fields: [], indexes: [] },
  album: { fields: ['gameId'], indexes: [['gameId']] },
  track: { fields: ['albumId', 'gameId', 'systemCode'], indexes: [['albumId'], ['systemCode']] },
  albumRequest: { fields: ['accountId', 'gameId'], indexes: [['accountId', 'gameId']] },
  trackRating: { fields: ['accountId', 'trackId'], indexes: [['accountId', 'trackId']] },
  playlist: { fields: ['accountId', 'slug', 'type', 'isPromoted'], indexes: [['accountId']] },
  quizAttempt: { fields: ['accountId', 'editionId', 'isFinished'], indexes: [['accountId', 'editionId']] },
  challengeSet: { fields: ['slug', 'groupSlug', 'publishedAt'], indexes: [] },
  challengeStage: { fields: ['setId', 'index'], indexes: [['setId']] },
  challenge: { fields: ['stageId', 'gameId', 'systemCode', 'status', 'raGameId'], indexes: [['stageId']] },
  startingPoint: { fields: [], indexes: [] },
  challengeAttempt: {
    fields: ['accountId', 'challengeId', 'elapsedFrames', 'createdAt'],
    indexes: [['accountId', 'challengeId']],
  },
  stageAttempt: {
    fields: ['accountId', 'setId', 'stageId', 'elapsedFrames', 'stars', 'isRainbow', 'createdAt'],
    indexes: [['accountId', 'stageId'], ['setId']],
  },
  stageReplay: { fields: ['accountId', 'stageAttemptId'], indexes: [] },
  campaign: { fields: ['slug', 'isActive'], indexes: [] },
} as const
