// Finds the records of scanned files that were deleted from disk. With a record, its match and the player's settings
// are lost, so a missing file counts as deleted only while the disk on which it lay is plugged in.
import { dirname } from 'node:path'
import { UserFileSourceType } from '../../common/enumerations'
import { isTrashed } from '../../common/library/isTrashed'
import { isSteamAddress } from '../../common/library/steamGames'
import type { UserFile } from '../../common/records'
import { logger } from '../protocol/logger'
import type { DeletedFilesInput } from '../protocol/WorkerJobs'
import { diskIdReaderCreate } from './diskIdReader'
import { FilePlaces } from './FilePlaces'
import { MOUNT_TABLES, mountPointsAwayGet } from './mountPointsAwayGet'
import { pathIsGone, renamedPathGet } from './pathIsGone'
import { seenDisksLoad, seenDisksSave } from './seenDisks'
import { withoutArchivedSets } from './withoutArchivedSets'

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
  const recordedPaths = new Set(userFiles.map(({ path }) => path))
  const namesakes = namesakesFind(recordedPaths)
  // A file that has changed only its letter case keeps this record until a scan has given it the new name.
  const isRenamed = (path: string) => namesakes.has(path.toLowerCase()) && recordedPaths.has(renamedPathGet(path) ?? '')
  const libraryFolders = new Map(folders.map(({ id, path }) => [id, path]))
  // Versions before the first release scanned the trash, too.
  const isInTrash = ({ folderId, path }: UserFile) => isTrashed(path, libraryFolders.get(folderId) ?? path)
  const isGone = (file: UserFile) => pathIsGone(file.path) || isRenamed(file.path) || isInTrash(file)
  const missing = new Set(files.filter(isGone))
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
  const gone = [...missing].filter((file) => places.isThere(file) && isGone(file))
  const deleted = await withoutArchivedSets(gone, system)
  for (const file of gone) missing.delete(file)
  if (missing.size) awayFilesLog([...missing])

  const isDeleted = new Set(deleted)
  places.filesRemember(gone.filter((file) => !isDeleted.has(file)))
  for (const { path } of deleted) seenDisks.delete(path)
  seenDisksSave(seenDisksPath, seenDisks)
  return deleted
}

/** Paths in lower case that several records have. Asking a network drive for the real name of every file takes long. */
function namesakesFind(paths: Iterable<string>): Set<string> {
  const [known, namesakes] = [new Set<string>(), new Set<string>()]
  for (const path of paths) {
    const key = path.toLowerCase()
    if (known.has(key)) namesakes.add(key)
    known.add(key)
  }
  return namesakes
}

function awayFilesLog(files: UserFile[]) {
  const sample = files.slice(0, SAMPLE_LENGTH).map(({ path }) => path)
  logger.warn(
    `[FilesSync] ${files.length} missing file(s) stay in the library, as their folder or disk is away: ` +
      sample.join(' | '),
  )
}
