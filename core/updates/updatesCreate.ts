import type { Desktop } from '../../desktop/Desktop'
import type { ProgramState } from '../start/ProgramState'
import type { BuildSettings } from '../system/buildSettings'
import type { LoggerApi } from '../system/LoggerApi'
import type { ProgramPaths } from '../system/programPaths'
import { AppUpdates } from './AppUpdates'
import { ProgramInstall } from './ProgramInstall'
import { releaseFolderUrlOf } from './releaseFeed'
import { Updater } from './Updater'
import { updatesFolderOf } from './waitingUpdate'

interface UpdatesParts {
  desktop: Desktop
  settings: BuildSettings
  paths: ProgramPaths
  userDataFolder: string
  state: ProgramState
  logger: LoggerApi
}

export function updatesCreate({ desktop, settings, paths, userDataFolder, state, logger }: UpdatesParts): AppUpdates {
  const updatesFolder = updatesFolderOf(userDataFolder)
  const install = new ProgramInstall(paths, updatesFolder, logger)
  const options = { folderUrl: releaseFolderUrlOf(settings), version: settings.version, updatesFolder }
  return new AppUpdates({ desktop, settings, state, logger, install, updater: new Updater(options, install) })
}
