// Keeps the window on the program's own pages. Its `beforeunload` listener also stops the browser from closing the
// window: the core hears of the attempt and decides.
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import { canHistoryGoBack } from '../state/navigation/historyStart'

interface NavigateEvent extends Event {
  destination: { url: string }
  hashChange: boolean
  downloadRequest: string | null
}

interface Navigation extends EventTarget {
  currentEntry: { index: number }
  entries(): { sameDocument: boolean }[]
}

const LEAVE_LIMIT_MS = 1000
const HISTORY_BUTTONS: Record<number, number> = { 3: -1, 4: 1 }

export function navigationGuard() {
  let isNavigating = false

  const { navigation } = window as unknown as { navigation: Navigation }
  navigation.addEventListener('navigate', (event) => {
    const { destination, hashChange, downloadRequest } = event as NavigateEvent
    if (hashChange || downloadRequest !== null) return
    // Navigation to another of our pages must not be stopped by `beforeunload`.
    if (new URL(destination.url).origin === PAGE_ORIGIN) isNavigating = true
    else event.preventDefault()
    setTimeout(() => {
      isNavigating = false
    })
  })
  // For a step back to an earlier page load, `beforeunload` comes before the `navigate` event.
  const historyGo = history.go.bind(history)
  history.go = (steps = 0) => {
    if (steps < 0 && !canHistoryGoBack(-steps)) return
    const entry = navigation.entries()[navigation.currentEntry.index + steps]
    if (entry && !entry.sameDocument) {
      isNavigating = true
      setTimeout(() => {
        isNavigating = false
      }, LEAVE_LIMIT_MS)
    }
    historyGo(steps)
  }
  // The back and forward buttons of a mouse.
  window.addEventListener('mouseup', (event) => {
    const steps = HISTORY_BUTTONS[event.button]
    if (!steps) return
    event.preventDefault()
    history.go(steps)
  })
  window.addEventListener('beforeunload', (event) => {
    if (!isNavigating) event.preventDefault()
  })

  Object.defineProperty(window, 'open', { value: () => null })
  window.addEventListener('click', linkGuard)
  window.addEventListener('auxclick', linkGuard)

  // A file dropped on the page would replace it.
  window.addEventListener('dragover', dropGuard)
  window.addEventListener('drop', dropGuard)
}

function linkGuard(event: MouseEvent) {
  const link = event.composedPath().find((item): item is HTMLAnchorElement => item instanceof HTMLAnchorElement)
  if (!link?.href || link.hasAttribute('download')) return
  const isNewWindow = (link.target && link.target !== '_self') || event.button === 1 || event.ctrlKey || event.shiftKey
  if (isNewWindow || event.metaKey || new URL(link.href).origin !== PAGE_ORIGIN) event.preventDefault()
}

function dropGuard(event: DragEvent) {
  if (event.defaultPrevented) return
  event.preventDefault()
  if (event.dataTransfer) event.dataTransfer.dropEffect = 'none'
}
