// Save states of the running game: automatic ones on this computer, and the player's own in the cloud. The core has one
// file for all states, so they are saved and loaded one after another.
import pLimit from 'p-limit'
import type { StatesFile } from '../../../common/channel/saves'
import { OsType, UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import { fileNameOf } from '../../../common/fileNameOf'
import type { UserFile, UserFileState, UserGame } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { isPageType } from '../../../common/signInPage'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import { coreFileRead, coreFileWrite } from '../../state/files/coreFiles'
import { signedFetch } from '../../state/files/signedFetch'
import { answerWithin } from '../../state/loader/answerWithin'
import { useUserFileStatesStore } from '../../state/play/UserFileStatesStore'
import { coreCommandCall, coreMemoryReadsReset } from '../memory/coreMemory'
import type { Corvane } from '../runtime/Corvane'
import { userFileDataFlush } from './trackerDataSync'
import type { StateEntry } from './WebEmulatorSession'

const UPLOAD_MS = 300_000
const ANSWER_LIMIT_MS = 10_000

interface SavedState {
  state: Blob
  thumb: Blob | null
}

export class GameStates {
  private readonly file: StatesFile
  private readonly timers: ReturnType<typeof setInterval>[] = []
  private readonly oneByOne = pLimit(1)
  /** The time of the newest automatic state in the cloud. */
  private uploadedAt: number | undefined
  private hasEnded = false

  constructor(
    private readonly corvane: Corvane,
    userFile: UserFile,
    private readonly userGame: UserGame,
    /** Whether the player has paused the game or opened the core's menu. */
    private readonly isPausedByPlayer: () => boolean,
    /** Whether a challenge's starting point was loaded, so that the game is not the player's own. */
    private readonly isForeign: () => boolean,
  ) {
    const { id, path, systemCode } = userFile
    this.file = { fileId: id, fileName: fileNameOf(path), systemCode }
  }

  private get config() {
    return useUserFileStatesStore.getState().getConfigForSystem(this.file.systemCode)
  }

  watch() {
    if (!this.config.enabled) return
    this.timers.push(
      setInterval(() => void this.autoSave(), this.config.intervalSeconds * 1000),
      setInterval(() => void this.autoSaveUpload(), UPLOAD_MS),
    )
  }

  private isIdle = () => this.hasEnded || !this.config.enabled || this.isForeign() || this.isPaused()

  private isPaused(): boolean {
    return (
      this.isPausedByPlayer() ||
      /\bPAUSED\b/.test(coreCommandCall(this.corvane.getEmscriptenModule(), 'GET_STATUS') ?? '')
    )
  }

  private async autoSave() {
    const { isAutoSaving, setAutoSaving } = useUserFileStatesStore.getState()
    if (isAutoSaving || this.isIdle()) return
    setAutoSaving(true)
    try {
      const { state, thumb } = await this.take()
      const [statePath, thumbPath] = await Promise.all([coreFileWrite(state), thumb && coreFileWrite(thumb)])
      await ipc.apiUserFileStates.autoSaveToDisk(statePath, thumbPath, this.file, this.config.maxStates)
      void trackersSend('after auto-save')
    } catch (error) {
      if (!this.hasEnded) console.error('Auto-save failed:', error)
    } finally {
      setAutoSaving(false)
    }
  }

  private async autoSaveUpload() {
    if (this.isIdle()) return
    try {
      const uploaded = await ipc.apiUserFileStates.uploadLatestAutoSaveToCloud(
        this.file,
        this.userGame.id,
        this.uploadedAt,
      )
      this.uploadedAt = uploaded?.timestamp ?? this.uploadedAt
      void trackersSend('with the auto-saves')
    } catch (error) {
      console.error('Periodic auto-save cloud sync failed:', error)
    }
  }

  take(): Promise<SavedState> {
    return this.oneByOne(async () => {
      const isStill = this.isPaused() && this.corvane.getEmscriptenModule()._cmd_save_state
      const { state, thumbnail } = await (isStill ? this.corvane.saveStateWhilePaused() : this.corvane.saveState())
      return { state, thumb: thumbnail ?? null }
    })
  }

  /** The present moment of the paused game. Throws when the core can save a state only while the game runs. */
  capture = () => this.oneByOne(() => this.corvane.saveStateWhilePaused())

  async store({ state, thumb }: SavedState) {
    const [statePath, thumbPath] = await Promise.all([coreFileWrite(state), thumb && coreFileWrite(thumb)])
    const stored = await ipc.apiUserFileStates.userFileStateCreate({
      os: OsType.WEB,
      ...this.file,
      sourceType: 'MANUAL',
      userGameId: this.userGame.id,
      statePath,
      thumbPath,
    })
    if (!stored?.id || !stored.urlState) throw new Error('Could not save game state to the cloud')
    void trackersSend('after manual save')
  }

  /** Throws when the state cannot be downloaded or read. */
  read(entry: StateEntry): Promise<Blob> {
    if (entry.source === 'local') return coreFileRead(entry.statePath)
    return stateFetch(entry.urlState, async () => {
      const states = await answerWithin(cloudStatesGet(this.file))
      return states.find(({ id }) => id === entry.id)?.urlState
    })
  }

  /**
   * Saves the present moment on this computer before another state is loaded. These states are separate from the
   * automatic ones, some of which are deleted by the loading.
   */
  async undoStateKeep(): Promise<void> {
    if (this.isForeign()) return
    const { state, thumb } = await this.take()
    const [statePath, thumbPath] = await Promise.all([coreFileWrite(state), thumb && coreFileWrite(thumb)])
    await ipc.apiUserFileStates.undoStateAdd(statePath, thumbPath, this.file)
  }

  /** Throws when the core refuses the state. The game then continues unchanged. */
  async load(entry: StateEntry, state: Blob): Promise<void> {
    await this.oneByOne(async () => {
      if ((await this.corvane.loadState(state)) === false) throw new Error('The game does not take this save state.')
      coreMemoryReadsReset(this.corvane)
    })
    // Auto-saves newer than the loaded state no longer belong to this run: delete them.
    const time = entry.source === 'local' ? entry.timestamp : utcTimeRead(entry.createdAt).getTime()
    ipc.apiUserFileStates
      .autoSavesDeleteAfterTimestamp(this.file, time)
      .catch((error) => console.error('Later auto-saves could not be removed:', error))
    usageEventRecord({
      uid: entry.id,
      source: UsageEventSource.APP,
      event: UsageEventType.STATE_LOAD,
      entityType: UsageEntityType.GAME,
      entityId: this.userGame.gameId,
    }).catch(() => {}) // Failures are ignored: the event only counts for statistics.
  }

  unwatch() {
    this.hasEnded = true
    for (const timer of this.timers.splice(0)) clearInterval(timer)
  }

  /** Sends the last automatic state to the cloud and deletes those on this computer. */
  finish(): Promise<void> {
    return ipc.apiUserFileStates.uploadLastAutoSaveToCloudAndCleanup(this.file, this.userGame.id, this.uploadedAt)
  }
}

/** Not awaited: a silent service would delay the next save. */
const trackersSend = (when: string) =>
  userFileDataFlush().catch((error) => console.error(`Map data cloud sync failed ${when}:`, error))

/** The states of a game that the player has made in this window, on whatever computer and under whatever system. */
export async function cloudStatesGet({ fileId }: Pick<StatesFile, 'fileId'>): Promise<UserFileState[]> {
  const query = { userFileId: fileId, os: OsType.WEB, limit: 50 }
  const states = await ipc.apiUserFileStates.userFileStatesGet(query)
  return apiListOrThrow(states, 'The states in the cloud could not be loaded.')
}

async function stateFetch(address: string, addressRenew: () => Promise<string | undefined>): Promise<Blob> {
  // The limit ends when the answer begins: a large state may take longer.
  const silence = new AbortController()
  const timer = setTimeout(() => silence.abort(), ANSWER_LIMIT_MS)
  try {
    const response = await signedFetch(address, { signal: silence.signal }, addressRenew)
    clearTimeout(timer)
    if (response.ok && !isPageType(response.headers.get('Content-Type'))) return await response.blob()
    throw new Error(`status ${response.status}`)
  } catch (error) {
    throw new Error('The save state could not be downloaded.', { cause: error })
  } finally {
    clearTimeout(timer)
  }
}
