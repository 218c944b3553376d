import { pathExists } from '../../core/files/folders/folderChecks'
import { isDeletable } from '../../core/files/folders/protectedFolders'
import { pathRemove } from '../../core/files/heldPaths'
import { InstalledFiles } from '../../core/install/InstalledFiles'
import { logger } from '../protocol/logger'
import type { CoreRemoveInput } from '../protocol/WorkerJobs'
import { isWebCore, webCoreOtherPart } from './coreParts'

/** Deletes the folder with everything in it. A missing folder counts as removed. */
export async function emulatorFolderRemove(path: string) {
  if (!isDeletable(path)) throw new Error('Vantor does not delete drives, system folders or the home folder')
  if (await pathExists(path)) await pathRemove(path, { recursive: true })
  else logger.error(`Emulator path does not exist (already removed): ${path}`)
  return {}
}

/** Deletes what Vantor has installed. Another file at the path may be the player's own. */
export async function coreFilesRemove({ corePath, coreOs, userDataFolder }: CoreRemoveInput) {
  const installed = new InstalledFiles(userDataFolder)
  let isForeign = false
  for (const part of new Set(isWebCore(coreOs) ? [corePath, webCoreOtherPart(corePath)] : [corePath])) {
    if (await installed.has(part)) {
      await pathRemove(part, { force: true })
      installed.forget(part)
    } else if (await pathExists(part)) isForeign = true
  }
  return { isForeign }
}
