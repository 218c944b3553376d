import { type RefObject, useEffect } from 'react'
import { focusHolder, isFocusSteered } from './focusSteering'
import { useGamepad } from './GamepadProvider'

const SLOT_CONFIRM = 0

/**
 * Gives the focus to the screen's main action (`data-main-action`) when the player has opened the screen with keys or
 * gamepad. A held gamepad button acts again and would press that action, so the focus waits until he has let go.
 */
export function useArrivalFocus(screenRef: RefObject<HTMLElement | null>, isReady: boolean): void {
  const { getGamepadState } = useGamepad()
  useEffect(() => {
    if (!isReady || !isFocusSteered()) return
    const onFrame = () => {
      if (getGamepadState().some(({ buttons }) => buttons[SLOT_CONFIRM])) frameId = requestAnimationFrame(onFrame)
      else if (!focusHolder()) {
        const action = screenRef.current?.querySelector<HTMLElement>('[data-main-action]')
        action?.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
      }
    }
    let frameId = requestAnimationFrame(onFrame)
    return () => cancelAnimationFrame(frameId)
  }, [isReady, getGamepadState, screenRef])
}
