// The cloud's save states, as far as the queue of saves needs them.
import type { UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow, isServiceFailure, type ServiceAnswer } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import type { CloudSave } from './CloudSaves'
import { stateNameHereGet } from './renamedStates'
import type { StateSlot } from './SavePlace'
import type { SaveContent } from './saveFiles'
import { STATES_LIMIT } from './stateDownload'

export const stateTimeOf = ({ createdAt }: Pick<UserFileState, 'createdAt'>) => utcTimeRead(createdAt).getTime()

/** What the cloud has of one state, the newest first. */
export async function statesGet(
  apiVantor: Pick<VantorApi, 'userFileStatesGet'>,
  { userFile, fileName, os }: StateSlot,
): Promise<CloudSave[]> {
  const query = { userFileId: userFile.id, os, limit: STATES_LIMIT }
  const answer = await apiVantor.userFileStatesGet(query)
  return statesOf(apiListOrThrow<UserFileState>(answer, 'Could not list the save states.'), { userFile, fileName })
}

/** Those of one state, the newest first. */
export const statesOf = (states: UserFileState[], { userFile, fileName }: Pick<StateSlot, 'userFile' | 'fileName'>) =>
  states
    .filter((state) => state.urlState && stateNameHereGet(state.fileName, userFile) === fileName)
    .sort((a, b) => stateTimeOf(b) - stateTimeOf(a))
    .map(
      ({ id, urlState, computerName, createdAt }): CloudSave => ({
        id,
        urlSave: urlState,
        kind: 'RAW',
        fileName,
        computerName,
        createdAt,
        // The service does not tell the size of save states.
        size: 0,
      }),
    )

/** Returns the service's refusal, which `userFileStateCreate` throws. */
export async function stateSend(
  apiVantor: Pick<VantorApi, 'userFileStateCreate'>,
  { userFile, fileName, os }: StateSlot,
  save: SaveContent,
): Promise<ServiceAnswer<Pick<UserFileState, 'id' | 'createdAt'>>> {
  const { id: fileId, systemCode } = userFile
  const content =
    'path' in save
      ? { statePath: save.path, thumbPath: save.thumbPath }
      : { stateBase64: save.bytes.toString('base64') }
  try {
    return await apiVantor.userFileStateCreate({ fileId, systemCode, fileName, os, ...content })
  } catch (error) {
    const { cause, message } = error as Error
    if (cause === undefined) throw error
    return isServiceFailure(cause) ? cause : { statusCode: 500, message }
  }
}
