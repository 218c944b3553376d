import type { ReactNode } from 'react'
import { LoadFailure } from '../kit/LoadFailure'
import { Spinner } from '../kit/Spinner'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { useAnswerWait } from '../state/loader/useAnswerWait'

/** Shows its children once the emulator store has loaded, and a failure with "Try again" when it could not. */
export function EmulatorsLoaded({ children }: { children: () => ReactNode }) {
  const { isLoaded, isLoading, refreshEmulators } = useUserEmulatorStore()
  const { isGivenUp } = useAnswerWait({
    isWaiting: isLoading && !isLoaded,
    hasFailed: !isLoading && !isLoaded,
    attempt: '',
    // The root layout reloads the emulators when the service is reachable again.
    onBack: () => undefined,
  })
  if (isLoaded) return children()
  if (isLoading && !isGivenUp) return <Spinner isLate className="py-24" />
  return (
    <LoadFailure
      className="h-full"
      title="Your emulators could not be loaded."
      text="The online service does not answer."
      onRetry={refreshEmulators}
    />
  )
}
