import { loadErrorMessage } from '../loader/channelErrors'
import { useUserEmulatorStore } from './UserEmulatorStore'

/** Ends when the emulators are loaded, or could not be, whoever began that. */
export async function emulatorsLoad(): Promise<void> {
  await useUserEmulatorStore.getState().initEmulators()
  if (!useUserEmulatorStore.getState().isLoading) return
  await new Promise<void>((resolve) => {
    const unsubscribe = useUserEmulatorStore.subscribe(({ isLoading }) => {
      if (isLoading) return
      unsubscribe()
      resolve()
    })
  })
}

/** As `emulatorsLoad`, for whoever needs one of them. Throws an error whose text the player can read. */
export async function emulatorsExpect(): Promise<void> {
  if (useUserEmulatorStore.getState().isLoaded) return
  await emulatorsLoad()
  const { isLoaded, loadError } = useUserEmulatorStore.getState()
  if (!isLoaded) throw new Error(`Your emulators could not be loaded. ${loadErrorMessage(loadError)}`)
}
