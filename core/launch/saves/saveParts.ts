// The collaborators that `SavesExchange`, `SaveSender` and `SaveFetcher` share.
import { join, resolve } from 'node:path'
import type { AccountNames } from '../../api/AccountNames'
import type { BaseApi } from '../../api/BaseApi'
import type { VantorApi } from '../../api/VantorApi'
import type { ArchiveApi } from '../../files/archives/ArchiveApi'
import type { TemporaryFolder } from '../../files/TemporaryFolder'
import { loggerGet } from '../../system/LoggerApi'
import { CloudFindings } from './CloudFindings'
import { CloudSaves } from './CloudSaves'
import type { ExchangeNotes } from './ExchangeNotes'
import { GameNames } from './GameNames'
import { PlayerSaves } from './PlayerSaves'
import { SaveNotices } from './SaveNotices'
import type { SavePlace } from './SavePlace'
import { SaveFiles } from './saveFiles'
import { UnansweredUploads } from './UnansweredUploads'
import { WaitingSaves } from './WaitingSaves'

export interface SavesServices {
  apiBase: BaseApi
  apiVantor: VantorApi
  archives: ArchiveApi
  exchangeNotes: ExchangeNotes
  accounts: AccountNames
  temporary: TemporaryFolder
  userDataFolder: string
}

export const savePartsCreate = (services: SavesServices) => {
  const { apiBase, apiVantor, archives, accounts, userDataFolder } = services
  const gameNames = new GameNames(apiVantor)
  return {
    ...services,
    gameNames,
    notices: new SaveNotices(join(userDataFolder, 'save-notices.json'), apiBase, accounts),
    files: new SaveFiles(archives, gameNames),
    cloud: new CloudSaves(apiVantor),
    findings: new CloudFindings(join(userDataFolder, 'cloud-findings.json')),
    waiting: new WaitingSaves(join(userDataFolder, 'waiting-saves')),
    playerSaves: new PlayerSaves(join(userDataFolder, 'player-saves')),
    uploads: new UnansweredUploads(join(userDataFolder, 'unanswered-uploads.json')),
  }
}

export type SaveParts = ReturnType<typeof savePartsCreate>

/** The key of the exchange note, made of the folder: another emulator of the same game may still have an old save. */
export const noteKeyOf = ({ folder, key }: SavePlace) => join(resolve(folder), key)

export const saveLog = (text: string) => loggerGet().info(`[SaveSync] ${text}`)
export const saveWarn = (text: string) => loggerGet().warn(`[SaveSync] ${text}`)
