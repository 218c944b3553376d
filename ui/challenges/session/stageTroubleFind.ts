import { romHashClean } from '../../../common/challenges/romHashes'
import type { ChallengeStage } from '../../../common/records'
import type { WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'
import { allReplayCores, CORE_UPDATE_FOR_REPLAY_MESSAGE, coreNeedsUpdateForReplay } from './challengeReplayUtils'

type RunningGame = Pick<WebEmulatorSession, 'challengeMode' | 'userFile' | 'launchCore'>

/**
 * Why the stage cannot be played on the running game and core, for the player to read; null when it can. All challenges
 * of a stage are made with the same ROM and core.
 */
export function stageTroubleFind({ challenges }: ChallengeStage, game: RunningGame): string | null {
  const { challengeMode, userFile, launchCore: core } = game
  if (!challengeMode) return 'Challenge session must use challenge emulator mode.'
  const [first] = challenges
  if (!first) return 'This stage has no playable challenges.'
  if (!userFile?.fileHash || romHashClean(userFile.fileHash) !== romHashClean(first.romHash))
    return 'This challenge needs the exact ROM it was made with. Your copy is a different revision of the game.'
  if (core?.key.toLowerCase() !== first.coreKey.toLowerCase())
    return 'The installed core does not match this authored challenge state.'
  const isRecorded = allReplayCores(challenges.map(({ coreKey }) => coreKey))
  if (isRecorded && coreNeedsUpdateForReplay(core, first.corePackageRevision)) return CORE_UPDATE_FOR_REPLAY_MESSAGE
  if (core.packageRevision < first.corePackageRevision)
    return 'This challenge needs a newer emulator core. Update it from Emulators, then try again.'
  return null
}
