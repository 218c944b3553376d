import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { isEmulatorPath } from '../../state/play/isEmulatorPath'

/** Games have the window to themselves; there F11 shows and hides the bar. */
export function useTitleBarIsShown(): boolean {
  const { pathname } = useLocation()
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  const isEmulatorPage = isEmulatorPath(pathname)
  const [isShownOverGame, setIsShownOverGame] = useState(false)

  useEffect(() => {
    if (!isEmulatorPage) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'F11') return
      event.preventDefault()
      event.stopPropagation()
      if (!event.repeat) setIsShownOverGame((isShown) => !isShown)
    }
    // In the capture phase, because the emulator consumes every key that reaches it.
    window.addEventListener('keydown', onKeyDown, { capture: true })
    return () => {
      window.removeEventListener('keydown', onKeyDown, { capture: true })
      setIsShownOverGame(false)
    }
  }, [isEmulatorPage])

  if (isBigPicture || pathname.startsWith('/fullscreen')) return false
  return !isEmulatorPage || isShownOverGame
}
