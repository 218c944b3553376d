import type { InputBus } from './InputBus'

/**
 * While keys or a gamepad move the focus, a pointer that merely lies on the page must mark nothing there: the root
 * element has `data-pointer-idle` until the pointer moves. Returns what ends that.
 */
export function pointerIdleMark(bus: InputBus): () => void {
  const { dataset } = document.documentElement
  const monitorEnd = bus.monitor((action) => {
    if (action.startsWith('move')) dataset.pointerIdle = ''
  })
  // What scrolls under a pointer at rest gives events without a movement.
  const onPointerMove = ({ movementX, movementY }: PointerEvent) => {
    if (movementX || movementY) delete dataset.pointerIdle
  }
  window.addEventListener('pointermove', onPointerMove)
  return () => {
    monitorEnd()
    window.removeEventListener('pointermove', onPointerMove)
    delete dataset.pointerIdle
  }
}
