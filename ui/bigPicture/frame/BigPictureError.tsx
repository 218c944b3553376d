/*
 * Stands in for a screen that failed to draw and offers three ways on: try again, leave, or
 * reload. The address decides what leaving means and how the text words it. Gamepad actions and
 * clicks run the same `press` functions, and the highlight follows an index kept here.
 */
import { useLocation } from 'react-router'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import type { ErrorScreenProps } from '../../kit/ErrorBoundary'
import { BIG_PICTURE_DASHBOARD_ROUTE, pathTrimmed } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureMode } from '../../state/bigPicture/useBigPictureMode'

/**
 * Goes through the browser, not the router, so the app starts afresh instead of carrying its
 * failed state along.
 */
const homeGo = () => window.location.assign(BIG_PICTURE_DASHBOARD_ROUTE)

/** In the place of a screen that could not be drawn, with buttons that the gamepad reaches. */
export function BigPictureError({ reset }: ErrorScreenProps) {
  const path = pathTrimmed(useLocation().pathname)
  const { exitBigPictureMode } = useBigPictureMode()
  // Where the home screen itself has failed, it would only fail again.
  const isHome = path === '/bigPicture'
  // Serves both the middle button and the `back` action, so the two cannot differ.
  const leave = isHome
    ? { label: 'Exit Big Picture', press: () => void exitBigPictureMode() }
    : { label: 'Go to Home', press: homeGo }
  const [index, indexSet, indexGet] = useLiveState(0)
  // The first button is highlighted at the start, so an immediate confirm tries again.
  const buttons = [
    { label: 'Try Again', press: reset },
    leave,
    { label: 'Reload App', press: () => window.location.reload() },
  ]
  // The ends do not wrap: at index 2, `moveRight` gives min(2, 3) and stays. Actions not named
  // here return false and remain unhandled.
  useScreenInput((action) => {
    if (action === 'moveLeft') indexSet(Math.max(0, indexGet() - 1))
    else if (action === 'moveRight') indexSet(Math.min(buttons.length - 1, indexGet() + 1))
    else if (action === 'confirm') buttons[indexGet()]?.press()
    else if (action === 'back') leave.press()
    else return false
    return true
  })
  return (
    <div role="alert" className="flex flex-1 flex-col items-center justify-center gap-4 p-12 text-center">
      <span className="text-accent text-title" aria-hidden>
        ⚠
      </span>
      <h1 className="font-bold text-bright text-xl">Something went wrong</h1>
      <p className="max-w-[46ch] text-base">
        An error occurred while loading this {path === '/bigPicture/game' ? 'game' : 'page'}. You can try again,{' '}
        {isHome ? 'exit Big Picture' : 'go to the home page'}, or reload the app.
      </p>
      <div className="bp-actions">
        {buttons.map(({ label, press }, at) => (
          <button
            key={label}
            type="button"
            tabIndex={-1}
            className="bp-action"
            data-highlighted={at === index || undefined}
            onClick={press}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  )
}
