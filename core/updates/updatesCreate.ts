import { join } from 'node:path'
import type { Desktop } from '../../desktop/Desktop'
import type { LoggerApi } from '../logger/LoggerApi'
import type { BuildSettings } from '../settings/buildSettings'
import type { ProgramPaths } from '../settings/programPaths'
import type { ProgramState } from '../start/ProgramState'
import { AppUpdates } from './AppUpdates'
import { ProgramInstall } from './ProgramInstall'
import { releaseFolderUrlOf } from './releaseFeed'
import { Updater } from './Updater'

interface UpdatesPlace {
  desktop: Desktop
  settings: BuildSettings
  paths: ProgramPaths
  userDataFolder: string
  state: ProgramState
  logger: LoggerApi
}

export function updatesCreate({ desktop, settings, paths, userDataFolder, state, logger }: UpdatesPlace): AppUpdates {
  const updatesFolder = join(userDataFolder, 'updates')
  const install = new ProgramInstall(paths, updatesFolder, logger)
  const place = { folderUrl: releaseFolderUrlOf(settings), version: settings.version, updatesFolder }
  return new AppUpdates({ desktop, settings, state, logger, install, updater: new Updater(place, install) })
}
