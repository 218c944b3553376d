// Finds PS Vita games: the folders of installed ones, and packages.
import { existsSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { type SfoFile, sfoTextGet } from '../readers/paramSfo'
import { GameScannerEboot } from './GameScannerEboot'

export class GameScannerPsVita extends GameScannerEboot {
  protected override readonly logTag = 'PsVitaScanner'

  protected override sfoPathGet(ebootPath: string): string {
    return join(dirname(ebootPath), 'sce_sys', 'param.sfo')
  }

  protected override isGameFolder(ebootPath: string): boolean {
    return existsSync(this.sfoPathGet(ebootPath))
  }

  // PS Vita games are installed into folders that are named after their ids.
  protected override installedGameFieldsGet(sfo: SfoFile, ebootPath: string) {
    const titleId = sfoTextGet(sfo, 'TITLE_ID') || basename(dirname(ebootPath))
    return { title: sfoTextGet(sfo, 'TITLE') || this.titleFromName(titleId), catalogId: titleId }
  }
}
