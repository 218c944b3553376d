// Finds PS3 games: the folders of installed or extracted ones, and disc images.
import { basename, dirname, join, parse } from 'node:path'
import type { ScannedUserFile, UserFolder } from '../../common/records'
import { logger } from '../protocol/logger'
import { createSfoFileFromIsoPath, type SfoFile, sfoTextGet } from '../readers/paramSfo'
import type { FolderEntry } from './FolderEntry'
import { GameScannerEboot } from './GameScannerEboot'

/**
 * Supplies what is particular to PS3: where a program's PARAM.SFO lies, which fields it gives, and
 * how a disc image is read.
 */
export class GameScannerPs3 extends GameScannerEboot {
  protected override readonly logTag = 'Ps3Scanner'

  protected override sfoPathGet(ebootPath: string): string | null {
    const folder = dirname(ebootPath)
    // For a/PS3_GAME/USRDIR/eboot.bin this gives a/PS3_GAME/PARAM.SFO. The comparison is exact, so
    // a folder called usrdir gives null.
    return basename(folder) === 'USRDIR' ? join(dirname(folder), 'PARAM.SFO') : null
  }

  protected override installedGameFieldsGet(sfo: SfoFile) {
    // The title may be empty here, while an empty id becomes null.
    return { title: sfoTextGet(sfo, 'TITLE'), catalogId: sfoTextGet(sfo, 'TITLE_ID') || null }
  }

  /** A disc image without a readable title, such as an encrypted one, is named after its file. */
  override async userFileToGame({ id }: Pick<UserFolder, 'id'>, { name, path }: FolderEntry): Promise<ScannedUserFile> {
    // This does not throw: without data both fields take their fallbacks, so the image still gets
    // its record.
    const sfo = await this.imageSfoGet(path)
    return {
      folderId: id,
      path,
      systemCode: this.system.code,
      title: sfoTextGet(sfo, 'TITLE') || this.titleFromName(parse(name).name),
      catalogId: sfoTextGet(sfo, 'TITLE_ID') || null,
    }
  }

  /**
   * Null means that the image has no data to give or that reading it failed; the failure alone is
   * logged.
   */
  private async imageSfoGet(path: string): Promise<SfoFile | null> {
    try {
      return await createSfoFileFromIsoPath(path)
    } catch (error) {
      logger.warn(`[${this.logTag}] ISO SFO read failed for ${path}: ${(error as Error).message}`)
      return null
    }
  }
}
