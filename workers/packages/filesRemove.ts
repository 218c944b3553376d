import { rm } from 'node:fs/promises'
import { pathExists } from '../../core/files/folders/folderChecks'
import { isDeletable } from '../../core/files/folders/protectedFolders'
import { logger } from '../protocol/logger'
import { isWebCore, webCoreOtherPart } from './coreParts'

// On Windows, a program that has just ended holds its files for a moment.
const RETRIES = { maxRetries: 5, retryDelay: 200 }

/** Deletes the folder with everything in it. A missing folder counts as removed. */
export async function emulatorFolderRemove(path: string) {
  if (!isDeletable(path)) throw new Error('Vantor does not delete drives, system folders or the home folder')
  if (await pathExists(path)) await rm(path, { recursive: true, ...RETRIES })
  else logger.error(`Emulator path does not exist (already removed): ${path}`)
  return {}
}

export async function coreFilesRemove(path: string, os?: string) {
  const paths = isWebCore(os) ? [path, webCoreOtherPart(path)] : [path]
  for (const part of new Set(paths)) await rm(part, { force: true, ...RETRIES })
  return {}
}
