// Finds Wii U games directly in a library folder: installed titles, which are folders, and archives, which can hold
// several titles, each with a record of its own.
import { existsSync } from 'node:fs'
import { join, parse } from 'node:path'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { metaXmlParse, metaXmlRead, type WiiUMeta } from '../readers/wiiU/metaXml'
import { RomReaderWua } from '../readers/wiiU/RomReaderWua'
import type { FolderEntry } from './FolderEntry'
import { GameScannerBase, type ScannerOptions } from './GameScannerBase'

interface WiiUScannerOptions extends ScannerOptions {
  /** The program that opens archives; without it they give no records. */
  wuaToolPath?: string | null
}

type Folder = Pick<UserFolder, 'id' | 'path'>

/**
 * Scans one library folder in two passes, installed titles first and archives after them. Both end
 * in fileCreate, which joins what the file system or the archive tells with what meta.xml tells. A
 * meta.xml that cannot be read costs its title only the better name and id, and an archive that
 * cannot be listed costs only its own records.
 */
export class GameScannerWiiU extends GameScannerBase {
  protected override readonly hasOwnFolderScan = true
  /** Archives that nothing on this computer opens. */
  archivesLeftOut = 0

  constructor(
    system: Pick<System, 'code' | 'validExtensions'>,
    folders: readonly Folder[],
    protected override readonly options: WiiUScannerOptions = {},
  ) {
    // The options are passed on as an argument because the field of this class is set only after
    // super has returned.
    super(system, folders, options)
  }

  /**
   * Metadata of installed titles is read one after another, so their records keep the order of the
   * folder entries.
   */
  override async folderGamesScan(folder: Folder): Promise<ScannedUserFile[]> {
    const titles = await this.folderGamesGet(folder.path)
    const archives = await this.wuaFilesGet(folder.path)
    const files: ScannedUserFile[] = []
    for (const title of titles)
      files.push(this.fileCreate(folder, title, null, await this.installedMetaGet(title.path)))
    return [...files, ...(await this.wuaFilesScan(folder, archives))]
  }

  /**
   * A folder counts as a title when it directly holds both code and meta; deeper folders are not
   * searched. Its whole name goes into the title, since a dot in a folder name starts no
   * extension.
   */
  override async folderGamesGet(folderPath: string): Promise<FolderEntry[]> {
    const entries = await this._folderFilesGet(folderPath)
    return entries
      .filter(({ isDirectory, path }) => isDirectory && ['code', 'meta'].every((name) => existsSync(join(path, name))))
      .map((entry) => ({ ...entry, title: this.titleFromName(entry.name) }))
  }

  async wuaFilesGet(folderPath: string): Promise<FolderEntry[]> {
    const entries = await this._folderFilesGet(folderPath)
    return entries
      .filter(({ extension }) => extension === 'wua')
      .map((entry) => ({ ...entry, title: this.titleFromName(parse(entry.name).name) }))
  }

  /**
   * Gives the records of all archives, or counts the archives when there is no tool to open them.
   */
  async wuaFilesScan(folder: Folder, archives: readonly FolderEntry[]): Promise<ScannedUserFile[]> {
    const { wuaToolPath } = this.options
    if (wuaToolPath) {
      // The archives are opened at the same time. archiveScan turns a failure into an empty list,
      // so one broken archive does not reject the whole batch.
      const files = await Promise.all(archives.map((archive) => this.archiveScan(folder, archive, wuaToolPath)))
      return files.flat()
    }
    // The warning depends on the count before it grows. With one archive in each of two folders,
    // the first call warns and sets it to 1, and the second only raises it to 2.
    if (archives.length && !this.archivesLeftOut)
      logger.warn('[WUA] No archive tool is set, so .wua archives are left out')
    this.archivesLeftOut += archives.length
    return []
  }

  private async archiveScan(folder: Folder, archive: FolderEntry, wuaToolPath: string): Promise<ScannedUserFile[]> {
    const reader = new RomReaderWua(archive.path, wuaToolPath)
    try {
      const titles = await reader.listTitles()
      // The await is needed for the catch below to see a rejection. Every record has the path of
      // the same archive, so title and id are what tells them apart.
      return await Promise.all(
        titles.map(async ({ titleId, folderName }) =>
          this.fileCreate(folder, archive, titleId, await this.archivedMetaGet(reader, folderName)),
        ),
      )
    } catch (error) {
      logger.error(`[WUA] ERROR processing ${archive.path}: ${(error as Error).message}`)
      return []
    }
  }

  /**
   * Catches its own errors, so that a title without readable metadata still gets a record with the
   * id from the list.
   */
  private async archivedMetaGet(reader: RomReaderWua, folderName: string): Promise<WiiUMeta | null> {
    try {
      return metaXmlParse(await reader.extractMetaXml(folderName))
    } catch (error) {
      logger.error(`[WUA] Error extracting/parsing meta.xml for ${folderName}: ${(error as Error).message}`)
      return null
    }
  }

  private async installedMetaGet(titlePath: string): Promise<WiiUMeta | null> {
    const path = join(titlePath, 'meta', 'meta.xml')
    // An installed title may lack the file, which is not worth a warning. One that exists but
    // cannot be read is.
    if (!existsSync(path)) return null
    try {
      return await metaXmlRead(path)
    } catch (error) {
      logger.warn(`[WiiU] ${path} cannot be read: ${(error as Error).message}`)
      return null
    }
  }

  private fileCreate(
    { id }: Folder,
    { path, title = '' }: FolderEntry,
    titleId: string | null,
    meta: WiiUMeta | null,
  ): ScannedUserFile {
    // Values from meta.xml come first, and empty ones count as missing. Installed titles pass null
    // as titleId, so without metadata their catalogId is null.
    return {
      folderId: id,
      path,
      systemCode: this.system.code,
      title: meta?.longName || title,
      catalogId: meta?.titleId || titleId,
    }
  }
}
