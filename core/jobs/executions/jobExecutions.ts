// What each type of job does. A type that is missing here always fails.
import { JobType } from '../../../common/enumerations'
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

export const jobExecutions = new Map<JobType, JobExecution>([
  [
    JobType.APP_UPDATE_DOWNLOAD,
    async ({ id }, { updates }) => {
      await updates.appUpdateDownload(id)
    },
  ],
  [JobType.FOLDER_REMOVE, folderRemove],
  // Does nothing itself: screens load their games again when it completes.
  [JobType.REFRESH_GAMES, async () => {}],
  [JobType.LAUNCH_PREFLIGHT_STATE, launchPreflightState],
  [JobType.LAUNCH_EXEC, launchExec],
  [JobType.EMULATOR_LAUNCH, emulatorLaunch],
  [JobType.EMULATOR_INSTALL, emulatorInstall],
  [JobType.EMULATOR_REGISTER, emulatorRegister],
  [JobType.EMULATOR_UNINSTALL, emulatorUninstall],
  [JobType.EMULATOR_DEREGISTER, emulatorDeregister],
  [JobType.EMULATOR_CORE_INSTALL, emulatorCoreInstall],
  [JobType.EMULATOR_CORE_UNINSTALL, emulatorCoreUninstall],
  [JobType.SYSTEM_GAMES_MATCH, systemGamesMatch],
  [JobType.SYSTEM_GAMES_SCAN, systemGamesScan],
  [JobType.USER_FILES_DELETE_UNSUPPORTED_BY_SYSTEM, userFilesDeleteUnsupportedBySystem],
  [JobType.USER_FILES_SYNC_DELETED_BY_SYSTEM, userFilesSyncDeletedBySystem],
  [JobType.USER_FILE_SAVES_SCAN, userFileSavesScan],
  [JobType.GAME_RELATED_GENERATE, gameRelatedGenerate],
])
