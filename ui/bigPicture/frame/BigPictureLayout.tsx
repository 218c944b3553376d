import { type ReactNode, useEffect, useLayoutEffect } from 'react'
import { Outlet, useLocation } from 'react-router'
import { useGamepad } from '../../input/GamepadProvider'
import { pointerIdleMark } from '../../input/pointerIdleMark'
import { ErrorBoundary, type ErrorScreenProps } from '../../kit/ErrorBoundary'
import { HalloweenAtmosphere } from '../../music/halloween/HalloweenAtmosphere'
import { PlaylistProvider } from '../../music/player/PlaylistProvider'
import { isBigPictureSubPage } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { MusicPlayerOverlay } from '../player/MusicPlayerOverlay'
import { BigPictureError } from './BigPictureError'
import { BigPictureMenu } from './BigPictureMenu'
import { BigPictureSplash } from './BigPictureSplash'
import { BigPictureSystemsFrame } from './BigPictureSystemsFrame'
import { SaveChoice } from './SaveChoice'

/** The frame of every screen of the TV mode, with one music player for all of them. It switches the TV mode on. */
export function BigPictureLayout() {
  const { pathname, search } = useLocation()
  const isMenuOpen = useBigPictureStore((state) => state.isMenuOpen)
  const isSplashShown = useBigPictureStore((state) => state.showTransition)
  const { bus, setEnabled } = useGamepad()

  // Before the first frame is drawn, so that the splash does not come after the screen that it covers.
  useLayoutEffect(() => {
    const store = useBigPictureStore.getState()
    const isSplashSkipped = store.skipNextTransition
    store.activateBigPicture()
    store.closeBigPictureMenu()
    if (isSplashSkipped) useBigPictureStore.setState({ skipNextTransition: false })
    else store.startBigPictureTransition()
  }, [])
  // The controller settings can pause all input, and a player on the sofa could not turn it on again.
  useEffect(() => setEnabled(true), [setEnabled])
  useEffect(() => pointerIdleMark(bus), [bus])
  useEffect(
    () =>
      bus.subscribeGlobal((action, _device, isRepeat) => {
        if (action !== 'menu') return false
        const { isMenuOpen, openBigPictureMenu, closeBigPictureMenu } = useBigPictureStore.getState()
        if (!isRepeat) (isMenuOpen ? closeBigPictureMenu : openBigPictureMenu)()
        return true
      }),
    [bus],
  )

  const screen = (
    <ErrorBoundary resetKey={`${pathname}${search}`} fallback={BigPictureError}>
      <Outlet />
    </ErrorBoundary>
  )
  return (
    <PlaylistProvider autoShowPlayerControls={false}>
      <main className="big-picture">
        {isBigPictureSubPage(pathname) ? (
          <ErrorBoundary resetKey={pathname} fallback={() => screen}>
            <BigPictureSystemsFrame>{screen}</BigPictureSystemsFrame>
          </ErrorBoundary>
        ) : (
          screen
        )}
        <Dispensable>{isSplashShown && <BigPictureSplash />}</Dispensable>
        {isMenuOpen && (
          <ErrorBoundary fallback={MenuError}>
            <BigPictureMenu />
          </ErrorBoundary>
        )}
        <Dispensable>
          <MusicPlayerOverlay />
        </Dispensable>
        <Dispensable>{!isSplashShown && <SaveChoice />}</Dispensable>
        <Dispensable>
          <HalloweenAtmosphere />
        </Dispensable>
      </main>
    </PlaylistProvider>
  )
}

/** Around what the player can do without: when it cannot be drawn, it is missing until he opens another screen. */
const Dispensable = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary resetKey={useLocation().pathname} fallback={() => null}>
    {children}
  </ErrorBoundary>
)

/** The menu is the usual way out of the TV mode, so its error page has to offer one. */
const MenuError = (props: ErrorScreenProps) => (
  <div className="bp-dialog-backdrop">
    <BigPictureError {...props} />
  </div>
)
