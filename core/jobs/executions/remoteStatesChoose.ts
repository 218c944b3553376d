import type { UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { storableNameOf } from '../../files/folders/storableName'
import { isStateFileName, statesOfCore } from '../../launch/saves/cloudStates'
import type { RemoteState } from './JobExecution'

/** The newest state of each file name that the launcher and its core know. */
export function remoteStatesChoose(
  states: Partial<UserFileState>[],
  extensions: string[],
  core?: string,
): RemoteState[] {
  const choices = new Map<string, RemoteState>()
  const whole = (states as RemoteState[]).filter(({ fileName, urlState }) => fileName && urlState)
  for (const { id, fileName: cloudName, urlState, createdAt } of statesOfCore(whole, core)) {
    if (!isStateFileName(cloudName, extensions)) continue
    const fileName = storableNameOf(cloudName)
    const choice = choices.get(fileName)
    if (!choice || timeOf(createdAt) >= timeOf(choice.createdAt))
      choices.set(fileName, { id, fileName, urlState, createdAt })
  }
  return [...choices.values()]
}

// A state without a readable time counts as the oldest.
const timeOf = (time?: string) => (time && utcTimeRead(time).getTime()) || 0
