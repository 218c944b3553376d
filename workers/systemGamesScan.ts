// The scan job: finds the games in the library folders of one system, and returns their records.
import type { SystemCodeType } from '../common/enumerations'
import { isSteamAddress } from '../common/library/steamGames'
import type { ScannedUserFile } from '../common/records'
import { logger } from './protocol/logger'
import { type ProgressSend, progressSenderCreate } from './protocol/progressSender'
import type { SystemGamesScanInput } from './protocol/WorkerJobs'
import { workerStart } from './protocol/workerStart'
import { GameScannerBase } from './scanners/GameScannerBase'
import { GameScannerMame } from './scanners/GameScannerMame'
import { GameScannerPc } from './scanners/GameScannerPc'
import { GameScannerPs3 } from './scanners/GameScannerPs3'
import { GameScannerPsVita } from './scanners/GameScannerPsVita'
import { GameScannerSteam } from './scanners/GameScannerSteam'
import { GameScannerSwitch } from './scanners/GameScannerSwitch'
import { GameScannerWii } from './scanners/GameScannerWii'
import { GameScannerWiiU } from './scanners/GameScannerWiiU'

/**
 * What the job needs of a scanner. archivesLeftOut is optional because most scanners have no such
 * count.
 */
type ScannerCreate = (
  input: SystemGamesScanInput,
  onProgress: ProgressSend,
) => { filesScan(): Promise<ScannedUserFile[]>; archivesLeftOut?: number }

/** Systems whose games cannot be found by file extension alone. PC games come from two scanners. */
const scanners: Partial<Record<SystemCodeType, ScannerCreate>> = {
  // The one scanner in this table that gets onProgress. For the others the job sends just its 0 at
  // the start and 100 at the end.
  MAME: ({ system, folders }, onProgress) => new GameScannerMame(system, folders, { onProgress }),
  PS3: ({ system, folders }) => new GameScannerPs3(system, folders),
  PSVITA: ({ system, folders }) => new GameScannerPsVita(system, folders),
  // Without a path from the input the reader looks for the key file in the usual places.
  SWITCH: ({ system, folders, switchProdKeysPath }) =>
    new GameScannerSwitch(system, folders, { prodKeysPath: switchProdKeysPath }),
  WII: ({ system, folders }) => new GameScannerWii(system, folders),
  WIIU: ({ system, folders, wuaToolPath }) => new GameScannerWiiU(system, folders, { wuaToolPath }),
}

const log = (message: string) => logger.info(`[ScanWorker] ${message}`)
/**
 * Anything can be thrown, not just an Error, and the result needs a string.
 */
const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/**
 * Scans for every system but PC. A system without an entry in scanners goes to GameScannerBase,
 * which finds games by file extension.
 */
async function gamesScan(input: SystemGamesScanInput, onProgress: ProgressSend) {
  const { system, folders } = input
  const scannerCreate = scanners[system.code]
  log(`Using ${scannerCreate ? system.code : 'base'} scanner`)
  const scanner: ReturnType<ScannerCreate> =
    scannerCreate?.(input, onProgress) ?? new GameScannerBase(system, folders, { onProgress })
  const files = await scanner.filesScan()
  if (system.code === 'MAME') log(`MAME scan complete: ${files.length} files found`)
  // The count is undefined for scanners that do not keep one.
  return { scannedUserFiles: files, archivesLeftOut: scanner.archivesLeftOut }
}

/**
 * Runs the two PC scans one after the other and puts the games from folders before those from
 * Steam. An error in either goes up to systemGamesScan, and then the records of both are lost.
 */
async function pcGamesScan(input: SystemGamesScanInput, onProgress: ProgressSend) {
  log(`Using PC scanner, folders count: ${input.folders.length}`)
  log(`PC worker input steamOwnedGames count: ${input.steamOwnedGames?.length ?? 0}`)
  const files = [...(await pcFoldersScan(input, onProgress)), ...(await steamScan(input, onProgress))]
  log(`PC scan complete: ${files.length} total files found`)
  return { scannedUserFiles: files }
}

async function pcFoldersScan({ system, folders }: SystemGamesScanInput, onProgress: ProgressSend) {
  // Having no folders is normal for PC, since the games may all come from Steam.
  if (!folders.length) {
    log('No PC folders to scan')
    return []
  }
  log(`Scanning ${folders.length} PC folders...`)
  const files = await new GameScannerPc(system, folders, { onProgress }).filesScan()
  log(`PC folder scan complete: ${files.length} games found`)
  return files
}

async function steamScan(input: SystemGamesScanInput, onProgress: ProgressSend) {
  // The Steam scan runs unless the input says false, so a job that leaves the flag out includes
  // it.
  const { system, steamOwnedGames = [], scanSteamLibrary = true } = input
  if (!scanSteamLibrary) {
    log('Skipping Steam scan (folder-scoped PC scan)')
    return []
  }
  log('Starting Steam scan...')
  const games = await new GameScannerSteam(system, { onProgress, steamOwnedGames }).filesScan()
  // Both counts serve the log line alone and do not change which games are returned.
  const numOfAddresses = games.filter(({ path }) => isSteamAddress(path)).length
  const numWithoutDot = games.filter(({ path }) => !path.includes('.')).length
  log(`Steam scan returned ${games.length} games (steamScheme=${numOfAddresses}, noDotInPath=${numWithoutDot})`)
  return games
}

/**
 * Sends progress around the scan and turns a failure into a result with an error. Code before the
 * try is not covered by its catch, such as reading folders.length for the log.
 */
async function systemGamesScan(input: SystemGamesScanInput) {
  const { system, folders, steamOwnedGames = [], switchProdKeysPath, scanSteamLibrary = true } = input
  const progressSend = progressSenderCreate('systemGamesScan', 'scanning')
  log(
    `START: system=${system.code}, folders=${folders.length}, steamOwnedGames=${steamOwnedGames.length}, ` +
      `switchProdKeysPath=${switchProdKeysPath || 'none'}, scanSteamLibrary=${scanSteamLibrary}`,
  )
  progressSend(0, 100, true)
  log('Sent initial 0% progress')
  try {
    // PC has no entry in scanners, so gamesScan would treat it as a plain system and leave out
    // Steam.
    const scan = system.code === 'PC' ? pcGamesScan : gamesScan
    const result = await scan(input, progressSend)
    progressSend(100, 100, true)
    log(`COMPLETE: ${result.scannedUserFiles.length} total files found`)
    return result
  } catch (error) {
    logger.error(`[ScanWorker] ERROR: ${messageOf(error)}`)
    // Progress reaches 100 after a failure too, so whoever follows it sees the job end. The
    // failure itself is told by the error in the result.
    progressSend(100, 100, true)
    return { scannedUserFiles: [], error: messageOf(error) }
  }
}

// The outer catch takes what fails before the inner try, for example when folders is null. In that
// case the job still answers with a result, but no final 100 is sent.
void workerStart('systemGamesScan', async (input) => {
  try {
    // The await is what brings a rejection into this catch.
    return await systemGamesScan(input)
  } catch (error) {
    logger.error(`[ScanWorker] Unhandled error: ${messageOf(error)}`)
    return { scannedUserFiles: [], error: messageOf(error) }
  }
})
