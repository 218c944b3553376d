import type { WindowEdge } from '../../common/bridge/pageMessages'
import type { Rectangle } from '../Desktop'

interface Drag {
  edge: WindowEdge | null
  from: Rectangle
}

/** The window's new bounds after the pointer moved by `change`: resized at the edge, or moved when there is none. */
export function rectangleDrag(
  { edge, from }: Drag,
  change: { x: number; y: number },
  minimum: { width: number; height: number },
): Rectangle {
  if (!edge) return { ...from, x: from.x + change.x, y: from.y + change.y }
  const isWest = edge.includes('w')
  const isNorth = edge.includes('n')
  const stretch = (length: number, by: number, least: number) => Math.max(length + by, least, 1)
  const width =
    isWest || edge.includes('e') ? stretch(from.width, isWest ? -change.x : change.x, minimum.width) : from.width
  const height =
    isNorth || edge.includes('s') ? stretch(from.height, isNorth ? -change.y : change.y, minimum.height) : from.height
  return {
    x: isWest ? from.x + from.width - width : from.x,
    y: isNorth ? from.y + from.height - height : from.y,
    width,
    height,
  }
}
