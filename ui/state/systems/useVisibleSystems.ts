import { useMemo } from 'react'
import { StorageKey } from '../../../common/enumerations'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { useLoaded } from '../loader/useLoaded'
import { type SystemWithAvailability, useAvailableSystems } from './SystemsStore'
import type { SystemsMenuSettings } from './systemsMenu'

const menuSettingsLoader = keyedLoaderCreate(
  '[Systems] The menu settings could not be read',
  async () => ((await ipc.apiLocalStorage.get(StorageKey.SYSTEMS_MENU_SETTINGS)) ?? {}) as Partial<SystemsMenuSettings>,
)

/** The systems that the player can play and has not hidden, in the catalogue's order. */
export function useVisibleSystems(): SystemWithAvailability[] {
  const systems = useAvailableSystems()
  const hiddenCodes = useLoaded(menuSettingsLoader).value?.hiddenSystemCodes
  return useMemo(() => systems.filter(({ code }) => !hiddenCodes?.includes(code)), [systems, hiddenCodes])
}
