// The UI draws the title bar itself: an element with the style `app-region: drag` moves the window, its children with
// `no-drag` do not.
import type { WindowEdge } from '../../common/bridge/pageMessages'
import type { PageTransport } from './PageTransport'

export function titleBarInstall(transport: PageTransport) {
  window.addEventListener('mousedown', (event) => {
    if (event.button !== 0 || !isTitleBar(event)) return
    // The second press of a double click.
    if (event.detail === 2) transport.messageSend({ kind: 'titleBarDoubleClicked' })
    else windowDrag(transport, event, null)
  })
}

function isTitleBar(event: Event): boolean {
  for (const item of event.composedPath()) {
    if (!(item instanceof Element)) return false
    const region = getComputedStyle(item).getPropertyValue('app-region')
    if (region === 'drag') return true
    if (region === 'no-drag') return false
  }
  return false
}

/** Tells the core of every step of the pointer until the button is released; the window follows it. */
export function windowDrag(transport: PageTransport, event: MouseEvent, edge: WindowEdge | null) {
  let isStepWaiting = false
  const onMove = ({ buttons }: MouseEvent) => {
    if (!(buttons & 1)) return onEnd()
    if (isStepWaiting) return
    isStepWaiting = true
    requestAnimationFrame(() => {
      isStepWaiting = false
      transport.messageSend({ kind: 'dragMove' })
    })
  }
  const onEnd = () => {
    window.removeEventListener('mousemove', onMove, true)
    window.removeEventListener('mouseup', onEnd, true)
    if (isStepWaiting) transport.messageSend({ kind: 'dragMove' })
    transport.messageSend({ kind: 'dragEnd' })
  }
  event.preventDefault() // no text is selected on the way
  // The pointer may be elsewhere by the time the window hears of it.
  const [x, y] = [event.clientX, event.clientY].map((length) => Math.round(length * devicePixelRatio))
  transport.messageSend({ kind: 'dragStart', edge, pressedAt: { x, y } })
  window.addEventListener('mousemove', onMove, true)
  window.addEventListener('mouseup', onEnd, true)
}
