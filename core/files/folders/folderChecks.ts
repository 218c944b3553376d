import { constants } from 'node:fs'
import { access, opendir, stat } from 'node:fs/promises'
import type { FolderAccess } from '../../../common/channel/fileSystem'
import { loggerGet } from '../../system/LoggerApi'
import { isRootPath, isSystemFolder } from './protectedFolders'

export async function pathExists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  )
}

export async function folderAccessCheck(path: string, needsWrite = false): Promise<FolderAccess> {
  if (!(await pathExists(path))) return { accessible: false, error: 'Folder does not exist' }
  try {
    if (!(await stat(path)).isDirectory()) return { accessible: false, error: 'Path is not a directory' }
    await access(path, needsWrite ? constants.R_OK | constants.W_OK : constants.R_OK)
    // `access` also succeeds for a network folder whose server is gone, so the first entry is read.
    const folder = await opendir(path)
    await folder.read().finally(() => folder.close())
    return { accessible: true }
  } catch (error) {
    loggerGet().warn(`Folder access denied: ${path} - ${(error as Error).message}`)
    const wanted = needsWrite ? 'read and write access' : 'read access'
    return {
      accessible: false,
      error: `The folder or its symlink target is unavailable or does not allow ${wanted}`,
    }
  }
}

export async function folderValidateForLibrary(path: string): Promise<{ valid: boolean; error?: string }> {
  if (isRootPath(path)) return { valid: false, error: 'Cannot add a drive root as a library folder' }
  if (isSystemFolder(path)) return { valid: false, error: 'Cannot add a system folder as a library folder' }
  const { accessible, error } = await folderAccessCheck(path)
  return accessible ? { valid: true } : { valid: false, error: error || 'Cannot access this folder' }
}
