import { useMemo } from 'react'
import { useLoaded } from '../loader/useLoaded'
import { type SystemWithAvailability, useAvailableSystems } from './SystemsStore'
import { menuSettingsLoader } from './systemsMenuSettings'

/** The systems that the player can play and has not hidden, in the catalogue's order. */
export function useVisibleSystems(): SystemWithAvailability[] {
  const systems = useAvailableSystems()
  const hiddenCodes = useLoaded(menuSettingsLoader).value?.hiddenSystemCodes
  return useMemo(() => systems.filter(({ code }) => !hiddenCodes?.includes(code)), [systems, hiddenCodes])
}
