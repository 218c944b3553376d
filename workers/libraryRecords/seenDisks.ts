// Stores on which disk each file was last seen, for the next search for deleted files.
import { readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { fileReplace } from '../../core/files/fileReplace'
import { logger } from '../protocol/logger'

/** The id of the disk for each path. */
export type SeenDisks = Map<string, string>

/** The stored form: for each disk its folders, and for each folder the names of its files. */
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

/** A failed write is only logged: the disks that were stored before still hold. */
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
