import { dirname } from 'node:path'
import pLimit from 'p-limit'
import type { System, UserFile } from '../../common/records'
import { logger } from '../protocol/logger'
import { mameSetCodeOf, mameSetCodesGet } from '../readers/mameSetCodes'
import { folderEntriesRead } from '../scanners/FolderEntry'
import { isMissing } from './pathIsGone'

const ARCHIVES_AT_ONCE = 50

/**
 * Clones in a merged MAME set have no file of their own. They are deleted only when no archive of their folder holds
 * them.
 */
export async function withoutArchivedSets<File extends Pick<UserFile, 'path'>>(
  missing: File[],
  { code, validExtensions }: Pick<System, 'code' | 'validExtensions'>,
): Promise<File[]> {
  if (code !== 'MAME') return missing
  const codes = new Map<string, Set<string> | null>()
  for (const folderPath of new Set(missing.map(({ path }) => dirname(path))))
    codes.set(folderPath, await archivedCodesGet(folderPath, validExtensions))
  return missing.filter(({ path }) => codes.get(dirname(path))?.has(mameSetCodeOf(path)) === false)
}

/** The codes of all sets in the archives of a folder; null when the folder or an archive cannot be read now. */
async function archivedCodesGet(folderPath: string, extensions: string[]): Promise<Set<string> | null> {
  try {
    const entries = await folderEntriesRead(folderPath)
    const archives = entries.filter(({ extension }) => extension !== null && extensions.includes(extension))
    return new Set((await pLimit(ARCHIVES_AT_ONCE).map(archives, ({ path }) => archiveCodesGet(path))).flat())
  } catch (error) {
    if (isMissing(error)) return new Set()
    logger.warn(`[FilesSync] The sets in ${folderPath} stay in the library: ${(error as Error).message}`)
    return null
  }
}

/** A damaged archive counts as the one set that its file name names, as in the scan. */
async function archiveCodesGet(path: string): Promise<string[]> {
  try {
    return await mameSetCodesGet(path)
  } catch (error) {
    if (isMissing(error)) return []
    // An error with a number comes from the file system and says nothing about the archive.
    if ((error as NodeJS.ErrnoException).errno !== undefined) throw error
    return [mameSetCodeOf(path)]
  }
}
