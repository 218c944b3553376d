import { type RefObject, useContext, useEffectEvent, useLayoutEffect, useMemo } from 'react'
import { focusHolder, focusRemember, focusSteer } from './focusSteering'
import { GamepadContext } from './GamepadProvider'
import type { InputHandler } from './InputBus'
import { type TopLayerKind, topLayerAdd } from './topLayers'

/**
 * Makes what a component shows while `isOpen` the top layer of the window: the "back" action, the Escape key and a
 * press elsewhere call `onClose`. `refs` are its elements, and the control that opened it.
 */
export function useTopLayer(
  refs: RefObject<HTMLElement | null>[],
  isOpen: boolean,
  onClose: () => void,
  kind: TopLayerKind = 'menu',
): void {
  const bus = useContext(GamepadContext)?.bus
  const close = useEffectEvent(onClose)
  const elementsGet = useEffectEvent(() => refs.flatMap(({ current }) => current ?? []))

  // Read while rendering, because a field inside can take the focus by `autoFocus` before an effect runs.
  const focusRestore = useMemo(() => (isOpen ? focusRemember() : null), [isOpen])

  // A layout effect, so that input scopes inside the layer come later and are asked first.
  useLayoutEffect(() => {
    if (!isOpen) return
    const onAction: InputHandler = (action, device) => {
      if (action === 'back') {
        close()
        return true
      }
      if (kind === 'panel') return false
      // Enter and arrow keys keep their effect in the page; every other action is kept from the screen below.
      return focusSteer(action, device) || device === 'gamepad' || !(action === 'confirm' || action.startsWith('move'))
    }
    const layerRemove = topLayerAdd({ kind, elementsGet: () => elementsGet(), close: () => close() })
    const scopePop = bus?.pushScope()
    const unsubscribe = bus?.subscribe(onAction)
    return () => {
      unsubscribe?.()
      scopePop?.()
      layerRemove()
      // The element that had the focus was removed with the layer.
      if (!focusHolder()) focusRestore?.()
    }
  }, [bus, isOpen, kind, focusRestore])
}
