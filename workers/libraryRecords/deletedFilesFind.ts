// Finds the records of scanned files that were deleted from disk. With a record, its match and the player's settings
// are lost, so a missing file counts as deleted only while the disk on which it lay is plugged in.
import { dirname } from 'node:path'
import pLimit from 'p-limit'
import { UserFileSourceType } from '../../common/enumerations'
import { isSteamAddress } from '../../common/library/steamGames'
import type { UserFile } from '../../common/records'
import { logger } from '../protocol/logger'
import type { DeletedFilesInput } from '../protocol/WorkerJobs'
import { mameSetCodeOf, mameSetCodesGet } from '../readers/mameSetCodes'
import { folderEntriesRead } from '../scanners/FolderEntry'
import { diskIdReaderCreate } from './diskIdReader'
import { FilePlaces } from './FilePlaces'
import { MOUNT_TABLES, mountPointsAwayGet } from './mountPointsAwayGet'
import { isMissing, pathIsGone } from './pathIsGone'
import { seenDisksLoad, seenDisksSave } from './seenDisks'

const ARCHIVES_AT_ONCE = 50
const SAMPLE_LENGTH = 5

/** Tests replace these to plug disks in and out. */
const THIS_COMPUTER = { diskIdReaderCreate, mountTables: MOUNT_TABLES }

export async function deletedFilesFind(
  { system, folders, userFiles, seenDisksPath }: DeletedFilesInput,
  { diskIdReaderCreate, mountTables } = THIS_COMPUTER,
): Promise<UserFile[]> {
  const files = userFiles.filter(
    ({ source, path }) => source === UserFileSourceType.WORKER_SCAN && path && !isSteamAddress(path),
  )
  const missing = new Set(files.filter(({ path }) => pathIsGone(path)))
  const seenDisks = seenDisksLoad(seenDisksPath)
  // The disks are read after the files, so that a disk that is unplugged in between counts as away.
  const places = new FilePlaces({
    folders,
    seenDisks,
    diskIdGet: diskIdReaderCreate(),
    mountPointsAway: mountPointsAwayGet(mountTables),
    programFolder: dirname(seenDisksPath),
  })
  places.filesRemember(files.filter((file) => !missing.has(file)))
  // A disk may have been plugged in since the first look, so its files are looked for once more.
  const gone = [...missing].filter((file) => places.isThere(file) && pathIsGone(file.path))
  const deleted = system.code === 'MAME' ? await withoutArchivedSets(gone, system.validExtensions) : gone
  for (const file of gone) missing.delete(file)
  if (missing.size) awayFilesLog([...missing])

  const isDeleted = new Set(deleted)
  places.filesRemember(gone.filter((file) => !isDeleted.has(file)))
  for (const { path } of deleted) seenDisks.delete(path)
  seenDisksSave(seenDisksPath, seenDisks)
  return deleted
}

function awayFilesLog(files: UserFile[]) {
  const sample = files.slice(0, SAMPLE_LENGTH).map(({ path }) => path)
  logger.warn(
    `[FilesSync] ${files.length} missing file(s) stay in the library, as their folder or disk is away: ` +
      sample.join(' | '),
  )
}

/**
 * Clones in a merged MAME set have no file of their own. They are deleted only when no archive of their folder holds
 * them.
 */
async function withoutArchivedSets(missing: UserFile[], extensions: string[]): Promise<UserFile[]> {
  const codes = new Map<string, Set<string> | null>()
  for (const folderPath of new Set(missing.map(({ path }) => dirname(path))))
    codes.set(folderPath, await archivedCodesGet(folderPath, extensions))
  return missing.filter(({ path }) => codes.get(dirname(path))?.has(mameSetCodeOf(path)) === false)
}

/** The codes of all sets in the archives of a folder; null when the folder or an archive cannot be read now. */
async function archivedCodesGet(folderPath: string, extensions: string[]): Promise<Set<string> | null> {
  try {
    const entries = await folderEntriesRead(folderPath)
    const archives = entries.filter(({ extension }) => extension !== null && extensions.includes(extension))
    return new Set((await pLimit(ARCHIVES_AT_ONCE).map(archives, ({ path }) => archiveCodesGet(path))).flat())
  } catch (error) {
    if (isMissing(error)) return new Set()
    logger.warn(`[FilesSync] The sets in ${folderPath} stay in the library: ${(error as Error).message}`)
    return null
  }
}

/** A damaged archive counts as the one set that its file name names, as in the scan. */
async function archiveCodesGet(path: string): Promise<string[]> {
  try {
    return await mameSetCodesGet(path)
  } catch (error) {
    if (isMissing(error)) return []
    // An error with a number comes from the file system and says nothing about the archive.
    if ((error as NodeJS.ErrnoException).errno !== undefined) throw error
    return [mameSetCodeOf(path)]
  }
}
