// Which records of scanned files stand for nothing any more. A record takes its match and the player's settings with
// it, so only what was surely deleted counts, and never what lies on a disk that is away.
import { lstatSync, readdirSync, statSync } from 'node:fs'
import { dirname, sep } from 'node:path'
import pLimit from 'p-limit'
import { UserFileSourceType } from '../../common/enumerations'
import { isSteamAddress, STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { UserFile } from '../../common/records'
import { logger } from '../protocol/logger'
import type { DeletedFilesInput } from '../protocol/WorkerJobs'
import { mameSetCodeOf, mameSetCodesGet } from '../readers/mameSetCodes'
import { folderEntriesRead } from '../scanners/FolderEntry'
import { MOUNT_TABLES, mountPointsAwayGet } from './mountPointsAwayGet'

const ARCHIVES_AT_ONCE = 50

export async function deletedFilesFind(
  { system, folders, userFiles }: DeletedFilesInput,
  mountTables = MOUNT_TABLES,
): Promise<UserFile[]> {
  const missing = userFiles.filter(
    ({ source, path }) =>
      source === UserFileSourceType.WORKER_SCAN && path && !isSteamAddress(path) && pathIsGone(path),
  )
  // Asked after the files: a disk that was unplugged meanwhile is away by now. One that came back has its files again.
  const deleted = withoutAwayFolders(missing, folders, mountPointsAwayGet(mountTables)).filter(({ path }) =>
    pathIsGone(path),
  )
  return system.code === 'MAME' ? withoutArchivedSets(deleted, system.validExtensions) : deleted
}

/** A link whose target is away is still there, as it is for the scan. So is what may not be looked at. */
function pathIsGone(path: string): boolean {
  try {
    lstatSync(path)
    return false
  } catch (error) {
    return isMissing(error)
  }
}

function withoutAwayFolders(
  missing: UserFile[],
  folders: DeletedFilesInput['folders'],
  mountPointsAway: string[],
): UserFile[] {
  const folderPaths = new Map(folders.map(({ id, path }) => [id, path]))
  // Steam keeps a game in steamapps/common of one of its libraries.
  const folderOf = ({ folderId, path }: UserFile) =>
    mountPointsAway.find((mountPoint) => path.startsWith(mountPoint + sep)) ??
    (folderId === STEAM_FOLDER_ID ? dirname(dirname(path)) : folderPaths.get(folderId))
  const isFolderAway = (path?: string) => !path || mountPointsAway.includes(path) || isAway(path)
  const away = new Set([...new Set(missing.map(folderOf))].filter(isFolderAway))
  const deleted = missing.filter((file) => !away.has(folderOf(file)))
  if (away.size)
    logger.warn(
      `[FilesSync] ${missing.length - deleted.length} missing file(s) stay in the library, ` +
        `as their folder is away: ${[...away].join(' | ')}`,
    )
  return deleted
}

/**
 * An empty folder is what is left where a disk was mounted, unless something was taken out of it since it was made: then
 * the player has emptied it.
 */
function isAway(folderPath: string): boolean {
  try {
    if (readdirSync(folderPath).length) return false
    const { birthtimeMs, mtimeMs } = statSync(folderPath)
    // Some file systems do not know when a folder was made, and say 0.
    return birthtimeMs === 0 || mtimeMs <= birthtimeMs
  } catch {
    return true
  }
}

/** The clones in a merged set have no file of their own: they go when no archive of their folder holds them. */
async function withoutArchivedSets(missing: UserFile[], extensions: string[]): Promise<UserFile[]> {
  const codes = new Map<string, Set<string> | null>()
  for (const folderPath of new Set(missing.map(({ path }) => dirname(path))))
    codes.set(folderPath, await archivedCodesGet(folderPath, extensions))
  return missing.filter(({ path }) => codes.get(dirname(path))?.has(mameSetCodeOf(path)) === false)
}

/** Null when that cannot be told now. */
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

/** A damaged archive stands for the set after which it is called, as in the scan. */
async function archiveCodesGet(path: string): Promise<string[]> {
  try {
    return await mameSetCodesGet(path)
  } catch (error) {
    if (isMissing(error)) return []
    // The disk or the system refused: the archive itself may be sound.
    if ((error as NodeJS.ErrnoException).errno !== undefined) throw error
    return [mameSetCodeOf(path)]
  }
}

const isMissing = (error: unknown) => ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')
