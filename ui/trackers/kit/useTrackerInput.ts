import type { InputAction, InputHandler } from '../../input/InputBus'
import { useInputSuppressed } from '../../input/inputSuppression'
import { useInputScope } from '../../input/useInputScope'

/** Offers a tracker the player's input before the game's screen. While the game is halted, the screen gets all of it. */
export function useTrackerInput(handler: InputHandler): void {
  const isSuppressed = useInputSuppressed()
  useInputScope((...input) => !isSuppressed && handler(...input))
}

/** What buttons and keys do beside the game; null while they do nothing. One that is held counts once. */
export function useTrackerActions(actions: Partial<Record<InputAction, () => void>> | null): void {
  useTrackerInput((action, _device, isRepeat) => {
    const act = actions?.[action]
    if (act && !isRepeat) act()
    return act !== undefined
  })
}
