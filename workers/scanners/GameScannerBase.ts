// Finds the game files of a system: every file in its folders whose extension the system accepts. Systems whose games
// are more than that have a scanner of their own, derived from this one.
import { parse } from 'node:path'
import pLimit from 'p-limit'
import { folderKeyOf } from '../../common/library/libraryFolders'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { hashFile, isRaHashEnabled } from '../readers/romHash'
import { type FolderEntry, folderEntriesGet } from './FolderEntry'

export interface ScannerOptions {
  /** Called after each file, or after each folder in scanners with a folder scan of their own. */
  onProgress?: (current: number, total: number) => void
}

// Hashing reads whole files. More of them at the same time only make a hard disk slower.
export const FILES_AT_ONCE = 12

export class GameScannerBase {
  /** Set by scanners that override `folderGamesScan`: `filesScan` then calls it for one folder after another. */
  protected readonly hasOwnFolderScan: boolean = false
  private readonly libraryFolderKeys: ReadonlySet<string>

  constructor(
    protected readonly system: Pick<System, 'code' | 'validExtensions'>,
    protected readonly folders: readonly Pick<UserFolder, 'id' | 'path'>[],
    protected readonly options: ScannerOptions = {},
  ) {
    this.libraryFolderKeys = new Set(folders.map(({ path }) => folderKeyOf(path)))
  }

  async filesScan(): Promise<ScannedUserFile[]> {
    return this.hasOwnFolderScan ? this.foldersScan() : this.filesOfFoldersScan()
  }

  async folderGamesScan(folder: Pick<UserFolder, 'id' | 'path'>): Promise<ScannedUserFile[]> {
    const entries = await this.folderGamesGet(folder.path)
    return pLimit(FILES_AT_ONCE).map(entries, (entry) => this.userFileToGame(folder, entry))
  }

  /**
   * The game files below a folder, at any depth; those of the folder itself come first. A library folder inside of it
   * is left out: it is scanned by itself.
   */
  async folderGamesGet(folderPath: string): Promise<FolderEntry[]> {
    return this.entriesGamesGet(await this._folderFilesGet(folderPath))
  }

  protected async entriesGamesGet(entries: readonly FolderEntry[]): Promise<FolderEntry[]> {
    const games = entries.filter(
      (entry) => !entry.isDirectory && this.system.validExtensions?.includes(entry.extension ?? ''),
    )
    const below = await Promise.all(
      entries
        .filter(({ isDirectory, path }) => isDirectory && !this.libraryFolderKeys.has(folderKeyOf(path)))
        .map((entry) => this.folderGamesGet(entry.path)),
    )
    return [...games, ...below.flat()]
  }

  _folderFilesGet(folderPath: string): Promise<FolderEntry[]> {
    return folderEntriesGet(folderPath)
  }

  async userFileToGame(folder: Pick<UserFolder, 'id'>, entry: FolderEntry): Promise<ScannedUserFile> {
    return {
      folderId: folder.id,
      path: entry.path,
      systemCode: this.system.code,
      title: entry.title ?? parse(entry.name).name.trim(),
      catalogId: null,
      fileHash: await this.fileHashGet(entry.path),
    }
  }

  /** Takes the tags in brackets off a name. */
  _fileNameClean(name: string): string {
    return name.replace(/[[(].*?[\])]/gs, '').trim()
  }

  /** A name that is nothing but tags is still better than none. */
  protected titleFromName(name: string): string {
    return this._fileNameClean(name) || name
  }

  private async fileHashGet(path: string): Promise<string | null> {
    if (!isRaHashEnabled(this.system.code)) return null
    try {
      return await hashFile(path, this.system.code)
    } catch (error) {
      logger.warn(`[Scanner] Failed to hash: ${path} - ${(error as Error).message}`)
      return null
    }
  }

  private async foldersScan(): Promise<ScannedUserFile[]> {
    const found: ScannedUserFile[] = []
    for (const [at, folder] of this.folders.entries()) {
      for (const file of await this.folderGamesScan(folder)) found.push(file)
      this.options.onProgress?.(at + 1, this.folders.length)
    }
    return found
  }

  // All folders are walked before the first file is read, so that progress has a total.
  private async filesOfFoldersScan(): Promise<ScannedUserFile[]> {
    const tasks: { folder: Pick<UserFolder, 'id' | 'path'>; entry: FolderEntry }[] = []
    for (const folder of this.folders)
      for (const entry of await this.folderGamesGet(folder.path)) tasks.push({ folder, entry })
    let numDone = 0
    return pLimit(FILES_AT_ONCE).map(tasks, async ({ folder, entry }) => {
      const file = await this.userFileToGame(folder, entry)
      this.options.onProgress?.(++numDone, tasks.length)
      return file
    })
  }
}
