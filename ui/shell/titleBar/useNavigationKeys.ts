import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'
import { isEditable } from '../../input/keyboardActions'
import { isDialogOpen, menusClose } from '../../input/topLayers'
import { isEmulatorPath } from '../../state/play/isEmulatorPath'

type NavigationKey = 'ArrowLeft' | 'ArrowRight' | 'Home'

/** Alt with an arrow key or Home moves through the screens, as in a browser. */
export function useNavigationKeys(actions: Record<NavigationKey, () => void>): void {
  const { pathname } = useLocation()

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const { key, altKey, ctrlKey, metaKey, shiftKey, target } = event
    if (!altKey || ctrlKey || metaKey || shiftKey || !Object.hasOwn(actions, key)) return
    // A dialog may hold unsaved changes, and on a Mac these keys move by words through a text.
    const isTaken = isEmulatorPath(pathname) || isDialogOpen() || (ipc.platform === 'darwin' && isEditable(target))
    if (isTaken) return
    // Otherwise the same key would also move the focus.
    event.stopPropagation()
    event.preventDefault()
    if (event.repeat) return
    menusClose()
    actions[key as NavigationKey]()
  })

  useEffect(() => {
    window.addEventListener('keydown', onKeyDown, { capture: true })
    return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
  }, [])
}
