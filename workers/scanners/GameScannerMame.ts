// Finds MAME games: every set in every archive is one, the clones inside a merged set, too. A clone's record names the
// file that the clone would have on its own, because MAME is told to start a set by that name.
import { dirname, join } from 'node:path'
import pLimit from 'p-limit'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { mameSetCodeOf, mameSetCodesGet } from '../readers/mameSetCodes'
import type { FolderEntry } from './FolderEntry'
import { GameScannerBase, type ScannerOptions } from './GameScannerBase'

const ARCHIVES_AT_ONCE = 50

const log = (message: string) => logger.info(`[MameScanner] ${message}`)

export class GameScannerMame extends GameScannerBase {
  private readonly onProgress: (current: number, total: number) => void

  constructor(
    system: Pick<System, 'code' | 'validExtensions'>,
    folders: readonly Pick<UserFolder, 'id' | 'path'>[],
    { onProgress = () => {} }: ScannerOptions = {},
  ) {
    super(system, folders)
    this.onProgress = onProgress
  }

  override async filesScan(): Promise<ScannedUserFile[]> {
    log(`filesScan START: ${this.folders.length} folders to scan`)
    const found: ScannedUserFile[] = []
    for (const folder of this.folders) {
      log(`Scanning folder: ${folder.path}`)
      const files = await this.folderGamesScan(folder)
      log(`Folder ${folder.path}: ${files.length} files found`)
      for (const file of files) found.push(file)
    }
    log(`filesScan COMPLETE: ${found.length} total files`)
    return found
  }

  override async folderGamesScan(folder: Pick<UserFolder, 'id' | 'path'>): Promise<ScannedUserFile[]> {
    log(`folderGamesScan START: ${folder.path}`)
    this.onProgress(0, 1)
    log('Getting zip files from folder...')
    const archives = await this.folderGamesGet(folder.path)
    log(`Found ${archives.length} zip files`)
    if (!archives.length) {
      log('No zip files found, returning empty')
      return []
    }
    log(`Sending initial progress: 0/${archives.length}`)
    this.onProgress(0, archives.length)
    log('Processing zip files...')
    let numDone = 0
    const files = await pLimit(ARCHIVES_AT_ONCE).map(archives, async (archive) => {
      const sets = await this.processZipFile(folder, archive)
      this.onProgress(++numDone, archives.length)
      return sets
    })
    // A clone can lie in its parent's archive and in one of its own.
    const variants = [...new Map(files.flat().map((file) => [file.path, file])).values()]
    log(`folderGamesScan COMPLETE: ${variants.length} variants from ${archives.length} zips`)
    return variants
  }

  async processZipFile(folder: Pick<UserFolder, 'id'>, archive: FolderEntry): Promise<ScannedUserFile[]> {
    const codes = await this.getZipVariantCodes(archive.path)
    return codes.map((code) => ({
      folderId: folder.id,
      path: join(dirname(archive.path), `${code}.zip`),
      systemCode: this.system.code,
      title: code,
      catalogId: null,
    }))
  }

  /** An archive that cannot be read counts as the one set that its file name names. */
  async getZipVariantCodes(archivePath: string): Promise<string[]> {
    try {
      return await mameSetCodesGet(archivePath)
    } catch (error) {
      logger.error(`Error scanning zip file ${archivePath}: ${(error as Error).message}`)
      return [mameSetCodeOf(archivePath)]
    }
  }
}
