// The core's side of a library scan: collects the folders, runs the scan worker, and filters the files that it found.
import type { SystemCodeType } from '../../../common/enumerations'
import type { ScannedUserFile, System, UserFolder } from '../../../common/records'
import type { SystemGamesScanInput, WorkerResult } from '../../../workers/protocol/WorkerJobs'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'
import type { SteamApi } from '../steam/SteamApi'
import { foldersLoad, systemLoad } from './libraryLoad'
import { foldersOnce, nestedFilesMove } from './nestedFolders'
import { countsOf, scannedUserFilesKeepValidExtensions } from './scannedFilesFilter'
import { steamOwnedGamesGet, switchProdKeysPathGet } from './scanSources'

export interface ScanParts {
  fileSystem: { folderExists(path: string): boolean | Promise<boolean> }
  vantor: Pick<
    VantorApi,
    | 'systemGet'
    | 'userFoldersGet'
    | 'steamOwnedGamesGet'
    | 'userEmulatorsGet'
    | 'userFilesForSyncGet'
    | 'userFilesUpdate'
  >
  steam: Pick<SteamApi, 'getLoggedInSteamId'>
  /** The program that opens Wii U archives. */
  wuaToolPath: string | null
  workerRun(input: SystemGamesScanInput): Promise<WorkerResult<'systemGamesScan'>>
  /** Tells the player why games are missing although the scan has succeeded. */
  warningShow(text: string): void
}

/** PC games come from library folders and from Steam, and each can be scanned without the other. */
export interface ScanFlags {
  includeSteamLibraryForPc?: boolean
  includePcFolders?: boolean
}

const log = (message: string) => loggerGet().info(`[WorkerScan] ${message}`)
const warn = (message: string) => loggerGet().warn(`[WorkerScan] ${message}`)

export class GamesScan {
  constructor(private readonly parts: ScanParts) {}

  async run(
    systemCode: SystemCodeType,
    { includeSteamLibraryForPc = true, includePcFolders = true }: ScanFlags = {},
  ): Promise<ScannedUserFile[]> {
    log(
      `START: systemCode=${systemCode}, includeSteamLibraryForPc=${includeSteamLibraryForPc}, ` +
        `includePcFolders=${includePcFolders}`,
    )
    const system = await systemLoad(this.parts.vantor, systemCode)
    log(`Got system: ${system.code}`)
    const isPc = system.code === 'PC'
    if (isPc) log(`PC validExtensions from API: ${system.validExtensions?.join(', ') || 'none'}`)
    const isSteamWanted = isPc && includeSteamLibraryForPc
    const folders = await this.foldersGet(system.code, includePcFolders)
    if (!folders.length && !isSteamWanted) {
      if (isPc) warn('No valid PC folders remain for folder-scoped scan; returning empty')
      return []
    }
    const { vantor, steam, wuaToolPath } = this.parts
    const steamOwnedGames = isSteamWanted ? await steamOwnedGamesGet(steam, vantor) : []
    const switchProdKeysPath = system.code === 'SWITCH' ? await switchProdKeysPathGet(vantor) : null
    log(`Launching worker with system=${system.code}, folders=${folders.length}`)
    const result = await this.parts.workerRun({
      system,
      folders,
      steamOwnedGames,
      switchProdKeysPath,
      scanSteamLibrary: !isPc || includeSteamLibraryForPc,
      wuaToolPath,
    })
    if (result.archivesLeftOut) this.parts.warningShow(archivesLeftOutText(result.archivesLeftOut))
    return gamesKeep(system, result)
  }

  /** The library folders that exist on the disk now. */
  private async foldersGet(systemCode: SystemCodeType, includePcFolders: boolean): Promise<UserFolder[]> {
    const isPc = systemCode === 'PC'
    if (isPc && !includePcFolders) {
      log('Skipping PC folder scan (Steam-only)')
      return []
    }
    const folders = foldersOnce(await foldersLoad(this.parts.vantor, systemCode))
    log(`Got ${folders.length} folders from API`)
    if (!folders.length) {
      if (!isPc) log('No folders found, returning empty')
      return []
    }
    await nestedFilesMove(this.parts.vantor, systemCode, folders)
    log(`Validating ${folders.length} folder paths...`)
    const areThere = await Promise.all(folders.map(({ path }) => this.parts.fileSystem.folderExists(path)))
    const missing = folders.filter((_, at) => !areThere[at]).map(({ path }) => path)
    const existing = folders.filter((_, at) => areThere[at])
    if (missing.length) warn(`Skipping ${missing.length} missing folder path(s): ${missing.join(' | ')}`)
    log(`${existing.length} folders exist`)
    if (!existing.length && !isPc) warn(`No valid folders remain for ${systemCode}; returning empty scan`)
    return existing
  }
}

function gamesKeep(system: System, { scannedUserFiles: found, error }: WorkerResult<'systemGamesScan'>) {
  if (error) {
    warn(`Worker reported scan error for ${system.code}: ${error}`)
    // An empty list would look to the player as if the folders held no games.
    if (!found.length) throw new Error(error)
  }
  const isPc = system.code === 'PC'
  if (isPc) log(`PC raw worker output: ${countsText(found)}`)
  const kept = scannedUserFilesKeepValidExtensions(found, system.validExtensions, system.code)
  if (kept.length < found.length)
    warn(
      `Removed ${found.length - kept.length} scanned file(s) with extensions outside system.validExtensions ` +
        'before API sync',
    )
  if (isPc) {
    log(`PC post-filter output: ${countsText(kept)}`)
    if (found.length && !kept.length)
      loggerGet().error(
        '[WorkerScan] PC scan produced records but extension filtering removed all rows before API sync',
      )
  }
  return kept
}

const archivesLeftOutText = (count: number) =>
  `${count} .wua ${count === 1 ? 'archive was' : 'archives were'} left out: Vantor cannot open them on this computer.`

const countsText = (files: ScannedUserFile[]) => [`total=${files.length}`, ...countsOf(files).toReversed()].join(', ')
