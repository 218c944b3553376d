// The start-up sequence after the browser process was started. Each step lives in a file of its own.
import { StorageKey } from '../../common/enumerations'
import type { AppSettings } from '../../common/records/appSettings'
import type { Desktop } from '../../desktop/Desktop'
import { RequestChannel } from '../channel/RequestChannel'
import { hasScaleFx } from '../launch/web/webAddons'
import { PROGRAM_CLOSED } from '../share/WebRtcRomServerApi'
import type { BuildSettings } from '../system/buildSettings'
import { documentsFolderRead } from '../system/documentsFolder'
import { initLogger } from '../system/LoggerApi'
import type { LaunchOptions } from '../system/launchOptions'
import type { ProgramPaths } from '../system/programPaths'
import { updatesCreate } from '../updates/updatesCreate'
import { gpuDiagnosticsInstall, gpuDiagnosticsLog } from '../window/gpuDiagnostics'
import { mainWindowCreate } from '../window/mainWindowCreate'
import { overlayBrowsersInstall } from '../window/overlayBrowsers/overlayBrowsersInstall'
import { pageFlagsGet, pageScriptCreate } from '../window/pageScript'
import { closeHandlerInstall } from './closeHandler'
import { externalLinkOpen } from './externalLinkOpen'
import { intervalJobsStart } from './intervalJobs'
import { localProgramsGet, localServiceKeep } from './localServiceKeep'
import type { ProgramState } from './ProgramState'
import { rendererWatchInstall } from './rendererWatch'
import { servicesCreate } from './services'
import { trayStart } from './trayStart'
import { uncaughtErrorsHandle } from './uncaughtErrorsHandle'

export interface StartParts {
  desktop: Desktop
  /** Settles when windows can be opened. */
  desktopReady: Promise<void>
  settings: BuildSettings
  options: LaunchOptions
  paths: ProgramPaths
  state: ProgramState
  /** Tells the player why the program cannot start, and ends it. */
  startFail(error: Error): Promise<void>
}

export async function appStart({ desktop, desktopReady, settings, options, paths, state, startFail }: StartParts) {
  const logger = initLogger(options.userDataFolder)
  uncaughtErrorsHandle(startFail, state, logger)
  gpuDiagnosticsInstall(desktop, logger)
  // PowerShell may take seconds. Who needs the folder waits for it, and the window does not.
  void documentsFolderRead()
  const updates = updatesCreate({ desktop, settings, paths, userDataFolder: options.userDataFolder, state, logger })
  const services = await servicesCreate({ desktop, settings, options, paths, logger, updates })
  const { groups, playStats, jobAutomation } = services
  if (settings.kind === 'development' && options.isServiceWanted)
    await localServiceKeep(settings.serviceUrl, paths.service, logger)
  if (settings.kind === 'development')
    localProgramsGet(settings.serviceUrl)
      .then((paths) => groups.apiEmulator.programsFound(paths))
      .catch((error: Error) => logger.warn(`[LocalService] does not tell its programs: ${error.message}`))
  if (!(await updates.appUpdatePolicyCheck(groups.apiBase))) return
  await desktopReady
  playStats.start()
  // Without the local HTTP server only the in-app emulator fails, and it tells the player so.
  groups.apiExpressServer.start().catch(() => {})
  const { webShareEnabled } = groups.apiLocalStorage.get(StorageKey.APP_SETTINGS) as Partial<AppSettings>
  if (webShareEnabled === true) groups.apiSignalingClient.start()

  const channel = new RequestChannel()
  const pageFlags = pageFlagsGet(settings, {
    inputDiagnosticsEnabled: options.hasInputDiagnostics || settings.kind === 'staging',
    hasScaleFx: hasScaleFx(paths.resources),
  })
  const window = await mainWindowCreate(desktop, {
    channel,
    store: groups.apiLocalStorage,
    pageScript: pageScriptCreate(pageFlags, paths.bridge),
    hasDeveloperTools: options.hasDeveloperTools,
    isHidden: options.isHidden,
  })
  state.mainWindow = window
  rendererWatchInstall(desktop, window, logger)
  window.on('foreignPageRefused', (url) => {
    externalLinkOpen(desktop, url).catch((error: Error) => logger.warn(`[VANTOR WINDOW] ${error.message}`))
  })
  const { retroAchievementsHost, retroAchievementsUrl } = settings
  overlayBrowsersInstall({ desktop, window, channel, retroAchievementsHost, retroAchievementsUrl })
  const tray = trayStart({ desktop, window, paths, state, logger })
  groups.apiApp.setApiTray(tray)
  closeHandlerInstall({ window, channel, store: groups.apiLocalStorage, tray, logger, state })
  groups.apiBase.setMainWindow(window)

  groups.apiEmulator.playResume().catch((error: Error) => logger.warn(`Last game not taken up: ${error.message}`))
  // Quitting waits for saves that are still being sent: the player may want to go on at another computer.
  desktop.quitWaitFor(() => groups.apiEmulator.transfersEnd())
  channel.groupsBind(groups)
  channel.requestHandle('external-link-open', (url: unknown) => externalLinkOpen(desktop, url))
  channel.requestHandle('app-update-state-get', () => updates.appUpdateState)
  channel.requestHandle('app-update-restart-and-install', () => updates.appUpdateRestartAndInstall())
  desktop.on('beforeQuit', () => {
    groups.apiSignalingClient.stop(PROGRAM_CLOSED)
    playStats.stop().catch((error: Error) => logger.warn(`play stats stop flush failed: ${error.message}`))
  })
  if (options.hasDeveloperTools) window.once('pageLoaded', () => window.developerToolsOpen())
  // A player whose session is stored and cannot be read has an account: he is not asked to create one.
  const isSessionLost = groups.apiLocalStorage.isSessionSealed && !groups.apiLocalStorage.get(StorageKey.TOKEN)
  const loaded = window.pageLoad(isSessionLost ? '/login/' : '/auth/')
  intervalJobsStart({ scheduler: groups.apiScheduler, jobQueue: groups.apiJobQueue, jobAutomation, logger, updates })
  await loaded
  gpuDiagnosticsLog(desktop, logger)
  await updates.startConfirm()
}
