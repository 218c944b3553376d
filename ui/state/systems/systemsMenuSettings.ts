import { StorageKey } from '../../../common/enumerations'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import type { SystemsMenuSettings } from './systemsMenu'

/** The player's choices for the side menu, which all that list systems share. */
export const menuSettingsLoader = keyedLoaderCreate(
  '[SystemsMenu] The menu settings could not be read',
  async () => ((await ipc.apiLocalStorage.get(StorageKey.SYSTEMS_MENU_SETTINGS)) ?? {}) as SystemsMenuSettings,
)

export async function menuSettingsStore(settings: SystemsMenuSettings): Promise<void> {
  menuSettingsLoader.valueSet(undefined, settings)
  await ipc.apiLocalStorage.set(StorageKey.SYSTEMS_MENU_SETTINGS, settings)
}
