import { join } from 'node:path'
import { AccountNames } from '../../api/AccountNames'
import type { BaseApi } from '../../api/BaseApi'
import type { VantorApi } from '../../api/VantorApi'
import { ArchiveApi } from '../../files/archives/ArchiveApi'
import { TemporaryFolder } from '../../files/TemporaryFolder'
import { ExchangeNotes } from '../overrides/ExchangeNotes'
import { BookFile } from './BookFile'
import { CloudSaves } from './CloudSaves'
import { earlierSavesRead } from './earlierSaves'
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
  const exchangeNotes = new ExchangeNotes(at('exchanged-saves.json'))
  const gameNames = new GameNames(apiVantor)
  const contents = new SaveContents(at('save-contents'))
  const earlierRead = () => earlierSavesRead(contents, exchangeNotes, userDataFolder)
  return {
    apiBase,
    apiVantor,
    userDataFolder,
    accounts,
    archives,
    exchangeNotes,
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
  const { archives, exchangeNotes } = parts
  return { archives, exchangeNotes, accounts, saves: new SavesExchange(parts) }
}
