import { type RefObject, useEffect } from 'react'
import { focusHolder, isFocusSteered } from './focusSteering'
import { useGamepad } from './GamepadProvider'

const SLOT_CONFIRM = 0
/** The action may come late, with what the screen loads. */
const ACTION_WAIT_MS = 5000

/**
 * Gives the focus to the main action (`data-main-action`) of a screen or dialog that the player has opened with keys or
 * gamepad. A held gamepad button acts again and would press that action, so the focus waits until he has let go.
 * `place` tells one screen from the next where both are the same component.
 */
export function useArrivalFocus(screenRef: RefObject<HTMLElement | null>, place: string | null): void {
  const { getGamepadState } = useGamepad()
  // biome-ignore lint/correctness/useExhaustiveDependencies: another place is another arrival.
  useEffect(() => {
    if (!isFocusSteered()) return
    const end = performance.now() + ACTION_WAIT_MS
    const onFrame = () => {
      const holder = focusHolder()
      // A dialog holds the focus itself until the player has gone into it.
      if ((holder && !holder.matches('[role="dialog"]')) || performance.now() > end) return
      const action = screenRef.current?.querySelector<HTMLElement>('[data-main-action]:not(:disabled)')
      const isHeld = getGamepadState().some(({ buttons }) => buttons[SLOT_CONFIRM])
      if (action && !isHeld) action.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
      else frameId = requestAnimationFrame(onFrame)
    }
    let frameId = requestAnimationFrame(onFrame)
    document.addEventListener('keydown', enterHeldStop)
    document.addEventListener('keyup', enterHeldStopEnd)
    return () => {
      cancelAnimationFrame(frameId)
      enterHeldStopEnd()
    }
  }, [place, getGamepadState, screenRef])
}

/** The Enter key that has opened the screen presses nothing on it while it is held. */
const enterHeldStop = (event: KeyboardEvent) => {
  if (event.repeat && event.key === 'Enter') event.preventDefault()
}

function enterHeldStopEnd() {
  document.removeEventListener('keydown', enterHeldStop)
  document.removeEventListener('keyup', enterHeldStopEnd)
}
