// Library folders of one system can lie inside each other. When one comes or goes, the records of the files in it change
// over to the folder that they belong to now. They keep their matches and the player's settings.
import type { SystemCodeType } from '../../../common/enumerations'
import { folderKeyOf, innermostFolderFinder } from '../../../common/library/libraryFolders'
import { STEAM_FOLDER_ID } from '../../../common/library/steamGames'
import type { Id, UserFile, UserFolder } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'
import { userFilesOf } from './libraryLoad'

/** One folder can be listed twice, written in two ways. */
export const foldersOnce = (folders: readonly UserFolder[]): UserFolder[] =>
  folders.filter(({ path }, at) => folders.findIndex((other) => folderKeyOf(other.path) === folderKeyOf(path)) === at)

/** Asks for the files only when one of the folders lies inside another. `leavingId` is a folder that is being removed. */
export async function nestedFilesMove(
  vantor: Pick<VantorApi, 'userFilesForSyncGet' | 'userFilesUpdate'>,
  systemCode: SystemCodeType,
  folders: readonly UserFolder[],
  leavingId?: Id,
) {
  const folderAroundGet = innermostFolderFinder(folders.filter(({ id }) => id !== leavingId))
  if (!folders.some(({ path }) => folderAroundGet(path))) return
  const files = userFilesOf(await vantor.userFilesForSyncGet({ systemCode }))
  const keyOf = ({ folderId, path }: Pick<UserFile, 'folderId' | 'path'>) => `${folderId}\n${path}`
  const known = new Set(files.map(keyOf))
  const moved = files.flatMap(({ id, folderId, path }) => {
    const around = folderId === STEAM_FOLDER_ID ? undefined : folderAroundGet(path)
    const isMisplaced = around && around.id !== folderId && !known.has(keyOf({ folderId: around.id, path }))
    return isMisplaced ? { id, folderId: around.id } : []
  })
  if (!moved.length) return
  loggerGet().info(
    `[WorkerScan] ${moved.length} file(s) of ${systemCode} change over to the innermost folder around them`,
  )
  serviceAnswerOrThrow(await vantor.userFilesUpdate(systemCode, moved))
}
