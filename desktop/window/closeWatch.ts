// The browser closes a window by itself when the system asks it to, unless the page objects; and it asks the player
// whether to stay. That question comes here, where it means: somebody wants to close the window.
import type { BrowserWindow } from './BrowserWindow'

export function closeWatch(window: BrowserWindow) {
  const { session } = window

  session.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
    const accept = type !== 'beforeunload' || window.isDestroyed || window.isLoadWanted
    session.post('Page.handleJavaScriptDialog', { accept })
    if (!accept) window.close()
  })
  // Pages that the player never touched are not asked.
  const activate = () => session.evaluate('0', { userGesture: true }).catch(() => {})
  window.on('pageLoaded', activate)
  session.on('Page.domContentEventFired', activate)
}
