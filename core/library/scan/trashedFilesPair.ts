// Versions before the first release scanned the trash, too. There a deleted game counted as moved, and the better dump in its
// place began anew. Now its record goes back to that place, and the game goes on.
import { basename } from 'node:path'
import { isTrashed } from '../../../common/library/isTrashed'
import type { ScannedUserFile, UserFile } from '../../../common/records'
import type { MovedFile } from './movedFilesPair'

export function trashedFilesPair(known: readonly UserFile[], found: readonly ScannedUserFile[]): MovedFile[] {
  const foundPaths = new Set(found.map(({ path }) => path))
  const trashed = known.filter(({ path, fileHash }) => fileHash && isTrashed(path, '') && !foundPaths.has(path))
  return trashed.flatMap(({ id, path, folderId, fileHash }) => {
    const isNamesake = (file: Pick<UserFile, 'path' | 'folderId'>) =>
      file.folderId === folderId && basename(file.path) === basename(path)
    const [place, ...others] = found.filter(isNamesake)
    const isReplaced = place && !others.length && place.fileHash && place.fileHash !== fileHash
    return isReplaced && trashed.filter(isNamesake).length === 1 ? { id, folderId, path: place.path } : []
  })
}
