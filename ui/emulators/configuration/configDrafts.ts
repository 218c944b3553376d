import type { ConfigFileInfo, ConfigRecord } from '../../../common/channel/fileSystem'
import { accountStoreRegister } from '../../state/account/accountStores'

interface ConfigDraft {
  /** As it was when the player began to change it. */
  file: ConfigFileInfo
  text: string
  parsed: ConfigRecord | null
}

/** What the player has changed in settings files and not saved. It waits for him while he looks at other pages. */
export const configDrafts = new Map<string, ConfigDraft>()

accountStoreRegister(() => configDrafts.clear())
