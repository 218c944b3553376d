// What each type of job does.
import type { JobType } from '../../../common/enumerations'
import { emulatorCoreInstall, emulatorCoreUninstall } from '../../install/coreJobs'
import { emulatorDeregister, emulatorInstall, emulatorRegister, emulatorUninstall } from '../../install/emulatorJobs'
import { gameRelatedGenerate } from './gameRelatedGenerate'
import type { JobExecution } from './JobExecution'
import { emulatorLaunch, launchExec, launchPreflightState } from './launchJobs'
import {
  folderRemove,
  systemGamesMatch,
  systemGamesScan,
  userFileSavesScan,
  userFilesDeleteUnsupportedBySystem,
  userFilesSyncDeletedBySystem,
} from './libraryJobs'

export const jobExecutions: Record<JobType, JobExecution> = {
  APP_UPDATE_DOWNLOAD: async ({ id }, { updates }) => {
    await updates.appUpdateDownload(id)
  },
  // Scans find the games of a merged set themselves, so nothing is left for this type to do.
  MAME_MERGED_SET_CHILDREN_DETECT: async ({ id }) => {
    throw new Error(`Unknown job type: ${id}`)
  },
  FOLDER_REMOVE: folderRemove,
  // Does nothing itself: screens load their games again when it completes.
  REFRESH_GAMES: async () => {},
  LAUNCH_PREFLIGHT_STATE: launchPreflightState,
  LAUNCH_EXEC: launchExec,
  EMULATOR_LAUNCH: emulatorLaunch,
  EMULATOR_INSTALL: emulatorInstall,
  EMULATOR_REGISTER: emulatorRegister,
  EMULATOR_UNINSTALL: emulatorUninstall,
  EMULATOR_DEREGISTER: emulatorDeregister,
  EMULATOR_CORE_INSTALL: emulatorCoreInstall,
  EMULATOR_CORE_UNINSTALL: emulatorCoreUninstall,
  SYSTEM_GAMES_MATCH: systemGamesMatch,
  SYSTEM_GAMES_SCAN: systemGamesScan,
  USER_FILES_DELETE_UNSUPPORTED_BY_SYSTEM: userFilesDeleteUnsupportedBySystem,
  USER_FILES_SYNC_DELETED_BY_SYSTEM: userFilesSyncDeletedBySystem,
  USER_FILE_SAVES_SCAN: userFileSavesScan,
  GAME_RELATED_GENERATE: gameRelatedGenerate,
}
