import { UserFileMatchSourceType } from '../../../common/enumerations'
import type { Id, UserFile } from '../../../common/records'
import { movedFilesPair } from './movedFilesPair'

const isByHand = ({ matchSource }: UserFile) => matchSource === UserFileMatchSourceType.MANUAL_USER

/**
 * Many a library moves to another disk as a copy. When its old folder is removed, what the player has chosen for the files in
 * it goes on with their copies, where he has chosen nothing else for those. Answers what changes.
 */
export function choicesHandOver(files: readonly UserFile[], leavingId: Id): (Partial<UserFile> & { id: Id })[] {
  const leaving = new Map(files.filter(({ folderId }) => folderId === leavingId).map((file) => [file.id, file]))
  const staying = files.filter(({ folderId }) => folderId !== leavingId)
  const copies = new Map(staying.map((file) => [file.path, file]))
  return movedFilesPair([...leaving.values()], staying).flatMap(({ id, path }) => {
    const [from, copy] = [leaving.get(id)!, copies.get(path)!]
    const { gameId, matchMode, matchSource, matchPercent, title, version } = from
    const { overrideUserEmulatorId, overrideUserEmulatorCoreId, emulatorCommands } = from
    const match = { gameId, matchMode, matchSource, matchPercent, title, version }
    const options = { overrideUserEmulatorId, overrideUserEmulatorCoreId, emulatorCommands }
    const changes = {
      ...(isByHand(from) && !isByHand(copy) && match),
      ...(hasOptions(from) && !hasOptions(copy) && options),
    }
    return Object.keys(changes).length ? { id: copy.id, ...changes } : []
  })
}

const hasOptions = ({ overrideUserEmulatorId, overrideUserEmulatorCoreId, emulatorCommands }: UserFile) =>
  Boolean(overrideUserEmulatorId || overrideUserEmulatorCoreId || emulatorCommands)
