// The input and the result of each worker job. The core starts a job by its name, which is also the name of its file in
// workers/.
import type { GameMatches } from '../../common/channel/vantor/curation'
import type { SystemCodeType } from '../../common/enumerations'
import type {
  CatalogDbRow,
  CatalogMameRow,
  CatalogPcRow,
  CatalogTitleRow,
  Emulator,
  EmulatorCore,
  Id,
  MatchCatalogs,
  ScannedUserFile,
  System,
  SystemFile,
  UserFile,
  UserFileState,
  UserFolder,
  UserGame,
} from '../../common/records'
import type { FolderRule } from '../../core/launch/saves/folderFormatRead'
import type { SaveFormat } from '../../core/launch/saves/SavePlace'

export interface WorkerJobs {
  systemGamesScan: WorkerJob<SystemGamesScanInput, SystemGamesScanResult>
  systemGamesMatchMame: MatchJob<{ catalog: CatalogMameRow[] }>
  systemGamesMatchPc: MatchJob<{ catalog: CatalogPcRow[] }>
  systemGamesMatchByTitle: MatchJob<{ catalog: CatalogTitleRow[] }>
  systemGamesMatchByDbCatalog: MatchJob<{ catalogDb: CatalogDbRow[]; catalogTitle: CatalogTitleRow[] }>
  queryGamesMatchPc: WorkerJob<GamesQueryInput, GameMatches>
  userFilesSyncDeletedBySystem: WorkerJob<DeletedFilesInput, { deletedFiles: UserFile[] }>
  userFilesGoneFind: WorkerJob<GoneFilesInput, { goneIds: Id[] }>
  userFilesDeleteUnsupportedMame: WorkerJob<
    { catalog: Pick<CatalogMameRow, 'code'>[]; userFiles: UserFile[] },
    { deletedRecords: UserFile[] }
  >
  userFilesDeleteUnsupportedSystemWithGames: WorkerJob<{ userFiles: UserFile[] }, { deletedRecords: UserFile[] }>
  logsZip: WorkerJob<{ appDataPath: string }, { buffer: Uint8Array<ArrayBuffer> }>
  emulatorInstall: WorkerJob<EmulatorInstallInput, EmulatorInstallResult>
  emulatorRemove: WorkerJob<{ emulatorPath: string }, DoneResult>
  emulatorCoreInstall: WorkerJob<CoreInstallInput, DoneResult & CoreInstalled>
  emulatorCoreRemove: WorkerJob<CoreRemoveInput, DoneResult & Pick<CoreInstalled, 'isForeign'>>
  launchPreflightBios: WorkerJob<BiosPreflightInput, BiosPreflightResult>
  launchPreflightState: WorkerJob<StatePreflightInput, StatePreflightResult>
  userFileSavesScan: WorkerJob<
    { targets: SaveScanTarget[]; userFiles: SaveScanFile[] },
    { fileMatches: SaveFileMatch[] }
  >
  romFileHash: WorkerJob<{ path: string; systemCode: SystemCodeType }, { hash: string | null; error?: string }>
}

export type WorkerName = keyof WorkerJobs
export type WorkerInput<Name extends WorkerName> = WorkerJobs[Name]['input']
export type WorkerResult<Name extends WorkerName> = WorkerJobs[Name]['result']

interface WorkerJob<Input, Result> {
  input: Input
  result: Result
}

type MatchJob<Catalogs> = WorkerJob<{ system: System; userFiles: UserFile[] } & Catalogs, SystemGamesMatchResult>

export interface SystemGamesMatchResult {
  userFiles: UserFile[]
  userGames: Pick<UserGame & UserFile, 'gameId' | 'catalogId' | 'systemCode' | 'source'>[]
}

export interface SystemGamesScanInput {
  system: System
  /** The folders that exist on the disk. */
  folders: UserFolder[]
  /** PC only: the games of the player's Steam account. */
  steamOwnedGames?: SteamOwnedGame[]
  /** Switch only: where the player's key file should lie. */
  switchProdKeysPath?: string | null
  /** PC only: whether Steam's library is scanned, too. */
  scanSteamLibrary?: boolean
  /** Wii U only: the program that opens archives of installed titles; without it they give no records. */
  wuaToolPath?: string | null
}

