// One game at a time in the player's screen: its launch, its life, and its end.
import { createStore } from 'zustand'
import { UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { Id, UserGame } from '../../../common/records'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import { ipcErrorMessage, isServiceSilent, SERVICE_SILENT } from '../../state/loader/channelErrors'
import { delay } from '../runtime/delay'
import { isFieldKey } from '../runtime/RuntimeEmulator'
import { cheatActionsMake, cheatsNone } from './cheatActions'
import { cheatFilesGet } from './cheats'
import { coreOptionsStore } from './coreOptions'
import { discSwitch } from './discSwitch'
import { raFsDebugHooksInstall } from './fsDebugHooks'
import { GameStates } from './GameStates'
import { gameLaunch, type LaunchedGame } from './gameLaunch'
import { padsAnnounce } from './padsAnnounce'
import { onRaRefused } from './RaRequestObserver'
import { screenAspectForSystem } from './screenGeometry'
import { sha1Hex } from './sha1Hex'
import { useTrackerDataStore } from './TrackerDataStore'
import { trackerSessionStart, userFileDataFlush } from './trackerDataSync'
import type { WebEmulatorSession } from './WebEmulatorSession'

export interface SessionHost {
  gamePlayingSet(isPlaying: boolean): void
  /** Opens the screen from which the player came. */
  screenLeave(): void
}

interface RunningGame extends LaunchedGame {
  userGame: UserGame
  states: GameStates
  listenersRemove(): void
  /** Its core is closed, and what it has written was kept. */
  isFinished?: boolean
  /** The player knows that leaving costs him progress. */
  isLossTold?: boolean
}

const HARDCORE =
  'Save states are disabled in RetroAchievements Hardcore Mode. Turn off the RA Hardcore checkbox for this core to'
const TICK_MS = 350
const DISC_TOAST_MS = 1800
/** The save is safe on the disk; the player does not wait for a slow service. */
const SEND_WAIT_MS = 3000

const nothing = {
  emulator: null,
  gameState: null,
  userFile: null,
  systemAspectRatio: screenAspectForSystem(null),
  loading: false,
  loadingProgress: null,
  loadingLabel: 'Loading game...',
  launchError: null,
  launchCore: null,
  coreWasmSha1: null,
  retroAchievementsHardcore: false,
  emulatorPaused: false,
  ...cheatsNone,
  multiDisc: null,
  currentDiscIndex: 0,
  discSwitchingIndex: null,
} satisfies Partial<WebEmulatorSession>

export class WebSession {
  readonly store = createStore<WebEmulatorSession>()((set, _get, store) => ({
    ...nothing,
    serverIsRunning: null,
    setEmulatorPaused: (emulatorPaused) => set({ emulatorPaused }),
    emulatorReset: () => this.game?.corvane.restart(),
    emulatorExit: () => this.exit(),
    gameStateSave: (saved) => this.stateStore(this.game, saved),
    gameStateSaveManual: () => this.stateSave(),
    gameStateLoad: (entry) => this.stateLoad(entry),
    discSelect: (index) => this.discSelect(index),
    ...cheatActionsMake(store),
  }))
  private game: RunningGame | null = null
  /** Of the launch under way or the game that runs. */
  private run: AbortController | null = null
  private fileId: Id | null = null
  private isLeaving = false
  private isSaving = false
  private isMenuOpen = false
  /** The core goes on without hardcore. It may learn so before the launch has ended. */
  private isHardcoreRefused = false

  constructor(private readonly host: SessionHost) {}

  private set = (changes: Partial<WebEmulatorSession>) => this.store.setState(changes)

  /** Does nothing for the game that runs already. */
  async launch(userGame: UserGame, fileId: Id) {
    if (this.isLeaving) return
    if (this.fileId === fileId) {
      const { activeFileId } = useTrackerDataStore.getState()
      if (this.game && activeFileId !== fileId) void trackerSessionStart(fileId)
      return
    }
    this.end()
    this.fileId = fileId
    const run = new AbortController()
    this.run = run
    this.isHardcoreRefused = false
    const refusalsForget = onRaRefused(() => {
      this.isHardcoreRefused = true
      this.set({ retroAchievementsHardcore: false })
    })
    run.signal.addEventListener('abort', refusalsForget)
    this.set({ ...nothing, loading: true, loadingProgress: 0, loadingLabel: 'Preparing launch...' })
    const ticker = setInterval(() => this.progressTick(), TICK_MS)
    try {
      const { status } = await ipc.apiExpressServer.serverStatusGet()
      if (run.signal.aborted) return
      this.set({ serverIsRunning: status === 'running' })
      if (status !== 'running') return
      this.host.gamePlayingSet(true)
      const tell = (progress: number, loadingLabel: string) => {
        if (!run.signal.aborted) this.set({ loadingProgress: progress, loadingLabel })
      }
      const game = await gameLaunch({ userGame, userFileId: fileId, signal: run.signal, tell })
      tell(100, 'Ready')
      await this.gameBegin(game, userGame)
    } catch (error) {
      if (run.signal.aborted) return
      console.error('Failed to load game:', error)
      this.host.gamePlayingSet(false)
      this.set({
        launchError: isServiceSilent(error) ? SERVICE_SILENT : ipcErrorMessage(error, 'Failed to load game.'),
      })
    } finally {
      clearInterval(ticker)
      if (this.run === run && !this.isLeaving)
        this.set({ loading: false, loadingProgress: null, loadingLabel: nothing.loadingLabel })
    }
  }

  private progressTick() {
    const { loadingProgress: progress } = this.store.getState()
    if (progress !== null && progress >= 60 && progress < 92)
      this.set({ loadingProgress: Math.min(92, progress + (progress < 75 ? 2 : 1)) })
  }

  private async gameBegin(launched: LaunchedGame, userGame: UserGame) {
    const { corvane, session, userFile, saves } = launched
    const { web } = session
    const isStill = () => this.isMenuOpen || this.store.getState().emulatorPaused
    const states = new GameStates(corvane, userFile, userGame, isStill)
    const removes = [padsAnnounce(corvane), raFsDebugHooksInstall(corvane), this.menuKeyWatch()]
    const listenersRemove = () => {
      for (const remove of removes) remove()
    }
    this.game = { ...launched, userGame, states, listenersRemove }
    const cheatFiles = cheatFilesGet(session)
    this.set({
      emulator: corvane,
      userFile,
      systemAspectRatio: screenAspectForSystem(userFile.systemCode),
      launchCore: {
        key: web.coreKey,
        packageRevision: web.corePackageRevision || 1,
        catalogPackageRevision: web.catalogPackageRevision,
        updateAvailable: web.coreUpdateAvailable,
      },
      retroAchievementsHardcore: web.retroarchConfig.cheevos_hardcore_mode_enable === true && !this.isHardcoreRefused,
      cheatFiles,
      cheatsUnavailableInHardcore: web.webEmulatorAddons?.cheatsUnavailableInHardcore === true,
      selectedCheatFileId: cheatFiles[0]?.id ?? null,
      cheatsEnabledCount: cheatFiles[0]?.entries.filter(({ enabled }) => enabled).length ?? 0,
      multiDisc: web.multiDisc ?? null,
    })
    if (saves.notice) toastError(saves.notice)
    saves.watch(corvane)
    states.watch()
    eventSend(this.game, UsageEventType.PLAY)
    sha1Hex(launched.coreBinary).then(
      (coreWasmSha1) => this.game?.corvane === corvane && this.set({ coreWasmSha1 }),
      (error) => console.warn('[WebSession] The core has no fingerprint:', error),
    )
    const disc = web.multiDisc?.startDiscIndex ?? 0
    if (disc > 0) await this.discInsert(disc)
  }

  /** F1 opens the core's own menu. No state is saved behind it. */
  private menuKeyWatch(): () => void {
    this.isMenuOpen = false
    const onKey = (event: KeyboardEvent) => {
      // The core does not hear what is typed into a field. Taken for an open menu, it would end the auto-saves.
      const isHeard = !event.repeat && !isFieldKey(event) && !this.store.getState().emulatorPaused
      if (event.key === 'F1' && isHeard) this.isMenuOpen = !this.isMenuOpen
    }
    window.addEventListener('keydown', onKey, true)
    return () => window.removeEventListener('keydown', onKey, true)
  }

  /** The player leaves: everything is saved first. */
  async exit() {
    if (this.isLeaving) return
    this.isLeaving = true
    this.set({ loading: true, loadingProgress: null, loadingLabel: 'Exiting game...', launchError: null })
    const { game } = this
    if (game && !(await this.isProgressSafe(game))) {
      this.isLeaving = false
      this.set({ loading: false, loadingLabel: nothing.loadingLabel })
      return
    }
    if (game) await this.gameFinish(game)
    // He may have gone back by himself meanwhile.
    if (this.game !== game) return
    this.end()
    this.host.screenLeave()
  }

  /** With the game, what the disk does not take would be gone. Who leaves once more wants it so. */
  private async isProgressSafe(game: RunningGame): Promise<boolean> {
    try {
      await game.saves.keep(game.corvane)
      return true
    } catch (error) {
      if (game.isLossTold) return true
      game.isLossTold = true
      toastError(`${ipcErrorMessage(error)} Exit again to leave without it.`)
      return false
    }
  }

  private async gameFinish(game: RunningGame) {
    const { corvane, saves, states, session, coreOptionsAtStart } = game
    saves.unwatch()
    states.unwatch()
    const attempt = async (what: string, act: () => Promise<unknown>) => {
      try {
        await act()
      } catch (error) {
        console.error(`[WebSession] ${what}:`, error)
      }
    }
    await attempt('The core could not close the game', () => contentClose(corvane))
    // Some cores write their saves only now.
    await saves.keepAtOnce(corvane).catch((error) => toastError(ipcErrorMessage(error)))
    game.isFinished = true
    void attempt('Exit auto-save upload failed', () => states.finish())
    const sent = Promise.all([
      attempt('failed to save F1 core option changes', () => coreOptionsStore(corvane, session, coreOptionsAtStart)),
      savesSend(saves),
    ])
    await Promise.race([sent, delay(SEND_WAIT_MS)])
  }

  /** Ends whatever is under way. What the core has written by now is kept, even when the screen is torn away. */
  end() {
    const { game, run } = this
    this.game = null
    this.run = null
    this.fileId = null
    if (game) {
      const { saves, corvane } = game
      if (!game.isFinished)
        saves.keepAtOnce(corvane).then(
          () => savesSend(saves),
          (error) => toastError(ipcErrorMessage(error)),
        )
      eventSend(game, UsageEventType.PLAY_END)
      game.saves.unwatch()
      game.states.unwatch()
      game.listenersRemove()
      trackersFinish(game.userFile.id)
    }
    run?.abort()
    game?.corvane.exit()
    this.host.gamePlayingSet(false)
    if (!this.isLeaving) this.set(nothing)
  }

  /** Before the window closes. */
  async flush() {
    const { game } = this
    if (game) await game.saves.keep(game.corvane)
    await userFileDataFlush()
  }

  private async stateStore(game: RunningGame | null, { state, thumb }: { state: Blob; thumb: Blob | null }) {
    if (!game) throw new Error('Game file is not ready for save states.')
    if (this.game === game) this.set({ gameState: state })
    await game.states.store({ state, thumb })
    toastSuccess('Game state saved')
  }

  private async stateSave(): Promise<boolean> {
    const { game } = this
    if (this.isHardcore('save a state')) return false
    if (!game || this.isSaving) return false
    this.isSaving = true
    try {
      await this.stateStore(game, await game.states.take())
      return true
    } catch (error) {
      console.error('Manual save state failed:', error)
      toastError(isServiceSilent(error) ? `Could not save game state. ${SERVICE_SILENT}` : ipcErrorMessage(error))
      return false
    } finally {
      this.isSaving = false
    }
  }

  private async stateLoad(entry: Parameters<WebEmulatorSession['gameStateLoad']>[0]): Promise<boolean> {
    if (this.isHardcore('load a state') || !this.game) return false
    try {
      this.set({ gameState: await this.game.states.load(entry) })
      return true
    } catch (error) {
      console.error('Failed to load state:', error)
      toastError(ipcErrorMessage(error, 'The save state could not be loaded.'))
      return false
    }
  }

  private isHardcore(what: string): boolean {
    const { retroAchievementsHardcore } = this.store.getState()
    if (retroAchievementsHardcore) toastError(`${HARDCORE} ${what}.`)
    return retroAchievementsHardcore
  }

  private async discSelect(index: number): Promise<boolean> {
    const { multiDisc, discSwitchingIndex } = this.store.getState()
    if (!this.game || discSwitchingIndex !== null || !multiDisc?.entries[index] || multiDisc.entries.length < 2)
      return false
    const isInserted = await this.discInsert(index)
    if (isInserted) toastSuccess(`Switched to Disc ${index + 1}`, DISC_TOAST_MS)
    return isInserted
  }

  private async discInsert(index: number): Promise<boolean> {
    const { multiDisc, currentDiscIndex } = this.store.getState()
    this.set({ discSwitchingIndex: index })
    try {
      await discSwitch(this.game!.corvane, currentDiscIndex, index, multiDisc!.entries.length)
      this.set({ currentDiscIndex: index })
      return true
    } catch (error) {
      toastError(`Disc switch failed: ${ipcErrorMessage(error)}`)
      return false
    } finally {
      this.set({ discSwitchingIndex: null })
    }
  }
}

function eventSend({ userFile, userGame }: RunningGame, event: 'PLAY' | 'PLAY_END') {
  usageEventRecord({
    uid: userFile.id,
    source: UsageEventSource.BROWSER,
    event,
    entityType: UsageEntityType.GAME,
    entityId: userGame.gameId,
  }).catch((error) => console.error(`Failed to create ${event} event:`, error))
}

async function savesSend(saves: LaunchedGame['saves']) {
  const notice = await saves.send()
  if (notice) toastError(notice)
}

/** Has the core write everything that it keeps until its end. */
async function contentClose(corvane: LaunchedGame['corvane']) {
  const module = corvane.getEmscriptenModule()
  if (module._cmd_close_content) module._cmd_close_content()
  else corvane.sendCommand('CLOSE_CONTENT')
  await delay(320)
}

async function trackersFinish(fileId: Id) {
  await userFileDataFlush().catch((error) => console.error('userFileData flush on emulator exit failed:', error))
  const { activeFileId, clearSession } = useTrackerDataStore.getState()
  if (activeFileId === fileId) clearSession()
}
