import type { SystemCodeType } from '../enumerations'
import type { Campaign, ChallengeDraft, ChallengeSet, ChallengeStage, Id } from '../records'

// Unlike the other calls to the service, these throw when it refuses.
export interface ChallengesCalls {
  setsGet(computerName?: string): Promise<ChallengeSet[]>
  campaignsGet(): Promise<Campaign[]>
  setGet(setId: Id): Promise<ChallengeSet>
  romHashesGet(query: { romHash?: string; raGameId?: number }): Promise<{ hashes: string[] }>
  adminChallengesGet(query: ChallengeDraftsQuery): Promise<ChallengeDraft[]>
  raAchievementImport(raAchievementId: number, body: object): Promise<ChallengeDraft>
  challengeStatePut(challengeId: Id, state: ChallengeStateUpload): Promise<ChallengeDraft>
  challengeUpdate(challengeId: Id, changes: Partial<ChallengeFrames>): Promise<ChallengeDraft>
  stageConfigPut(stageId: Id, config: object): Promise<ChallengeStage>
  challengePublish(challengeId: Id): Promise<ChallengeDraft>
  challengeUnpublish(challengeId: Id): Promise<ChallengeDraft>
  stageResultPost(
    stageId: Id,
    elapsedFrames: number,
    livesRemaining: number,
    score: number,
  ): Promise<{ stageAttemptId: Id }>
  stageReplaysPost(stageId: Id, replays: StageReplays): Promise<{ id: Id }>
  challengeResultPost(
    challengeId: Id,
    elapsedFrames: number,
    score: number,
    stageId: Id,
  ): Promise<{ challengeAttemptId: Id }>
}

export interface ChallengeDraftsQuery {
  gameId?: Id
  systemCode?: SystemCodeType
  romHash?: string
  status?: string
}

export interface ChallengeFrames {
  timeLimitFrames: number | null
  twoStarFrames: number | null
  threeStarFrames: number | null
  rainbowFrames: number | null
}

export interface ChallengeStateUpload {
  stateBase64: string
  thumbnailBase64: string
  romHash: string
  coreKey: string
  corePackageRevision: number
  romPatchProfile: unknown
  romPatchProfileHash: string | null
  patchedRomHash: string | null
}

export interface StageReplays {
  stageAttemptId: Id
  items: {
    challengeId: Id
    challengeAttemptId?: Id
    replayBase64: string
    elapsedFrames: number
    score: number
  }[]
  romBase64?: string
  coreWasmSha1?: string
  corePackageRevision: number
}
