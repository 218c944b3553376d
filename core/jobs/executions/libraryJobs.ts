// The jobs that keep the library in step with the disk. Whatever the service refuses fails its job.
import { type SystemCodeType, UserFileSourceType } from '../../../common/enumerations'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { loggerGet } from '../../system/LoggerApi'
import { type GamesScanParts, type JobExecution, type JobWorkers, jobLog, type QueuedJob } from './JobExecution'

export const systemGamesScan: JobExecution = async (job, { vantor, workers }) => {
  const systemCode = systemCodeOf(job)
  jobLog(job, ` START: systemCode=${systemCode}`)
  const { scannedUserFiles } = await workers.systemGamesScan(systemCode, scanPartsOf(job))
  jobLog(job, `: worker returned ${scannedUserFiles.length} files`)
  serviceAnswerOrThrow(await vantor.userFilesCreate(systemCode, UserFileSourceType.WORKER_SCAN, scannedUserFiles))
  jobLog(job, ': userFilesCreate completed')
  const prunedCount = await missingFilesPrune(systemCode, workers)
  jobLog(job, `: pruned ${prunedCount} missing file(s)`)
  jobLog(job, ' COMPLETE')
  return { numRecordsAffected: scannedUserFiles.length + prunedCount }
}

// A scan covers all folders of its system, whichever of them has asked for it. Only PC games have two sources.
function scanPartsOf({ systemCode, options }: QueuedJob): GamesScanParts {
  const { pcScanMode, folderId } = options
  if (systemCode !== 'PC') return { includeSteamLibraryForPc: true, includePcFolders: true }
  return {
    includeSteamLibraryForPc: pcScanMode === 'steam' || (pcScanMode !== 'folders' && !folderId),
    includePcFolders: pcScanMode !== 'steam',
  }
}

// The files that were found are stored by now; the next scan prunes again.
async function missingFilesPrune(systemCode: SystemCodeType, workers: JobWorkers): Promise<number> {
  try {
    return await workers.userFilesSyncDeletedBySystem(systemCode)
  } catch (error) {
    loggerGet().warn(`[JobExecute] SYSTEM_GAMES_SCAN: prune failed: ${(error as Error).message}`)
    return 0
  }
}

export const systemGamesMatch: JobExecution = async (job, { vantor, workers }) => {
  const systemCode = systemCodeOf(job)
  jobLog(job, ` START: systemCode=${systemCode}`)
  const { userFiles, userGames } = await workers.systemGamesMatch(systemCode)
  jobLog(job, `: worker returned ${userFiles.length} files, ${userGames.length} games`)
  // User games are stored first: if this failed after the files, the files would count as matched and their games would
  // never be created.
  serviceAnswerOrThrow(await vantor.userGamesCreate(systemCode, userGames))
  serviceAnswerOrThrow(await vantor.userFilesUpdate(systemCode, userFiles))
  jobLog(job, ' COMPLETE')
  return { numRecordsAffected: userFiles.length + userGames.length }
}

export const userFilesSyncDeletedBySystem: JobExecution = async (job, { workers }) => ({
  numRecordsAffected: await workers.userFilesSyncDeletedBySystem(systemCodeOf(job)),
})

export const userFilesDeleteUnsupportedBySystem: JobExecution = async (job, { workers }) => ({
  numRecordsAffected: await workers.userFilesDeleteUnsupportedBySystem(systemCodeOf(job)),
})

export const folderRemove: JobExecution = async ({ systemCode, options }, { vantor, workers }) => {
  if (systemCode) await workers.folderFilesHandOver(systemCode, options.folderId!)
  serviceAnswerOrThrow(await vantor.userFolderDelete(options.folderId!))
}

function systemCodeOf({ id, systemCode }: QueuedJob): SystemCodeType {
  if (!systemCode) throw new Error(`${id} names no system`)
  return systemCode
}

export const userFileSavesScan: JobExecution = async (_job, { workers }) => {
  const { fileMatches, emulatorMatches } = await workers.userFileSavesScan()
  return { numRecordsAffected: fileMatches + emulatorMatches }
}
