import type { InputHandler } from '../../input/InputBus'
import { useInputSuppressed } from '../../input/inputSuppression'
import { useInputScope } from '../../input/useInputScope'

/** Offers a tracker the player's input before the game's screen. While the game is halted, the screen gets all of it. */
export function useTrackerInput(handler: InputHandler): void {
  const isSuppressed = useInputSuppressed()
  useInputScope((...input) => !isSuppressed && handler(...input))
}
