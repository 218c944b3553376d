import { flushSync } from 'react-dom'
import type { InputAction } from '../input/InputBus'
import { useInputScope } from '../input/useInputScope'

/** Actions that repeat while their button is held. */
const REPEATING = /^(move|tab|page)/

/**
 * The input of a screen or dialog of the TV mode: `handler` returns whether it consumed the action. What opens, closes or
 * starts something counts once for each press, because a button that is still held would act again in what it has just
 * opened. `repeating` names other actions that may repeat, such as deleting letters.
 */
export function useScreenInput(
  handler: (action: InputAction) => boolean,
  { repeating = [] }: { repeating?: readonly InputAction[] } = {},
): void {
  useInputScope((action, _device, isRepeat) => {
    if (isRepeat && !REPEATING.test(action) && !repeating.includes(action)) return true
    let isConsumed = false
    // Drawn within the frame of the press: React would leave it for the next one.
    flushSync(() => {
      isConsumed = handler(action)
    })
    return isConsumed
  })
}
