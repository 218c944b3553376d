// What a job works with when it runs, and how it answers.
import type { EmulatorCalls } from '../../../common/channel/emulator'
import type { WorkersCalls } from '../../../common/channel/workers'
import type { SystemCodeType } from '../../../common/enumerations'
import type {
  Emulator,
  EmulatorCore,
  Id,
  InstalledUserEmulator,
  Job,
  JobOptions,
  JobResults,
  LaunchEmulator,
  LauncherDescriptor,
  ScannedUserFile,
  UserFile,
} from '../../../common/records'
import type { StatePreflightInput, StatePreflightResult } from '../../../workers/protocol/WorkerJobs'
import type { VantorApi } from '../../api/VantorApi'
import type { WorkersApi } from '../../library/WorkersApi'
import { loggerGet } from '../../system/LoggerApi'
import type { AppUpdates } from '../../updates/AppUpdates'
import type { Dependent } from '../dependencies'

/** A job as the queue holds it: what a request may leave out is there. */
export type QueuedJob = Job & Dependent & { options: JobOptions; results: JobResults }

/** Ends normally, with the job's results if it has any, or throws an error that the player can read. */
export type JobExecution = (job: QueuedJob, services: JobServices) => Promise<JobResults | undefined>

export interface JobServices {
  vantor: Pick<
    VantorApi,
    | 'userFilesCreate'
    | 'userFilesUpdate'
    | 'userGamesCreate'
    | 'userFileStatesGet'
    | 'userFolderDelete'
    | 'userGamesRelatedGenerateEnsure'
    | 'userEmulatorsGet'
    | 'userEmulatorCreate'
    | 'userEmulatorDelete'
    | 'userEmulatorCoreCreate'
    | 'userEmulatorCoreDelete'
    | 'systemGet'
    | 'systemFilesGet'
  >
  workers: JobWorkers
  updates: Pick<AppUpdates, 'appUpdateDownload'>
  emulator: JobEmulator
  emulatorSetup: JobEmulatorSetup
}

export interface JobWorkers
  extends Pick<
      WorkersCalls,
      'systemGamesMatch' | 'userFilesSyncDeletedBySystem' | 'userFilesDeleteUnsupportedBySystem' | 'userFileSavesScan'
    >,
    Pick<
      WorkersApi,
      'emulatorInstall' | 'emulatorRemove' | 'emulatorCoreInstall' | 'emulatorCoreRemove' | 'launchPreflightBios'
    > {
  folderFilesHandOver(systemCode: SystemCodeType, folderId: Id): Promise<void>
  removedFilesReturn(systemCode: SystemCodeType): Promise<void>
  hasGoneFiles(systemCode: SystemCodeType, removedFolderId?: Id): Promise<boolean>
  systemGamesScan(systemCode: SystemCodeType, parts: GamesScanParts): Promise<{ scannedUserFiles: ScannedUserFile[] }>
}

export interface GamesScanParts {
  includeSteamLibraryForPc: boolean
  includePcFolders: boolean
}

export interface JobEmulator extends Pick<EmulatorCalls, 'gamePlay'> {
  /** Keeps what was saved in an emulator's folder, before that is deleted, and answers where. Throws while a game runs. */
  savesSecure(installed: InstalledUserEmulator, emulatorName: string): Promise<string | null>
  /** Where the launcher keeps its save states: nowhere when it runs in the page or has none. */
  statePreflightContextResolve(
    userFile: UserFile,
    userEmulator: LauncherDescriptor,
  ): Promise<{ statePath: string | null; stateFileExtensions: string[]; stateCore?: string }>
  emulatorLaunch(userEmulator: LauncherDescriptor): Promise<{ success: boolean }>
  launchPreflightState(input: StatePreflightInput): Promise<StatePreflightResult>
}

/** What an emulator's launcher knows of a place where it is to be installed. */
export interface JobEmulatorSetup {
  installPathsGet(
    emulator: Pick<Emulator, 'id' | 'path' | 'version'>,
  ): Promise<{ pathBase: string | null; pathData: string | null }>
  /** These programs and cores were installed on this computer, and need no question. */
  programsKnow(paths: string[]): void
  /** As `programsKnow`, for an emulator with its folders. */
  emulatorKnow(emulator: Emulator, path: string, pathData: string | null): void
  /** The player has this core himself. It needs no question in a folder that is known here; otherwise PLAY asks. */
  ownCoreFound(path: string): void
  /** Throws for an emulator that is new here and about which PLAY has not asked yet. */
  emulatorExpect(userEmulator: LaunchEmulator): void
  /** Throws unless BIOS files may be written into the folder. */
  biosFolderConfirm(userEmulator: LaunchEmulator, folder: string): Promise<void>
  /** Puts into a new install what was played with an earlier one and lies nowhere else. Answers whether there was any. */
  savesReturn(emulator: Emulator, pathBase: string, pathData: string | null): Promise<boolean>
  pathDataSettle(emulator: Emulator, pathBase: string, pathData: string | null): Promise<string | null>
  /** Writes the configuration files that are missing. */
  configFilesBootstrapForInstall(emulator: Emulator, pathBase: string, pathData: string | null): Promise<void>
  savePathDefaultGetForInstall(emulator: Emulator, pathBase: string, pathData: string | null): Promise<string | null>
  /** Where cores are installed. The second value is the emulator's name in the catalogue. */
  coresFolderGet(
    userEmulator: Pick<LaunchEmulator, 'emulatorId' | 'path' | 'exe'>,
    emulatorPath: string | undefined,
  ): string
  savePathDefaultGetForCoreInstall(userEmulator: LaunchEmulator, core: EmulatorCore): Promise<string | null>
  supportedSystemCodesGetForCoreInstall(emulatorId: Id, coreId: Id): Promise<SystemCodeType[]>
}

export type RemoteState = StatePreflightInput['files'][number]

/** What a job tells the player when it has done its work. */
export const resultsOf = (notice: string | false | null): JobResults => ({
  numRecordsAffected: 0,
  ...(notice && { notice }),
})

export const jobLog = ({ type }: QueuedJob, text: string) => loggerGet().info(`[JobExecute] ${type}${text}`)
