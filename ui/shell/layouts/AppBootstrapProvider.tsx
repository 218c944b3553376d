import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import type { AppSettings } from '../../../common/records/appSettings'
import { Spinner } from '../../kit/Spinner'
import { pathTrimmed } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { fullScreenToggle } from '../../state/bigPicture/useBigPictureMode'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { emulatorsLoad } from '../../state/emulators/emulatorsLoad'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { answerWithin } from '../../state/loader/answerWithin'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { useUserFileStatesStore } from '../../state/play/UserFileStatesStore'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { isFirstRun } from '../../state/start/firstRun'
import { serviceWait } from '../../state/start/serviceWait'
import { useSystemsStore } from '../../state/systems/SystemsStore'

const WELCOME = '/welcome/'
const RELEASE_NOTES = '/settings/developer/whats-new'
/** What a player without any emulator may see. */
const FIRST_RUN_PATHS = [WELCOME.slice(0, -1), '/settings/emulators']
/** A service that is there can still lose an answer. Over a slow line, the emulators come within this time. */
const REPEAT_MS = 30_000

/**
 * Loads what every signed-in screen needs before the first of them shows; what has failed is repeated later. A player
 * without an emulator is led to the first-run wizard, and after an update to the release notes.
 */
export function AppBootstrapProvider({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const { apiIsOnline } = useAppApiStatus()
  const { appSettings } = useAppSettings()
  const [isShown, setIsShown] = useState(false)
  const navigate = useNavigate()

  const [numRepeats, setNumRepeats] = useState(0)
  const wasOffline = useRef(false)
  useEffect(() => {
    // A load whose answer was lost may never end, and `initEmulators` and `initSystems` do nothing while one runs.
    if (apiIsOnline && (wasOffline.current || numRepeats > 0)) {
      const { isLoading, refreshEmulators } = useUserEmulatorStore.getState()
      if (isLoading) void refreshEmulators()
      if (useSystemsStore.getState().isLoading) void useSystemsStore.getState().refreshSystems()
    }
    wasOffline.current = apiIsOnline === false
    const timer = setInterval(() => {
      const isLoaded = useUserEmulatorStore.getState().isLoaded && useSystemsStore.getState().isLoaded
      if (apiIsOnline && !isLoaded) setNumRepeats(numRepeats + 1)
    }, REPEAT_MS)
    return () => clearInterval(timer)
  }, [apiIsOnline, numRepeats])

  useEffect(() => void useUserFileStatesStore.getState().initAutoSaveOverrides(), [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: every screen gives a failed load another chance, and so does a service that is back.
  useEffect(() => {
    let isCurrent = true
    const loads = Promise.all([emulatorsLoad(), useSystemsStore.getState().initSystems(), releaseNotesAsk()])
    /** The router follows later. Until then nothing else may lead away from this screen. */
    const screenReplace = (path: string) => {
      isCurrent = false
      navigate(path, { replace: true })
    }
    const screenOpen = () => {
      if (!isCurrent) return
      if (isFirstRun() && !FIRST_RUN_PATHS.some((path) => pathname.startsWith(path))) screenReplace(WELCOME)
      else if (areReleaseNotesDue) {
        areReleaseNotesDue = false
        if (pathTrimmed(pathname) !== RELEASE_NOTES) screenReplace(RELEASE_NOTES)
        else setIsShown(true)
      } else if (isBigPictureDue(pathname, appSettings)) {
        useBigPictureStore.getState().activateBigPicture()
        useNavHistoryStore.getState().clearNavHistory()
        screenReplace('/bigPicture')
        // A full screen that is stored comes back by itself.
        if (!appSettings.isFullScreen) void fullScreenToggle()
      } else setIsShown(true)
    }
    serviceWait(loads)
      .catch((error) => console.error('[AppBootstrapProvider] Failed to bootstrap:', error))
      .finally(screenOpen)
    // The screen does not wait for a slow service. Its answer may still lead to the wizard.
    loads.then(screenOpen, () => undefined)
    return () => {
      isCurrent = false
    }
  }, [pathname, apiIsOnline, numRepeats])

  return isShown ? children : <Spinner isLate className="h-full" />
}

let releaseNotesAnswer: Promise<void> | undefined
let areReleaseNotesDue = false

/** Asks once in a start whether this version is new on this computer. The notes then open once, before the TV mode. */
function releaseNotesAsk(): Promise<void> {
  releaseNotesAnswer ??= answerWithin(ipc.apiApp.appGet()).then(
    (app) => {
      areReleaseNotesDue = app?.isNew === true
    },
    (error) => console.error('[AppBootstrapProvider] It is not known whether this version is new:', error),
  )
  return releaseNotesAnswer
}

let hasStartedInBigPicture = false

/** The setting leads from the first dashboard into the TV mode; whoever has left the mode stays in the library. */
function isBigPictureDue(path: string, { startInBigPicture }: AppSettings): boolean {
  if (hasStartedInBigPicture || !startInBigPicture || pathTrimmed(path) !== '/library/dashboard') return false
  hasStartedInBigPicture = true
  return true
}
