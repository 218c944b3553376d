import { join } from 'node:path'
import { AccountNames } from '../../api/AccountNames'
import type { BaseApi } from '../../api/BaseApi'
import type { VantorApi } from '../../api/VantorApi'
import { ArchiveApi } from '../../files/archives/ArchiveApi'
import { TemporaryFolder } from '../../files/TemporaryFolder'
import { SettingsNotes } from '../overrides/SettingsNotes'
import { BookFile } from './BookFile'
import { CloudSaves } from './CloudSaves'
import { earlierNotesMove, earlierSavesRead } from './earlierSaves'
import { GameNames } from './GameNames'
import { SaveBook } from './SaveBook'
import { SaveContents } from './SaveContents'
import { SaveNotices } from './SaveNotices'
import { SavesExchange } from './SavesExchange'
import { SaveFiles } from './saveFiles'

/** What the classes of this folder share. They keep their files in the folder of the program's data. */
function savePartsCreate(apiBase: BaseApi, apiVantor: VantorApi, userDataFolder: string, accounts: AccountNames) {
  const at = (name: string) => join(userDataFolder, name)
  const archives = new ArchiveApi()
  earlierNotesMove(at('exchanged-saves.json'), at('exchanged-settings.json'))
  const settingsNotes = new SettingsNotes(at('exchanged-settings.json'))
  const gameNames = new GameNames(apiVantor)
  const contents = new SaveContents(at('save-contents'))
  const earlierRead = () => earlierSavesRead(contents, settingsNotes, userDataFolder)
  return {
    apiBase,
    apiVantor,
    userDataFolder,
    accounts,
    archives,
    settingsNotes,
    gameNames,
    contents,
    book: new SaveBook(new BookFile(at('saves.db')), contents, accounts, earlierRead),
    notices: new SaveNotices(at('save-notices.json'), apiBase, accounts),
    files: new SaveFiles(archives, gameNames),
    cloud: new CloudSaves(apiVantor),
    temporary: new TemporaryFolder(userDataFolder),
  }
}

export type SaveParts = ReturnType<typeof savePartsCreate>

export function saveServicesCreate(
  apiBase: BaseApi,
  apiVantor: VantorApi,
  userDataFolder: string,
  accounts = new AccountNames(apiBase, join(userDataFolder, 'accounts.json')),
) {
  const parts = savePartsCreate(apiBase, apiVantor, userDataFolder, accounts)
  const { archives, settingsNotes } = parts
  return { archives, settingsNotes, accounts, saves: new SavesExchange(parts) }
}
