import { desktopCreate } from '../../desktop'
import { buildSettingsGet } from '../system/buildSettings'
import { loggerGet } from '../system/LoggerApi'
import { launchOptionsRead } from '../system/launchOptions'
import { programPathsFrom } from '../system/programPaths'
import { previousVersionRestore, waitingUpdateInstall } from '../updates/waitingUpdate'
import { retroAchievementsRule } from '../window/retroAchievementsRule'
import { windowShowAndVerify } from '../window/windowShowAndVerify'
import { browserSwitchesGet } from './browserSwitches'
import { folderKeepPrivate } from './folderKeepPrivate'
import type { ProgramState } from './ProgramState'
import { startFailureShow } from './startFailureShow'

/** Starts the program, unless it already runs on this user-data folder: then only that one's window is shown. */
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
  folderKeepPrivate(options.userDataFolder)
  let failure: Promise<void> | undefined
  const startFail = (error: Error) => {
    failure ??= previousVersionRestore(paths, options.userDataFolder, settings.version).then(() =>
      startFailureShow(desktop, error),
    )
    return failure
  }
  try {
    const isFirst = await desktop.instanceLockTake()
    if (!isFirst) console.log('Vantor runs already: its window is shown. Quit it first to start a changed program.')
    if (!isFirst || (await waitingUpdateInstall(paths, options.userDataFolder, settings.version))) {
      desktop.exit()
      return
    }
    desktop.requestRuleSet(retroAchievementsRule(new URL(settings.retroAchievementsUrl).hostname))
    // The browser takes longest to start, so everything else is imported and created meanwhile.
    const { ready } = await desktop.start(browserSwitchesGet(options))
    const { appStart } = await import('./appStart')
    await appStart({ desktop, desktopReady: ready, settings, options, paths, state, startFail })
  } catch (error) {
    // Closing the window while its first page loads makes that load fail, which is no error.
    if (state.mainWindow?.isDestroyed) return
    await startFail(error as Error)
  }
}
