// The UI draws the title bar itself: an element with the style `app-region: drag` moves the window, its children with
// `no-drag` do not.
import type { WindowEdge } from '../../common/bridge/pageMessages'
import type { PageTransport } from './PageTransport'

export function titleBarInstall(transport: PageTransport) {
  window.addEventListener('pointerdown', (event) => {
    if (event.button === 0 && isTitleBar(event)) windowDrag(transport, event, null)
  })
  window.addEventListener('dblclick', (event) => {
    if (event.button === 0 && isTitleBar(event)) transport.messageSend({ kind: 'titleBarDoubleClicked' })
  })
}

function isTitleBar(event: Event): boolean {
  for (const item of event.composedPath()) {
    if (!(item instanceof Element)) return false
    const style = getComputedStyle(item)
    const region = style.getPropertyValue('app-region') || style.getPropertyValue('-webkit-app-region')
    if (region === 'drag') return true
    if (region === 'no-drag') return false
  }
  return false
}

/** Follows the pointer until the button is released; the core moves or resizes the window after it. */
export function windowDrag(transport: PageTransport, { pointerId }: PointerEvent, edge: WindowEdge | null) {
  const root = document.documentElement
  let isFrameWaiting = false
  const onMove = () => {
    if (isFrameWaiting) return
    isFrameWaiting = true
    requestAnimationFrame(() => {
      isFrameWaiting = false
      transport.messageSend({ kind: 'dragMove' })
    })
  }
  const onEnd = () => {
    root.removeEventListener('pointermove', onMove)
    root.removeEventListener('lostpointercapture', onEnd)
    transport.messageSend({ kind: 'dragEnd' })
  }
  transport.messageSend({ kind: 'dragStart', edge })
  root.setPointerCapture(pointerId)
  root.addEventListener('pointermove', onMove)
  root.addEventListener('lostpointercapture', onEnd)
}
