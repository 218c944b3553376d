import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'
import { isBigPicturePath } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { fullScreenToggle } from '../../state/bigPicture/useBigPictureMode'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'

/**
 * Ends the TV mode for a player who lands on a screen outside of it, as after his session has ended: the mode hides the
 * title bar, and with it every way out.
 */
export function BigPictureEnd() {
  const { pathname } = useLocation()
  const { appIsFullScreen } = useAppSettings()
  const screenChanged = useEffectEvent((path: string) => {
    const { isActive, resetBigPicture } = useBigPictureStore.getState()
    if (!isActive || isBigPicturePath(path)) return
    resetBigPicture()
    if (appIsFullScreen) void fullScreenToggle()
  })
  useEffect(() => screenChanged(pathname), [pathname])
  return null
}
