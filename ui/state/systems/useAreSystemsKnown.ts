import { useUserEmulatorStore } from '../emulators/UserEmulatorStore'
import { useSystemsStore } from './SystemsStore'

/** Whether the program knows which systems the player can play. Until then, none of them counts as available. */
export function useAreSystemsKnown(): boolean {
  const areEmulatorsLoaded = useUserEmulatorStore(({ isLoaded }) => isLoaded)
  const areSystemsLoaded = useSystemsStore(({ isLoaded }) => isLoaded)
  return areEmulatorsLoaded && areSystemsLoaded
}
