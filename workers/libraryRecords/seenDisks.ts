// Remembers, from one look at the library to the next, on which disk each file was last seen.
import { readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { fileReplace } from '../../core/files/fileReplace'
import { logger } from '../protocol/logger'

/** The id of the disk for each path. */
export type SeenDisks = Map<string, string>

/** As stored: for each disk its folders, each with the names of the files in it. */
type Stored = Record<string, Record<string, string[]>>

export function seenDisksLoad(storePath: string): SeenDisks {
  const disks: SeenDisks = new Map()
  try {
    const stored = JSON.parse(readFileSync(storePath, 'utf8')) as Stored
    for (const [disk, folders] of Object.entries(stored))
      for (const [folder, names] of Object.entries(folders))
        for (const name of names) disks.set(join(folder, name), disk)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT')
      logger.warn(`[FilesSync] ${storePath} cannot be read: ${(error as Error).message}`)
  }
  return disks
}

/** A failure costs little: what was stored before still holds. */
export function seenDisksSave(storePath: string, disks: SeenDisks) {
  const stored: Stored = {}
  for (const [path, disk] of disks) {
    stored[disk] ??= {}
    const folders = stored[disk]
    folders[dirname(path)] ??= []
    folders[dirname(path)]!.push(basename(path))
  }
  try {
    fileReplace(storePath, JSON.stringify(stored))
  } catch (error) {
    logger.warn(`[FilesSync] ${storePath} cannot be written: ${(error as Error).message}`)
  }
}
