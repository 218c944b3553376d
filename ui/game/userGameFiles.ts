import { UserFileMatchModeType } from '../../common/enumerations'
import type { Id, UserFile } from '../../common/records'
import { isServiceFailure, serviceAnswerOrThrow } from '../../common/serviceAnswer'
import { answerWithin } from '../state/loader/answerWithin'

/** The files of a game in the library, each with its game; none when the game cannot be read. */
export async function userGameFilesGet(gameId: Id): Promise<UserFile[]> {
  const userGame = await ipc.apiVantor.userGameGet(gameId)
  if (isServiceFailure(userGame)) return []
  return (userGame.userFiles ?? []).map((file) => ({ ...file, game: file.game ?? userGame.game }))
}

/** What is stored of a file to take it from its game. */
export const UNMATCHED_USER_FILE_PATCH = {
  gameId: null,
  matchMode: UserFileMatchModeType.DEFAULT,
  matchSource: null,
  matchPercent: 0,
}

/** Takes the files from their game. Ends when all are done, and throws when one could not be changed. */
export async function unmatchUserFiles(files: readonly Pick<UserFile, 'id'>[]): Promise<void> {
  const updates = await Promise.allSettled(
    files.map(async ({ id }) =>
      serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.userFileUpdate(id, UNMATCHED_USER_FILE_PATCH))),
    ),
  )
  const failed = updates.find((update) => update.status === 'rejected')
  if (failed) throw failed.reason
}
