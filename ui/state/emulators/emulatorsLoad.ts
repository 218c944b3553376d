import { answerWithin } from '../loader/answerWithin'
import { ipcErrorMessage } from '../loader/channelErrors'
import { useUserEmulatorStore } from './UserEmulatorStore'

/** Play buttons are free again after ten seconds. By then the player must know why no game has come. */
const LIMIT_MS = 8000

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
  try {
    await answerWithin(emulatorsLoad(), LIMIT_MS)
    const { isLoaded, loadError } = useUserEmulatorStore.getState()
    if (!isLoaded) throw loadError
  } catch (error) {
    throw new Error(`Your emulators could not be loaded. ${ipcErrorMessage(error)}`)
  }
}