interface SystemGamesScanResult {
  scannedUserFiles: ScannedUserFile[]
  /** How many archives nothing on this computer can open. */
  archivesLeftOut?: number
  error?: string
}

export interface SteamOwnedGame {
  appId: string
  name: string
}

export interface DeletedFilesInput {
  system: Pick<System, 'code' | 'validExtensions'>
  userFiles: UserFile[]
  /** Only records whose folder can be read now are judged: an unplugged disk is no deletion. */
  folders: Pick<UserFolder, 'id' | 'path'>[]
  /** The file that remembers on which disk each file was last seen. */
  seenDisksPath: string
}

export interface GoneFilesInput {
  system: Pick<System, 'code' | 'validExtensions'>
  files: (Pick<UserFile, 'id' | 'path'> & {
    /** Another file lies at the path now. */
    isReplaced?: boolean
  })[]
  /** Folders in which the scan has found files. They tell of disks that have another place now. */
  foldersFound: string[]
  /** The file that remembers on which disk each file was last seen. */
  seenDisksPath: string
}

export interface GamesQueryInput {
  systemCode: SystemCodeType
  query: string
  catalogs: Partial<MatchCatalogs>
  preferExactIgdbOnly?: boolean
}

/** A job that reports its own failures. */
export interface DoneResult {
  success: boolean
  error?: string
}

export interface EmulatorInstallInput {
  emulator: Pick<Emulator, 'id' | 'os' | 'title' | 'path' | 'exe' | 'version' | 'packageFileUrl'>
  /** The emulator's install folder. */
  pathBase: string | null
  /** The folder of the emulator's data. */
  pathData: string | null
}

export interface EmulatorInstallResult extends DoneResult {
  pathBase: string
  pathData: string | null
}

export interface CoreInstallInput {
  core: Pick<EmulatorCore, 'id' | 'emulatorId' | 'os' | 'title' | 'core' | 'path' | 'packageFileUrl'>
  coresPath: string
  /** Where Vantor notes which files it has installed. */
  userDataFolder: string
}

export interface CoreInstalled {
  corePath: string
  /** The core's file is not from Vantor, and stays as it is. */
  isForeign: boolean
}

export interface CoreRemoveInput extends Pick<CoreInstallInput, 'userDataFolder'> {
  corePath: string
  coreOs?: string
}

export interface BiosPreflightInput {
  /** The job's id, under which progress is reported. */
  id: string
  biosPath: string
  systemFiles: BiosSystemFile[]
  requiredFiles: BiosWantedFile[]
}

export type BiosSystemFile = Pick<SystemFile, 'id' | 'url' | 'file' | 'fileExtension'>

export interface BiosWantedFile {
  fileName: string
  required: boolean
  alternateNames: readonly string[]
  /** The emulator reads the zip archive itself, so it is not unpacked. */
  noExtract?: boolean
}

export interface BiosPreflightResult extends DoneResult {
  downloaded: number
  extracted: number
  missingRequired: string[]
}

export interface StatePreflightInput {
  /** The job's id, under which progress is reported. */
  id: string
  /** The emulator's folder of states for this launch. */
  statePath: string
  /** One state for each file name. */
  files: Pick<UserFileState, 'id' | 'fileName' | 'urlState' | 'createdAt'>[]
  /** How long a download may stand still. */
  standstillMs?: number
}

export interface StatePreflightResult extends DoneResult {
  downloaded: number
  skipped: number
  missingAfterSync: string[]
  /** The storage took a request and sent nothing. */
  isStorageSilent?: boolean
}

/** A folder in which an emulator, or one of its cores, keeps saves. */
export interface SaveScanTarget {
  pathSaves: string
  scope: 'PER_ROM_FILE' | 'PER_ROM_FOLDER'
  /** For an emulator that names saves by the id in the game's file. */
  folderRule: FolderRule | null
  /** In lower case, with their dot; an empty list stands for every file. */
  extensions: string[]
  /** Whether the number of a slot may follow the game's name in the file name. */
  isNumbered?: boolean
  systemCodes: SystemCodeType[]
}

export type SaveScanFile = Pick<UserFile, 'id' | 'path' | 'catalogId' | 'systemCode'>

export interface SaveFileMatch {
  userFileId: string
  folder: string
  /** Relative to the folder, with slashes. */
  names: string[]
  format: SaveFormat
  /** Other files of the library that fit one of these saves, too. */
  rivalIds: string[]
}
