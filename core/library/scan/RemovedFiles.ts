// What the player has chosen for the files of his games, and their save states that lie only on this computer, outlive the
// files' records. Who removes a folder and adds it again, here or in its new place, gets new records. So does a file that
// was away from all library folders for a while.
import { join } from 'node:path'
import { type SystemCodeType, UserFileMatchSourceType } from '../../../common/enumerations'
import type { UserFile } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { AccountNames } from '../../api/AccountNames'
import type { LocalStateFolders } from '../../api/LocalStateFolders'
import type { VantorApi } from '../../api/VantorApi'
import { JsonFile } from '../../files/JsonFile'
import { loggerGet } from '../../system/LoggerApi'
import { movedFilesPair } from './movedFilesPair'

interface RemovedFile {
  account: string
  file: UserFile
}

export class RemovedFiles {
  private readonly notes: JsonFile<RemovedFile[]>

  constructor(
    userDataFolder: string,
    private readonly vantor: Pick<VantorApi, 'userFilesUpdate'>,
    private readonly accounts: Pick<AccountNames, 'currentGet' | 'isCurrent'>,
    private readonly states: Pick<LocalStateFolders, 'filesWithStates' | 'fileRenew'>,
  ) {
    this.notes = new JsonFile(join(userDataFolder, 'removed-files.json'), () => [])
  }

  /** Call it before the records are deleted. Where a file also lies in a folder that stays, its copy there takes over. */
  async leave(systemCode: SystemCodeType, leaving: readonly UserFile[], staying: readonly UserFile[] = []) {
    const account = this.accounts.currentGet()
    const left = await this.handOver(systemCode, leaving, staying)
    const hasStates = new Set(this.states.filesWithStates(systemCode, left))
    const kept = left.filter((file) => isByHand(file) || hasOptions(file) || hasStates.has(file))
    if (!account || !kept.length) return
    // A removal can fail and be repeated. Two of one game would both wait for ever.
    const paths = new Set(kept.map(({ path }) => path))
    const others = this.notes.value.filter(
      (note) => !paths.has(note.file.path) || !this.accounts.isCurrent(note.account),
    )
    this.store([...others, ...kept.map((file) => ({ account, file }))])
  }

  /** Call it when a scan was stored. */
  async comeBack(systemCode: SystemCodeType, filesLoad: () => Promise<UserFile[]>) {
    const isAsked = ({ account, file }: RemovedFile) =>
      file.systemCode === systemCode && this.accounts.isCurrent(account)
    const removed = this.notes.value.filter(isAsked).map(({ file }) => file)
    if (!removed.length) return
    const left = new Set(await this.handOver(systemCode, removed, await filesLoad()))
    if (left.size < removed.length) this.store(this.notes.value.filter((note) => !isAsked(note) || left.has(note.file)))
  }

  /** Where the player has chosen something else for the other record, that stays. Answers the files that have none. */
  private async handOver(systemCode: SystemCodeType, from: readonly UserFile[], to: readonly UserFile[]) {
    const others = new Map(to.map((file) => [file.path, file]))
    const paths = new Map(movedFilesPair(from, to).map(({ id, path }) => [id, path]))
    const pairs = from.flatMap((file) => {
      const other = others.get(paths.get(file.id) ?? '')
      return other ? [{ file, other }] : []
    })
    const changed = pairs.flatMap(({ file, other }) => {
      const changes = choicesOf(file, other)
      return Object.keys(changes).length ? { id: other.id, ...changes } : []
    })
    if (changed.length) serviceAnswerOrThrow(await this.vantor.userFilesUpdate(systemCode, changed))
    const hasStates = new Set(this.states.filesWithStates(systemCode, from))
    for (const { file, other } of pairs)
      if (hasStates.has(file)) this.states.fileRenew(file.id, { fileId: other.id, fileName: other.path, systemCode })
    return from.filter(({ id }) => !paths.has(id))
  }

  private store(notes: RemovedFile[]) {
    try {
      this.notes.set(notes)
    } catch (error) {
      loggerGet().warn(`What was chosen for removed games cannot be noted: ${(error as Error).message}`)
    }
  }
}

function choicesOf(file: UserFile, other: UserFile): Partial<UserFile> {
  const { gameId, matchMode, matchSource, matchPercent, title, version } = file
  const { overrideUserEmulatorId, overrideUserEmulatorCoreId, emulatorCommands } = file
  const match = { gameId, matchMode, matchSource, matchPercent, title, version }
  const options = { overrideUserEmulatorId, overrideUserEmulatorCoreId, emulatorCommands }
  return { ...(isByHand(file) && !isByHand(other) && match), ...(hasOptions(file) && !hasOptions(other) && options) }
}

const isByHand = ({ matchSource }: UserFile) => matchSource === UserFileMatchSourceType.MANUAL_USER

const hasOptions = ({ overrideUserEmulatorId, overrideUserEmulatorCoreId, emulatorCommands }: UserFile) =>
  Boolean(overrideUserEmulatorId || overrideUserEmulatorCoreId || emulatorCommands)
