// The bridge makes every page object to being left. So whatever would take the page away, such as the system's request to
// close the window, makes the browser ask first whether to leave, and that question is answered here.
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
  // Pages that the player never touched are not asked.
  const activate = () => session.evaluate('0', { userGesture: true }).catch(() => {})
  window.on('pageLoaded', activate)
  session.on('Page.domContentEventFired', activate)
}
