// Chromium closes a window by itself when the system asks it to, but asks the player first when the page objects in a
// `beforeunload` listener. The bridge installs one, and that question is answered here: it means that somebody wants to
// close the window, or that a navigation would replace the page.
import type { BrowserWindow } from './BrowserWindow'

export function closeWatch(window: BrowserWindow) {
  const { session } = window

  session.on<{ type: string; frameId?: string }>('Page.javascriptDialogOpening', ({ type, frameId }) => {
    const isLeaveQuestion = type === 'beforeunload'
    const accept = !isLeaveQuestion || window.isDestroyed || window.isLoadWanted
    session.post('Page.handleJavaScriptDialog', { accept })
    if (accept) return
    const { foreignUrl } = window
    window.foreignUrl = null
    if (foreignUrl) window.emit('foreignPageRefused', foreignUrl)
    // A frame inside the page may object to being left, too, when only the frame goes elsewhere.
    else if (!frameId || frameId === session.targetId) window.close()
  })
  // Chromium ignores `beforeunload` listeners of pages without a user gesture, so one is simulated.
  const activate = () => session.evaluate('0', { userGesture: true }).catch(() => {})
  window.on('pageLoaded', activate)
  session.on('Page.domContentEventFired', activate)
}
