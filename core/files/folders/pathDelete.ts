import type { FileResult } from '../../../common/channel/fileSystem'
import { loggerGet } from '../../system/LoggerApi'
import { pathRemove } from '../heldPaths'
import { pathExists } from './folderChecks'
import { isDeletable } from './protectedFolders'

/** Deletes the folder with everything in it. */
export async function folderDelete(path: string): Promise<FileResult> {
  return pathDelete(path, 'folder', async () => {
    if (!isDeletable(path)) throw new Error('Vantor does not delete drives, system folders or the home folder')
    await pathRemove(path, { recursive: true })
  })
}

export async function fileDelete(path: string): Promise<FileResult> {
  return pathDelete(path, 'file', () => pathRemove(path))
}

/** What is gone already counts as deleted. */
async function pathDelete(path: string, kind: 'file' | 'folder', remove: () => Promise<void>): Promise<FileResult> {
  if (!(await pathExists(path))) {
    loggerGet().error(`${kind === 'file' ? 'File' : 'Folder'} does not exist: ${path}`)
    return { success: true }
  }
  try {
    await remove()
    return { success: true }
  } catch (error) {
    const { message } = error as Error
    loggerGet().error(`Error deleting ${kind} ${path}: ${message}`)
    return { success: false, error: message }
  }
}
