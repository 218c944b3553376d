import { type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import type { OverlayNavigationState } from '../../../common/channel/requests'

const NOWHERE: OverlayNavigationState = { canGoBack: false, canGoForward: false, url: '' }

/** The web page that the core lays over an element of this screen, until the screen is left. */
export function useImportView(placeRef: RefObject<HTMLElement | null>) {
  const [navigation, setNavigation] = useState(NOWHERE)
  const [isOpen, setIsOpen] = useState(false)
  const isShown = useRef(true)

  const place = useCallback(() => {
    const area = placeRef.current?.getBoundingClientRect()
    if (!area) return
    const { x, y, width, height } = area
    ipc.embeddedRaImportBrowser.setBounds({ x, y, width, height }).catch(placeFailureLog)
  }, [placeRef])

  useEffect(() => {
    isShown.current = true
    // One that is left from before the page was loaded anew, which unmounts nothing.
    viewClose()
    const navigationRead = () =>
      ipc.embeddedRaImportBrowser
        .navigationState()
        .then((state) => isShown.current && setNavigation(state), placeFailureLog)
    const unsubscribe = ipc.on('embedded-ra-import-browser-nav', () => void navigationRead())
    return () => {
      unsubscribe()
      isShown.current = false
      viewClose()
    }
  }, [])

  useEffect(() => {
    const area = placeRef.current
    if (!isOpen || !area) return
    place()
    const observer = new ResizeObserver(place)
    observer.observe(area)
    // The area can move without a new size.
    window.addEventListener('resize', place)
    return () => {
      observer.disconnect()
      window.removeEventListener('resize', place)
    }
  }, [isOpen, place, placeRef])

  const urlOpen = async (url: string) => {
    await ipc.embeddedRaImportBrowser.open()
    if (isShown.current) {
      setIsOpen(true)
      await ipc.embeddedRaImportBrowser.loadUrl(url)
    }
    // The screen was left while the browser started or loaded, and nobody else would close it.
    if (!isShown.current) await ipc.embeddedRaImportBrowser.close()
  }
  return { navigation, urlOpen }
}

const viewClose = () => void ipc.embeddedRaImportBrowser.close().catch(placeFailureLog)

const placeFailureLog = (error: unknown) => console.error('[RaImportBrowser]', error)
