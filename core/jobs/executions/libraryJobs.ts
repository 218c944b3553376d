// The jobs that keep the library in step with the disk. Whatever the service refuses fails its job.
import { type SystemCodeType, UserFileSourceType } from '../../../common/enumerations'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { loggerGet } from '../../system/LoggerApi'
import {
  type GamesScanParts,
  type JobExecution,
  type JobServices,
  type JobWorkers,
  jobLog,
  type QueuedJob,
} from './JobExecution'

export const systemGamesScan: JobExecution = async (job, services) => {
  const systemCode = systemCodeOf(job)
  jobLog(job, ` START: systemCode=${systemCode}`)
  const scannedCount = await gamesScanAndStore(job, services)
  const prunedCount = await missingFilesPrune(systemCode, services.workers)
  jobLog(job, `: pruned ${prunedCount} missing file(s)`)
  jobLog(job, ' COMPLETE')
  return { numRecordsAffected: scannedCount + prunedCount }
}

async function gamesScanAndStore(job: QueuedJob, { vantor, workers }: JobServices): Promise<number> {
  const systemCode = systemCodeOf(job)
  const { scannedUserFiles } = await workers.systemGamesScan(systemCode, scanPartsOf(job))
  jobLog(job, `: worker returned ${scannedUserFiles.length} files`)
  serviceAnswerOrThrow(await vantor.userFilesCreate(systemCode, UserFileSourceType.WORKER_SCAN, scannedUserFiles))
  jobLog(job, ': userFilesCreate completed')
  await workers.removedFilesReturn(systemCode)
  return scannedUserFiles.length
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

/** A missing file may have moved. A scan finds it before its record is deleted. */
export const userFilesSyncDeletedBySystem: JobExecution = async (job, services) => {
  const systemCode = systemCodeOf(job)
  const hasGoneFiles = await services.workers.hasGoneFiles(systemCode)
  if (hasGoneFiles) await gamesScanAndStore(job, services)
  const numRecordsAffected = await services.workers.userFilesSyncDeletedBySystem(systemCode)
  if (hasGoneFiles) await newFilesMatch(job, services)
  return { numRecordsAffected }
}

/** Never fails, since the job's own work is done by now. Files that are not matched here wait for the next match. */
async function newFilesMatch(job: QueuedJob, services: JobServices) {
  try {
    await systemGamesMatch(job, services)
  } catch (error) {
    loggerGet().warn(`[JobExecute] ${job.type}: new files are not matched: ${(error as Error).message}`)
  }
}

export const userFilesDeleteUnsupportedBySystem: JobExecution = async (job, { workers }) => ({
  numRecordsAffected: await workers.userFilesDeleteUnsupportedBySystem(systemCodeOf(job)),
})

export const folderRemove: JobExecution = async (job, services) => {
  const { systemCode } = job
  const { vantor, workers } = services
  const folderId = job.options.folderId!
  // Files that have moved into another library folder keep their records.
  const hasGoneFiles = systemCode !== null && (await workers.hasGoneFiles(systemCode, folderId))
  if (hasGoneFiles) await systemGamesScan(job, services)
  if (systemCode) await workers.folderFilesHandOver(systemCode, folderId)
  serviceAnswerOrThrow(await vantor.userFolderDelete(folderId))
  if (hasGoneFiles) await newFilesMatch(job, services)
}

function systemCodeOf({ id, systemCode }: QueuedJob): SystemCodeType {
  if (!systemCode) throw new Error(`${id} names no system`)
  return systemCode
}

export const userFileSavesScan: JobExecution = async (_job, { workers }) => {
  const { fileMatches, emulatorMatches } = await workers.userFileSavesScan()
  return { numRecordsAffected: fileMatches + emulatorMatches }
}
