// Finds Switch games and, with the player's own key file, the title ids by which the catalogue knows them.
import { parse } from 'node:path'
import type { ScannedUserFile, System, UserFolder } from '../../common/records'
import type { ProdKeysEnvironment } from '../readers/switch/prodKeys'
import { RomReaderSwitch } from '../readers/switch/RomReaderSwitch'
import type { FolderEntry } from './FolderEntry'
import { GameScannerBase, type ScannerOptions } from './GameScannerBase'

interface SwitchScannerOptions extends ScannerOptions {
  /** The first path at which the key file is looked for, before the usual ones. */
  prodKeysPath?: string | null
  prodKeysEnvironment?: ProdKeysEnvironment
}

export class GameScannerSwitch extends GameScannerBase {
  constructor(
    system: Pick<System, 'code' | 'validExtensions'>,
    folders: readonly Pick<UserFolder, 'id' | 'path'>[],
    protected override readonly options: SwitchScannerOptions = {},
  ) {
    super(system, folders, options)
  }

  override async userFileToGame(folder: Pick<UserFolder, 'id'>, { name, path }: FolderEntry): Promise<ScannedUserFile> {
    const { prodKeysPath, prodKeysEnvironment } = this.options
    const header = await new RomReaderSwitch(path, prodKeysPath, prodKeysEnvironment).headerRead()
    return {
      folderId: folder.id,
      path,
      systemCode: this.system.code,
      title: this.titleFromName(parse(name).name),
      catalogId: header?.titleId ?? null,
    }
  }
}
