// A window without the system's frame has no edges to pull: thin strips along the page's own edges take their place.
import type { WindowEdge } from '../../common/bridge/pageMessages'
import type { PageTransport } from './PageTransport'
import { windowDrag } from './titleBar'

const WIDTH = '4px'
const CORNER = '10px'

const STRIPS: Record<WindowEdge, Partial<CSSStyleDeclaration>> = {
  n: { top: '0', left: '0', right: '0', height: WIDTH },
  s: { bottom: '0', left: '0', right: '0', height: WIDTH },
  w: { top: '0', bottom: '0', left: '0', width: WIDTH },
  e: { top: '0', bottom: '0', right: '0', width: WIDTH },
  nw: { top: '0', left: '0', width: CORNER, height: WIDTH },
  ne: { top: '0', right: '0', width: CORNER, height: WIDTH },
  sw: { bottom: '0', left: '0', width: CORNER, height: WIDTH },
  se: { bottom: '0', right: '0', width: CORNER, height: WIDTH },
}

/** The strips appear while the window says that it can be resized and has no edges of its own. */
export function windowEdgesInstall(transport: PageTransport) {
  const holder = document.createElement('window-edges')
  for (const [edge, place] of Object.entries(STRIPS)) {
    const strip = document.createElement('div')
    Object.assign(strip.style, place, { position: 'fixed', zIndex: '2147483647', cursor: `${edge}-resize` })
    strip.addEventListener('mousedown', (event) => {
      if (event.button !== 0) return
      event.stopPropagation()
      windowDrag(transport, event, edge as WindowEdge)
    })
    holder.append(strip)
  }
  transport.onFrame = (hasEdges) => {
    if (hasEdges) document.documentElement.append(holder)
    else holder.remove()
  }
}
