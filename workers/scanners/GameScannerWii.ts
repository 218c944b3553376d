// Finds Wii games, and reads the ids and titles in their files.
import { parse } from 'node:path'
import type { ScannedUserFile, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { RomReaderWii, type WiiHeader } from '../readers/RomReaderWii'
import type { FolderEntry } from './FolderEntry'
import { GameScannerBase } from './GameScannerBase'

/**
 * Makes one record per file from its header, and from its name where the header gives nothing.
 */
export class GameScannerWii extends GameScannerBase {
  override async userFileToGame(folder: Pick<UserFolder, 'id'>, { name, path }: FolderEntry): Promise<ScannedUserFile> {
    const header = await this.headerGet(path)
    // An empty title or id counts as missing, hence || and not ??.
    return {
      folderId: folder.id,
      path,
      systemCode: this.system.code,
      title: header?.gameTitle || this.titleFromName(parse(name).name),
      catalogId: header?.gameId || null,
    }
  }

  private async headerGet(path: string): Promise<WiiHeader | null> {
    try {
      // The await keeps a failed read inside this try. Without it the rejection would pass the
      // catch and reach the caller of userFileToGame.
      return await new RomReaderWii(path).headerRead()
    } catch (error) {
      logger.warn(`[WiiScanner] Header read failed for ${path}: ${(error as Error).message}`)
      return null
    }
  }
}
