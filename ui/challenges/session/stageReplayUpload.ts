import type { StageReplays } from '../../../common/channel/challenges'
import type { ChallengeStage, Id } from '../../../common/records'
import { blobToBase64 } from '../../state/files/bytesToBase64'
import type { WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'

export interface BufferedReplay {
  movie: Blob
  elapsedFrames: number
  score: number
  /** Missing when the service has not stored the challenge's result. */
  challengeAttemptId?: Id
}

interface StageReplayUpload {
  stage: ChallengeStage
  stageAttemptId: Id
  /** One for each challenge. */
  replays: ReadonlyMap<Id, BufferedReplay>
  game: Pick<WebEmulatorSession, 'userFile' | 'launchCore' | 'coreWasmSha1'>
}

/** Game files leave the player's computer only in builds that ask for it, and whose makers have told him. */
const IS_ROM_SENT = import.meta.env.VITE_CHALLENGE_ROM_UPLOAD === 'true'

export async function stageReplayUpload({ stage, stageAttemptId, replays, game }: StageReplayUpload): Promise<void> {
  const { userFile, launchCore, coreWasmSha1 } = game
  try {
    const items = await Promise.all(
      stage.challenges.map(async ({ id }): Promise<StageReplays['items'][number]> => {
        const { movie, ...run } = replays.get(id)!
        return { challengeId: id, replayBase64: await blobToBase64(movie), ...run }
      }),
    )
    const romBase64 = IS_ROM_SENT && userFile?.path && (await ipc.apiFileSystem.romBytesBase64Get(userFile.path))
    await ipc.apiChallenges.stageReplaysPost(stage.id, {
      stageAttemptId,
      items,
      ...(romBase64 && { romBase64 }),
      ...(coreWasmSha1 && { coreWasmSha1 }),
      corePackageRevision: launchCore?.packageRevision ?? 1,
    })
  } catch (error) {
    console.error('[challenge-replay] upload failed', error)
  }
}
