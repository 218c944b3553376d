import { pathExists } from '../../core/files/folders/folderChecks'
import { isDeletable } from '../../core/files/folders/protectedFolders'
import { pathRemove } from '../../core/files/heldPaths'
import { logger } from '../protocol/logger'
import { isWebCore, webCoreOtherPart } from './coreParts'

/** Deletes the folder with everything in it. A missing folder counts as removed. */
export async function emulatorFolderRemove(path: string) {
  if (!isDeletable(path)) throw new Error('Vantor does not delete drives, system folders or the home folder')
  if (await pathExists(path)) await pathRemove(path, { recursive: true })
  else logger.error(`Emulator path does not exist (already removed): ${path}`)
  return {}
}

export async function coreFilesRemove(path: string, os?: string) {
  const paths = isWebCore(os) ? [path, webCoreOtherPart(path)] : [path]
  for (const part of new Set(paths)) await pathRemove(part, { force: true })
  return {}
}
