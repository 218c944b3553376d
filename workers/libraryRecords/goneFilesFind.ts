// Finds the files that have left their path for certain: the disk on which they were last seen is there, without them.
import { dirname } from 'node:path'
import type { Id } from '../../common/records'
import type { GoneFilesInput } from '../protocol/WorkerJobs'
import { diskIdReaderCreate } from './diskIdReader'
import { nearestFolderFinder } from './nearestFolderFinder'
import { pathIsGone, renamedPathGet } from './pathIsGone'
import { seenDisksLoad } from './seenDisks'
import { withoutArchivedSets } from './withoutArchivedSets'

/** A file whose disk was never noted is not answered, nor one whose disk is away. Tests plug disks in and out. */
export async function goneFilesFind(
  { system, files, foldersFound, seenDisksPath }: GoneFilesInput,
  diskIdReaderCreateHere = diskIdReaderCreate,
): Promise<Id[]> {
  const hasLeft = ({ path, isReplaced }: GoneFilesInput['files'][number]) =>
    isReplaced || pathIsGone(path) || renamedPathGet(path) !== null
  const missing = files.filter(hasLeft)
  if (!missing.length) return []
  const seenDisks = seenDisksLoad(seenDisksPath)
  // The disks are read after the files, so that a disk that is unplugged in between counts as away.
  const diskIdGet = diskIdReaderCreateHere()
  const nearestFolderGet = nearestFolderFinder()
  const disksFound = new Set(foldersFound.map(diskIdGet))
  const isDiskThere = (path: string) => {
    const disk = seenDisks.get(path)
    return disk !== undefined && (disksFound.has(disk) || diskIdGet(nearestFolderGet(dirname(path))) === disk)
  }
  // A disk may have been plugged in since the first look.
  const gone = missing.filter((file) => isDiskThere(file.path) && hasLeft(file))
  return (await withoutArchivedSets(gone, system)).map(({ id }) => id)
}
