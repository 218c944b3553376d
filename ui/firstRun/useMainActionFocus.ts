import { type RefObject, useEffect } from 'react'
import { focusHolder, isFocusSteered } from '../input/focusSteering'
import { useGamepad } from '../input/GamepadProvider'

const SLOT_CONFIRM = 0
const LIST = '[aria-haspopup="listbox"]'

/**
 * Whenever nothing has the focus, the main action (`data-main-action`) of what the element shows gets it, or else its
 * list, so that one press goes on. A choice in the list that brings an action hands the focus on to it. A held button or
 * key acts again, and would run through the steps: it has to be let go first.
 */
export function useMainActionFocus(ref: RefObject<HTMLElement | null>): void {
  const { getGamepadState } = useGamepad()
  useEffect(() => {
    let frameId = 0
    const focusPlace = () => {
      cancelAnimationFrame(frameId)
      const holder = focusHolder()
      if (holder && !holder.matches(LIST)) return
      const controlFind = (selector: string) => ref.current?.querySelector<HTMLElement>(`${selector}:not(:disabled)`)
      const action = controlFind('[data-main-action]') ?? controlFind(LIST)
      const isHeld = getGamepadState().some(({ buttons }) => buttons[SLOT_CONFIRM])
      if (action && isHeld) frameId = requestAnimationFrame(focusPlace)
      else if (action !== holder) action?.focus({ focusVisible: isFocusSteered(), preventScroll: true } as FocusOptions)
    }
    const onKeyDown = (event: KeyboardEvent) => {
      // The focus that a step gave without a mark shows from the first key on, and arrow keys move it.
      const holder = focusHolder()
      if (holder && !holder.matches(':focus-visible')) {
        holder.blur()
        holder.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
      }
      if (event.repeat && event.key === 'Enter') event.preventDefault()
    }
    const element = ref.current!
    element.addEventListener('keydown', onKeyDown)
    const observer = new MutationObserver(focusPlace)
    observer.observe(element, { subtree: true, childList: true, attributeFilter: ['disabled'] })
    return () => {
      element.removeEventListener('keydown', onKeyDown)
      observer.disconnect()
      cancelAnimationFrame(frameId)
    }
  }, [ref, getGamepadState])
}
