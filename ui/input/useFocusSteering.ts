import { useEffect, useEffectEvent } from 'react'
import { focusSteer, focusWatch, keydownDispatch } from './focusSteering'
import { useGamepad } from './GamepadProvider'
import { pointerIdleMark } from './pointerIdleMark'

/**
 * Lets gamepad and arrow keys reach every control of the screens inside a layout. What a screen does with an action
 * itself goes first.
 */
export function useFocusSteering(onBack?: () => void): void {
  const { bus } = useGamepad()
  const backTell = useEffectEvent(() => {
    onBack?.()
    return onBack !== undefined
  })

  useEffect(focusWatch, [])
  useEffect(() => pointerIdleMark(bus), [bus])
  useEffect(
    () =>
      bus.subscribeGlobal((action, device) => {
        if (action !== 'back') return focusSteer(action, device)
        // With the keyboard, "back" only closes what lies over the screen: Backspace is pressed too easily.
        if (device === 'keyboard') return false
        if (keydownDispatch('Escape')) return true
        return backTell()
      }),
    [bus],
  )
}
