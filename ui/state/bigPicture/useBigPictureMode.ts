/*
 * Switches between the library and the TV mode. Each direction first works out its destination
 * from the current page, and gives up before any state changes if there is none, as on an emulator
 * page. Then it sets the store, clears the navigation history, toggles full screen if needed and
 * navigates.
 */
import { useLocation, useNavigate } from 'react-router'
import { useGameDetailsStore } from '../gameDetails/GameDetailsStore'
import { historyStartMark } from '../navigation/historyStart'
import { useNavHistoryStore } from '../navigation/NavHistoryStore'
import { isEmulatorPath } from '../play/isEmulatorPath'
import { useAppSettings } from '../preferences/AppSettingsProvider'
import { bigPictureGameHref, pathTrimmed } from './BigPictureRoutes'
import { useBigPictureStore } from './BigPictureStore'

/** Enters and leaves the TV mode. Each page of the library has its counterpart there, and the player lands on it. */
export function useBigPictureMode() {
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  const { appIsFullScreen } = useAppSettings()
  const { pathname, search } = useLocation()
  const navigate = useNavigate()

  const enterBigPictureMode = async () => {
    const destination = entryHref(pathname, new URLSearchParams(search))
    if (!destination) return
    useBigPictureStore.getState().activateBigPicture()
    useNavHistoryStore.getState().clearNavHistory()
    // The call only toggles, so it must be skipped when the window already fills the screen, or it
    // would leave full screen.
    if (!appIsFullScreen) await fullScreenToggle()
    navigate(destination)
  }

  const exitBigPictureMode = async (target?: string) => {
    // A given target wins and also skips the emulator check in exitHref, so a caller that names
    // one can leave from a running game. The path is read at the time of the call, not from the
    // last render.
    const destination = target ?? exitHref(window.location.pathname)
    if (!destination) return
    useBigPictureStore.getState().resetBigPicture()
    if (appIsFullScreen) await fullScreenToggle()
    useNavHistoryStore.getState().clearNavHistory()
    navigate(destination)
    historyStartMark()
  }

  return { isBigPicture, enterBigPictureMode, exitBigPictureMode }
}

/** The TV mode also works in a window that cannot fill the screen. */
export async function fullScreenToggle(): Promise<void> {
  // A failure is logged and swallowed, so the callers, which wait for this, still go on to
  // navigate.
  await ipc.windowControls
    .toggleFullScreen()
    .catch((error) => console.error('[BigPicture] Full screen could not be changed:', error))
}

function entryHref(path: string, query: URLSearchParams): string | null {
  const [id, code] = [query.get('id'), query.get('code')]
  if (isEmulatorPath(path)) return null
  const page = pathTrimmed(path)
  // Needs both values: "/library/games/game/?id=7&code=NES" leads to
  // "/bigPicture/game?id=7&code=NES", without a grid index. If one is missing, the start of the TV
  // mode opens instead.
  if (page === '/library/games/game' && id && code) return bigPictureGameHref({ id, code })
  if (page === '/library/systems/system' && code) return `/bigPicture?${new URLSearchParams({ code })}`
  return '/bigPicture'
}

function exitHref(path: string): string | null {
  // The way out takes game and system from the details store, not from the address. With no game
  // held there, both are undefined and the dashboard of the library is the destination.
  const { gameId, systemCode } = useGameDetailsStore.getState().userGame ?? {}
  if (isEmulatorPath(path)) return null
  const page = pathTrimmed(path)
  if (page === '/bigPicture/game' && gameId && systemCode)
    return `/library/games/game?${new URLSearchParams({ id: gameId, code: systemCode })}`
  if (page === '/bigPicture' && systemCode)
    return `/library/systems/system?${new URLSearchParams({ code: systemCode })}`
  return '/library/dashboard'
}
