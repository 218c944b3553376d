import { type RefObject, useEffect } from 'react'
import { focusHolder, isFocusSteered } from '../input/focusSteering'
import { useGamepad } from '../input/GamepadProvider'

const SLOT_CONFIRM = 0
const LIST = '[aria-haspopup="listbox"]'

/**
 * Focuses the main action (`data-main-action`) inside the element, or else its list, whenever nothing has the focus, so
 * that one press goes on. When a choice in the list reveals an action, the focus moves on to it. A held confirm button
 * repeats and would run through all steps of the wizard, so the focus waits until it is released.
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
      // A control that was focused without a focus ring gets one with the first key press, and arrow keys can then move
      // on from it.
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
