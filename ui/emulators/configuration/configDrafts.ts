import type { ConfigFileInfo, ConfigRecord } from '../../../common/channel/fileSystem'
import { accountStoreRegister } from '../../state/account/accountStores'

interface ConfigDraft {
  /** The file as it was loaded before the player changed it. */
  file: ConfigFileInfo
  text: string
  parsed: ConfigRecord | null
}

/** Unsaved changes of settings files. They stay while the player visits other pages. */
export const configDrafts = new Map<string, ConfigDraft>()

accountStoreRegister(() => configDrafts.clear())
