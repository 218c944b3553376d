// Every service of the core, built once and in this order: each is handed the ones it works with.

import type { ChannelGroup } from '../../common/channel/groups'
import type { Desktop } from '../../desktop/Desktop'
import { AuthApi } from '../api/AuthApi'
import { BaseApi } from '../api/BaseApi'
import { ChallengesApi } from '../api/ChallengesApi'
import { UserEmulatorSavesApi } from '../api/UserEmulatorSavesApi'
import { UserFileDataApi } from '../api/UserFileDataApi'
import { UserFileSavesApi } from '../api/UserFileSavesApi'
import { UserFileStatesApi } from '../api/UserFileStatesApi'
import { VantorApi } from '../api/VantorApi'
import { AppApi } from '../app/AppApi'
import { steadyClock } from '../clock/steadyClock'
import { FileSystemApi } from '../fileSystem/FileSystemApi'
import { JobAutomationApi } from '../jobs/JobAutomationApi'
import { JobQueueApi } from '../jobs/JobQueueApi'
import { LibraryApi } from '../library/LibraryApi'
import type { LoggerApi } from '../logger/LoggerApi'
import { PlayStatsApi } from '../playStats/PlayStatsApi'
import { RamDebugApi } from '../ramDebug/RamDebugApi'
import { RetroAchieveApi } from '../retroAchievements/RetroAchieveApi'
import { SchedulerApi } from '../scheduler/SchedulerApi'
import type { BuildSettings } from '../settings/buildSettings'
import type { LaunchOptions } from '../settings/launchOptions'
import type { ProgramPaths } from '../settings/programPaths'
import { SteamApi } from '../steam/SteamApi'
import { LocalStorageApi } from '../stores/LocalStorageApi'
import type { AppUpdates } from '../updates/AppUpdates'
import { WorkersApi } from '../workers/WorkersApi'
import { workerRunCreate } from '../workers/workerRun'

interface ServiceParts {
  desktop: Desktop
  settings: BuildSettings
  options: LaunchOptions
  paths: ProgramPaths
  logger: LoggerApi
  updates: AppUpdates
}

export async function servicesCreate({ desktop, settings, options, paths, logger, updates }: ServiceParts) {
  const { userDataFolder } = options
  const workerRun = workerRunCreate(paths.workers)
  const apiLocalStorage = new LocalStorageApi(userDataFolder)
  const apiBase = new BaseApi(settings.serviceUrl, apiLocalStorage)
  await apiBase.init()
  const apiFileSystem = new FileSystemApi(apiBase, desktop)
  const apiApp = new AppApi(apiBase, apiLocalStorage, { desktop, settings, paths, userDataFolder })
  const apiAuth = new AuthApi(apiBase)
  const apiUserFileStates = new UserFileStatesApi(apiBase)
  const apiUserFileSaves = new UserFileSavesApi(apiBase)
  const apiUserEmulatorSaves = new UserEmulatorSavesApi(apiBase)
  const apiUserFileData = new UserFileDataApi(apiBase)
  const apiVantor = new VantorApi(
    apiBase,
    apiLocalStorage,
    apiUserFileStates,
    apiUserFileSaves,
    apiUserEmulatorSaves,
    apiUserFileData,
    workerRun,
  )
  const apiChallenges = new ChallengesApi(apiBase)
  const playStats = new PlayStatsApi(apiBase, apiVantor, apiLocalStorage, steadyClock())
  const apiLibrary = new LibraryApi(apiVantor)
  const apiRamDebug = new RamDebugApi()
  const apiScheduler = new SchedulerApi()
  const apiSteam = new SteamApi()
  const apiRetroAchieve = new RetroAchieveApi((input) => workerRun('romFileHash', input, { owner: 'RetroAchieveApi' }))
  const apiWorkers = new WorkersApi(apiBase, apiFileSystem, apiVantor, apiSteam, workerRun, {
    userDataFolder,
    wuaToolPath: settings.wuaToolPath,
  })
  const apiJobQueue = new JobQueueApi(apiBase, { vantor: apiVantor, workers: apiWorkers, updates })
  const jobAutomation = new JobAutomationApi(apiJobQueue, apiVantor)
  const groups = {
    apiLogger: logger,
    apiLocalStorage,
    apiBase,
    apiApp,
    apiAuth,
    apiUserFileStates,
    apiUserFileSaves,
    apiUserEmulatorSaves,
    apiUserFileData,
    apiVantor,
    apiChallenges,
    apiFileSystem,
    apiJobQueue,
    apiLibrary,
    apiRamDebug,
    apiScheduler,
    apiSteam,
    apiRetroAchieve,
    apiWorkers,
  } satisfies Partial<Record<ChannelGroup, object>>
  return { groups, playStats, jobAutomation }
}
