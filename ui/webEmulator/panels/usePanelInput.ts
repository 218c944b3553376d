import type { InputAction, InputDevice } from '../../input/InputBus'
import { useInputScope } from '../../input/useInputScope'

type PanelActions = Partial<Record<InputAction, (device: InputDevice) => void>>

/** Steps go on while their button is held; everything else waits for the next press. */
const STEP = /^(move|tab)/

/**
 * While a panel is open, everything that the player presses is for the panel. Only "back" goes on, to the layer that it
 * closes.
 */
export function usePanelInput(actions: PanelActions): void {
  useInputScope((action, device, isRepeat) => {
    if (isRepeat && !STEP.test(action)) return true
    actions[action]?.(device)
    return action !== 'back' || actions.back !== undefined
  })
}
