import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { Spinner } from '../../kit/Spinner'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useUserFileStatesStore } from '../../state/play/UserFileStatesStore'
import { serviceWait } from '../../state/start/serviceWait'
import { useSystemsStore } from '../../state/systems/SystemsStore'

/** Loads what every signed-in screen needs before the first of them shows; what has failed is repeated later. */
export function AppBootstrapProvider({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const { apiIsOnline } = useAppApiStatus()
  const [isShown, setIsShown] = useState(false)

  const wasOffline = useRef(false)
  useEffect(() => {
    // A load from before the connection broke may never end, and `initEmulators` and `initSystems` do nothing while one
    // runs.
    if (apiIsOnline && wasOffline.current) {
      const { isLoading, refreshEmulators } = useUserEmulatorStore.getState()
      if (isLoading) void refreshEmulators()
      if (useSystemsStore.getState().isLoading) void useSystemsStore.getState().refreshSystems()
    }
    wasOffline.current = apiIsOnline === false
  }, [apiIsOnline])

  useEffect(() => void useUserFileStatesStore.getState().initAutoSaveOverrides(), [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: every screen gives a failed load another chance, and so does a service that is back.
  useEffect(() => {
    serviceWait(
      Promise.all([useUserEmulatorStore.getState().initEmulators(), useSystemsStore.getState().initSystems()]),
    )
      .catch((error) => console.error('[AppBootstrapProvider] Failed to bootstrap:', error))
      .finally(() => setIsShown(true))
  }, [pathname, apiIsOnline])

  return isShown ? children : <Spinner isLate className="h-full" />
}
