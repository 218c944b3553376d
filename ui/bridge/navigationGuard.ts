// The window shows the program's own pages and nothing else. It is also how the player's wish to close the window
// reaches the core: the browser asks the page before it closes, the page objects, and the core decides.
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'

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
    // Only a page that leaves for another of our pages goes without asking.
    if (new URL(destination.url).origin === PAGE_ORIGIN) isNavigating = true
    else event.preventDefault()
    setTimeout(() => {
      isNavigating = false
    })
  })
  // On the way back to a page that was loaded before this one, the browser asks first and tells afterwards.
  const historyGo = history.go.bind(history)
  history.go = (steps = 0) => {
    const entry = navigation.entries()[navigation.currentEntry.index + steps]
    if (entry && !entry.sameDocument) {
      isNavigating = true
      setTimeout(() => {
        isNavigating = false
      }, LEAVE_LIMIT_MS)
    }
    historyGo(steps)
  }
  // The mouse's own buttons for it.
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
