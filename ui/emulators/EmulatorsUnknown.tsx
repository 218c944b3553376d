/*
 * Shows a spinner while the emulators or the systems load, and a failure with a retry once loading
 * has stopped or the wait was given up. Both stores report their loading here, and `useAnswerWait`
 * decides how long that is believed.
 */
import { useState } from 'react'
import { LoadFailure } from '../kit/LoadFailure'
import { Spinner } from '../kit/Spinner'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { SERVICE_SILENT } from '../state/loader/channelErrors'
import { useAnswerWait } from '../state/loader/useAnswerWait'
import { useSystemsStore } from '../state/systems/SystemsStore'

/** Stands in the place of what needs the player's emulators, until they and the systems have loaded. */
export function EmulatorsUnknown({ text = SERVICE_SILENT }: { text?: string }) {
  const areEmulatorsLoading = useUserEmulatorStore(({ isLoading }) => isLoading)
  const areSystemsLoading = useSystemsStore(({ isLoading }) => isLoading)
  const isLoading = areEmulatorsLoading || areSystemsLoading
  const [attempt, setAttempt] = useState(0)
  // Anything that is not loading counts as failed, since this component stands in only while the
  // data is absent.
  const { isGivenUp } = useAnswerWait({
    isWaiting: isLoading,
    hasFailed: !isLoading,
    attempt: String(attempt),
    // `AppBootstrapProvider` reloads both when the service is reachable again.
    onBack: () => undefined,
  })
  if (isLoading && !isGivenUp) return <Spinner isLate className="py-24" />
  // The new attempt number tells the wait that this is another try. The emulators are always
  // fetched again, the systems only if they are not there yet.
  const retry = () => {
    setAttempt(attempt + 1)
    void useUserEmulatorStore.getState().refreshEmulators()
    if (!useSystemsStore.getState().isLoaded) void useSystemsStore.getState().refreshSystems()
  }
  return <LoadFailure className="h-full" title="Your emulators could not be loaded." text={text} onRetry={retry} />
}
