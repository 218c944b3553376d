import type { CSSProperties } from 'react'

const ROOM_WANTED = 250

/** Where the floating list stands: under its control, or above it when there is little room below and more above. */
export function selectListPlace(
  control: Pick<DOMRect, 'top' | 'bottom' | 'left' | 'width'>,
  windowHeight: number,
): { isUpward: boolean; style: CSSProperties } {
  const roomBelow = windowHeight - control.bottom
  const isUpward = roomBelow < ROOM_WANTED && control.top > roomBelow
  const edge = isUpward ? { bottom: windowHeight - control.top } : { top: control.bottom }
  return { isUpward, style: { left: control.left, width: control.width, ...edge } }
}
