import type { UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import type { RemoteState } from './JobExecution'

/** The newest state of each file name, as far as the launcher knows its extension; without any it knows them all. */
export function remoteStatesChoose(states: Partial<UserFileState>[], extensions: string[]): RemoteState[] {
  const choices = new Map<string, RemoteState>()
  for (const { id, fileName, urlState, createdAt } of states as RemoteState[]) {
    if (!fileName || !urlState) continue
    const dot = fileName.lastIndexOf('.')
    if (dot >= 0 && extensions.length && !extensions.includes(fileName.slice(dot))) continue
    const choice = choices.get(fileName)
    if (!choice || timeOf(createdAt) >= timeOf(choice.createdAt))
      choices.set(fileName, { id, fileName, urlState, createdAt })
  }
  return [...choices.values()]
}

// A state without a readable time counts as the oldest.
const timeOf = (time?: string) => (time && utcTimeRead(time).getTime()) || 0
