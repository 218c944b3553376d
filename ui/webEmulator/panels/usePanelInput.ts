import type { InputAction, InputDevice } from '../../input/InputBus'
import { useInputScope } from '../../input/useInputScope'

type PanelActions = Partial<Record<InputAction, (device: InputDevice) => void>>

/** Actions that repeat while their button is held. All others need a new press. */
const STEP = /^(move|tab)/

/** An open panel gets all input actions. Only "back" is passed on, to the layer that it closes. */
export function usePanelInput(actions: PanelActions): void {
  useInputScope((action, device, isRepeat) => {
    if (isRepeat && !STEP.test(action)) return true
    actions[action]?.(device)
    return action !== 'back' || actions.back !== undefined
  })
}
