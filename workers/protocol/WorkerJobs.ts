// What each worker job is handed and what it answers. The core starts them by these names; every one is a file of
// the same name in workers/.
import type { GameMatches } from '../../common/channel/vantor/curation'
import type { SystemCodeType } from '../../common/enumerations'
import type {
  CatalogDbRow,
  CatalogMameRow,
  CatalogPcRow,
  CatalogTitleRow,
  MatchCatalogs,
  ScannedUserFile,
  System,
  UserFile,
  UserFolder,
  UserGame,
} from '../../common/records'

export interface WorkerJobs {
  systemGamesScan: WorkerJob<SystemGamesScanInput, { scannedUserFiles: ScannedUserFile[]; error?: string }>
  systemGamesMatchMame: MatchJob<{ catalog: CatalogMameRow[] }>
  systemGamesMatchPc: MatchJob<{ catalog: CatalogPcRow[] }>
  systemGamesMatchByTitle: MatchJob<{ catalog: CatalogTitleRow[] }>
  systemGamesMatchByDbCatalog: MatchJob<{ catalogDb: CatalogDbRow[]; catalogTitle: CatalogTitleRow[] }>
  queryGamesMatchPc: WorkerJob<GamesQueryInput, GameMatches>
  userFilesSyncDeletedBySystem: WorkerJob<DeletedFilesInput, { deletedFiles: UserFile[] }>
  userFilesDeleteUnsupportedMame: WorkerJob<
    { catalog: Pick<CatalogMameRow, 'code'>[]; userFiles: UserFile[] },
    { deletedRecords: UserFile[] }
  >
  userFilesDeleteUnsupportedSystemWithGames: WorkerJob<{ userFiles: UserFile[] }, { deletedRecords: UserFile[] }>
  logsZip: WorkerJob<{ appDataPath: string }, { buffer: Uint8Array<ArrayBuffer> }>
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
  /** Those that exist on disk. */
  folders: UserFolder[]
  /** PC only: the games of the player's Steam account. */
  steamOwnedGames?: SteamOwnedGame[]
  /** Switch only: where the player's key file should lie. */
  switchProdKeysPath?: string | null
  /** PC only: whether Steam's games are looked for, too. */
  scanSteamLibrary?: boolean
  /** Wii U only: the program that opens archives of installed titles; without it they give no records. */
  wuaToolPath?: string | null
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

export interface GamesQueryInput {
  systemCode: SystemCodeType
  query: string
  catalogs: Partial<MatchCatalogs>
  preferExactIgdbOnly?: boolean
}
