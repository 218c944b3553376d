import { join } from 'node:path'
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import type { LoggerApi } from '../system/LoggerApi'
import type { ProgramPaths } from '../system/programPaths'
import { TrayApi } from '../window/tray/TrayApi'
import { windowShowAndVerify } from '../window/windowShowAndVerify'
import type { ProgramState } from './ProgramState'

interface TrayParts {
  desktop: Desktop
  window: DesktopWindow
  paths: Pick<ProgramPaths, 'resources'>
  state: ProgramState
  logger: LoggerApi
}

export function trayStart({ desktop, window, paths, state, logger }: TrayParts): TrayApi {
  const tray = new TrayApi(desktop, join(paths.resources, 'icons', '128x128.png'), {
    onShowWindow: () => windowShowAndVerify(desktop, window, logger, 'tray'),
    onActiveChange: (isActive) => window.eventSend('tray-changed', isActive),
    onQuit: () => {
      state.isQuitting = true
      if (window.isDestroyed) desktop.quit()
      else window.close()
    },
  })
  tray.init()
  // The program may go on for a while without a window, until it has sent a game to another device.
  window.once('closed', () => tray.destroy())
  return tray
}
