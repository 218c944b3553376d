// What PS3 and PS Vita share: an installed game is a folder with a program called EBOOT.BIN, which stands for the game,
// and a PARAM.SFO, which tells its title and id.
import pLimit from 'p-limit'
import type { ScannedUserFile, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { createSfoFileFromPath, type SfoFile } from '../readers/paramSfo'
import type { FolderEntry } from './FolderEntry'
import { FILES_AT_ONCE, GameScannerBase } from './GameScannerBase'

const isEboot = ({ name, isDirectory }: FolderEntry) => !isDirectory && name.toUpperCase() === 'EBOOT.BIN'

export abstract class GameScannerEboot extends GameScannerBase {
  protected override readonly hasOwnFolderScan = true
  protected abstract readonly logTag: string

  /** The path of the game's PARAM.SFO; null when this EBOOT.BIN does not lie in the folders of a game. */
  protected abstract sfoPathGet(ebootPath: string): string | null

  protected abstract installedGameFieldsGet(
    sfo: SfoFile,
    ebootPath: string,
  ): Pick<ScannedUserFile, 'title' | 'catalogId'>

  /** When true, only this EBOOT.BIN is taken from its folder, and subfolders are not searched. */
  protected isGameFolder(_ebootPath: string): boolean {
    return true
  }

  override async folderGamesScan(folder: Pick<UserFolder, 'id' | 'path'>): Promise<ScannedUserFile[]> {
    const entries = await this.folderGamesGet(folder.path)
    const games = await pLimit(FILES_AT_ONCE).map(entries, (entry) =>
      isEboot(entry) ? this.installedGameGet(folder, entry.path) : this.userFileToGame(folder, entry),
    )
    return games.filter((game) => game !== null)
  }

  override async folderGamesGet(folderPath: string): Promise<FolderEntry[]> {
    const entries = await this._folderFilesGet(folderPath)
    const eboot = entries.find(isEboot)
    return eboot && this.isGameFolder(eboot.path) ? [eboot] : this.entriesGamesGet(entries)
  }

  private async installedGameGet({ id }: Pick<UserFolder, 'id'>, path: string): Promise<ScannedUserFile | null> {
    const sfoPath = this.sfoPathGet(path)
    if (!sfoPath) return null
    try {
      const sfo = await createSfoFileFromPath(sfoPath)
      return { folderId: id, path, systemCode: this.system.code, ...this.installedGameFieldsGet(sfo, path) }
    } catch (error) {
      logger.warn(`[${this.logTag}] Failed to parse SFO at ${sfoPath}: ${(error as Error).message}`)
      return null
    }
  }
}
