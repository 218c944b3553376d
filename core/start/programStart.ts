import { desktopCreate } from '../../desktop'
import { buildSettingsGet } from '../system/buildSettings'
import { loggerGet } from '../system/LoggerApi'
import { launchOptionsRead } from '../system/launchOptions'
import { programPathsFrom } from '../system/programPaths'
import { waitingUpdateInstall } from '../updates/waitingUpdate'
import { windowShowAndVerify } from '../window/windowShowAndVerify'
import { browserSwitchesGet } from './browserSwitches'
import type { ProgramState } from './ProgramState'
import { startFailureShow } from './startFailureShow'

/** Runs once for each start of the program; a second one on the same user-data folder only wakes the first. */
export async function programStart(mainFile: string) {
  const settings = buildSettingsGet()
  const options = launchOptionsRead(process.argv.slice(2), settings.appName)
  const paths = programPathsFrom(mainFile)
  const state: ProgramState = { mainWindow: null, isQuitting: false }
  const desktop = desktopCreate({
    userDataFolder: options.userDataFolder,
    programFolder: paths.program,
    uiFolder: paths.ui,
  })
  desktop.on('secondStart', () => {
    if (state.mainWindow) windowShowAndVerify(desktop, state.mainWindow, loggerGet(), 'second-instance')
  })
  desktop.on('windowsAllClosed', () => desktop.quit())
  desktop.on('beforeQuit', () => {
    state.isQuitting = true
  })
  try {
    const isFirst = await desktop.instanceLockTake()
    if (!isFirst || (await waitingUpdateInstall(paths, options.userDataFolder, settings.version))) {
      desktop.exit()
      return
    }
    // The browser takes longest to start: everything else is loaded and made meanwhile.
    const { ready } = await desktop.start(browserSwitchesGet(options))
    const { appStart } = await import('./appStart')
    await appStart({ desktop, desktopReady: ready, settings, options, paths, state })
  } catch (error) {
    // A window that was closed while its first page was loading is no failure.
    if (state.mainWindow?.isDestroyed) return
    await startFailureShow(desktop, error as Error)
  }
}
