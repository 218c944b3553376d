import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type {
  AutoSaveEntry,
  StatesFile,
  UserFileStateInput,
  UserFileStatesCalls,
  UserFileStatesQuery,
} from '../../common/channel/saves'
import { OsType } from '../../common/enumerations'
import type { Page, UserFileState } from '../../common/records'
import { utcTimeRead } from '../../common/records/utcTimeRead'
import {
  isServiceFailure,
  SERVICE_FAILURE_FALLBACK,
  type ServiceAnswer,
  serviceMessageText,
} from '../../common/serviceAnswer'
import { loggerGet } from '../system/LoggerApi'
import type { BaseApi } from './BaseApi'
import { FileBytes } from './fileBody'
import type { LocalStateFolders } from './LocalStateFolders'
import type { StateTimes } from './StateTimes'
import { serviceClientOf } from './table/ServiceClient'
import { fileStatesTable } from './table/savesTable'

type AutoSaveUpload = Parameters<UserFileStatesCalls['uploadLatestAutoSaveToCloud']>

const UNDO_STATES_MAX = 10

/** Snapshots of running games: those in the cloud, and the automatic ones on this computer's disk. */
export class UserFileStatesApi extends serviceClientOf(fileStatesTable) implements ServiceOf<UserFileStatesCalls> {
  constructor(
    apiBase: BaseApi,
    private readonly folders: LocalStateFolders,
    private readonly times: StateTimes,
  ) {
    super(apiBase)
  }

  async userFileStatesGet(query: UserFileStatesQuery): Promise<ServiceAnswer<Page<UserFileState>>> {
    const answer = (await this.apiBase._apiGet('/account/file-states', query)) as ServiceAnswer<Page<UserFileState>>
    if (isServiceFailure(answer) || !Array.isArray(answer?.data)) return answer
    // Automatic states here have the time of this computer, and those that are later than a loaded state are deleted.
    const timeHereGet = ({ id, createdAt }: UserFileState) =>
      new Date(this.times.timeOf(id) ?? utcTimeRead(createdAt ?? '').getTime() + this.apiBase.clockAheadMs)
    const data = answer.data.map((state) => {
      const time = timeHereGet(state)
      return Number.isNaN(time.getTime()) ? state : { ...state, takenAt: time.toISOString() }
    })
    return { ...answer, data }
  }

  userFileStateCreate(input: UserFileStateInput): Promise<UserFileState> {
    return this.stateUpload(input, Date.now())
  }

  private async stateUpload(input: UserFileStateInput, takenAt: number): Promise<UserFileState> {
    const { os, fileId, fileName, systemCode, sourceType, userGameId = null } = input
    const { state, thumb } = stateBytesGet(input)
    const body = { os, fileId, fileName, systemCode, sourceType: sourceType ?? 'MANUAL', userGameId, state, thumb }
    const answer = await this.apiBase._apiPost('/account/file-states', body)
    if (isStoredState(answer)) {
      this.times.note(answer.id, takenAt)
      return answer
    }
    const refusal = serviceMessageText((answer as { message?: unknown } | null)?.message).trim()
    const cause = answer ?? SERVICE_FAILURE_FALLBACK
    const error = new Error(refusal || 'Could not save game state to the cloud', { cause })
    loggerGet().error(`userFileStateCreate error: ${error}`)
    throw error
  }

  async uploadLatestAutoSaveToCloud(...upload: AutoSaveUpload): Promise<{ timestamp: number } | null> {
    return (await this.latestUpload(upload)).uploaded
  }

  /** A refused upload leaves the auto-saves on disk. */
  async uploadLastAutoSaveToCloudAndCleanup(...upload: AutoSaveUpload): Promise<void> {
    try {
      const folder = this.folders.folderOf('auto-saves', upload[0])
      const [newest] = folder.list()
      const { isFailed } = await this.latestUpload(upload)
      if (!isFailed) folder.clear(newest?.timestamp)
    } catch (error) {
      loggerGet().warn(`Failed to upload last auto-save to cloud: ${error}`)
    }
  }

  autoSaveToDisk(
    statePath: string,
    thumbPath: string | null,
    file: StatesFile,
    maxStates?: number | null,
  ): AutoSaveEntry {
    return this.folders.folderOf('auto-saves', file).add(statePath, thumbPath, maxStates)
  }

  autoSavesListFromDisk(file: StatesFile): AutoSaveEntry[] {
    return this.folders.folderOf('auto-saves', file).list()
  }

  undoStateAdd(statePath: string, thumbPath: string | null, file: StatesFile) {
    return this.folders.folderOf('undo-states', file).add(statePath, thumbPath, UNDO_STATES_MAX)
  }

  undoStatesGet(file: StatesFile): AutoSaveEntry[] {
    return this.folders.folderOf('undo-states', file).list()
  }

  autoSavesDeleteAfterTimestamp(file: StatesFile, timestamp: number) {
    this.folders.folderOf('auto-saves', file).deleteAfter(timestamp)
  }

  autoSavesCleanup(file: StatesFile) {
    this.folders.folderOf('auto-saves', file).clear()
  }

  private async latestUpload([file, userGameId, sinceTimestamp]: AutoSaveUpload) {
    try {
      const [newest] = this.autoSavesListFromDisk(file)
      if (!newest || newest.timestamp <= (sinceTimestamp ?? 0)) return { uploaded: null, isFailed: false }
      const { statePath, thumbPath, timestamp } = newest
      await this.stateUpload(
        { os: OsType.WEB, ...file, userGameId, sourceType: 'AUTO', statePath, thumbPath },
        timestamp,
      )
      return { uploaded: { timestamp }, isFailed: false }
    } catch (error) {
      loggerGet().warn(`Failed to upload latest auto-save to cloud: ${error}`)
      return { uploaded: null, isFailed: true }
    }
  }
}

function stateBytesGet({ statePath, thumbPath, stateBase64, thumbBase64 = null }: UserFileStateInput) {
  if (statePath) return { state: new FileBytes(statePath), thumb: thumbPath ? new FileBytes(thumbPath) : null }
  if (!stateBase64) throw new Error('Either statePath or stateBase64 must be provided')
  return { state: stateBase64, thumb: thumbBase64 }
}

function isStoredState(answer: unknown): answer is UserFileState {
  const { id, urlState } = (answer ?? {}) as Record<string, unknown>
  return Boolean(id && urlState) && typeof id === 'string' && typeof urlState === 'string'
}
