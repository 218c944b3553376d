import { join } from 'node:path'
import { AccountNames } from '../../api/AccountNames'
import type { BaseApi } from '../../api/BaseApi'
import type { VantorApi } from '../../api/VantorApi'
import { ArchiveApi } from '../../files/archives/ArchiveApi'
import { TemporaryFolder } from '../../files/TemporaryFolder'
import { ExchangeNotes } from './ExchangeNotes'
import { SavesExchange } from './SavesExchange'

/** Creates the services for saves, which keep their files in the folder of the program's data. */
export function saveServicesCreate(
  apiBase: BaseApi,
  apiVantor: VantorApi,
  userDataFolder: string,
  accounts = new AccountNames(apiBase, join(userDataFolder, 'accounts.json')),
) {
  const services = {
    archives: new ArchiveApi(),
    exchangeNotes: new ExchangeNotes(join(userDataFolder, 'exchanged-saves.json')),
    accounts,
  }
  const temporary = new TemporaryFolder(userDataFolder)
  return { ...services, saves: new SavesExchange({ ...services, apiBase, apiVantor, userDataFolder, temporary }) }
}
