import type { InputAction } from './InputBus'
import { INPUT_CONFIG } from './inputConfig'
import { hasTopLayer } from './topLayers'

// Input elements that hold no text: bound keys act there as they do anywhere else.
const textlessInputTypes = new Set(['button', 'checkbox', 'color', 'file', 'image', 'radio', 'reset', 'submit'])

/** Whether keys pressed there write a text. */
export function isEditable(target: EventTarget | null): boolean {
  if (!(target instanceof Element)) return false
  if (target instanceof HTMLInputElement) return !textlessInputTypes.has(target.type)
  if (target instanceof HTMLTextAreaElement || target instanceof HTMLSelectElement) return true
  const editing = target.closest('[contenteditable]')
  return editing !== null && editing.getAttribute('contenteditable') !== 'false'
}

/** Left and right arrows do nothing in an empty field, so there they move the focus on. */
const isLeavingEmptyField = ({ key, target, defaultPrevented }: KeyboardEvent): boolean =>
  (key === 'ArrowLeft' || key === 'ArrowRight') &&
  !defaultPrevented &&
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) &&
  target.value === ''

/**
 * Turns key events into actions. The platform repeats a held key at a pace of its own, so each key has the time from
 * which its next repeat counts.
 */
export function keyboardActionsCreate(onAction: (action: InputAction, isRepeat: boolean) => boolean) {
  const repeatAt = new Map<string, number>()
  const { initialDelayMs, repeatEveryMs } = INPUT_CONFIG.repeat
  return {
    keyDown(event: KeyboardEvent, now: number): void {
      // Escape closes a dialog also while one of its text fields has the focus.
      const isClosing = event.key === 'Escape' && hasTopLayer() && !event.defaultPrevented
      if (isEditable(event.target) && !isClosing && !isLeavingEmptyField(event)) return
      const action = Object.hasOwn(INPUT_CONFIG.keyMap, event.key) ? INPUT_CONFIG.keyMap[event.key] : undefined
      if (!action) return
      if (event.repeat && now < (repeatAt.get(event.key) ?? 0)) {
        event.preventDefault()
        return
      }
      repeatAt.set(event.key, now + (event.repeat ? repeatEveryMs : initialDelayMs))
      if (onAction(action, event.repeat)) event.preventDefault()
    },
    keyUp(event: KeyboardEvent): void {
      repeatAt.delete(event.key)
    },
  }
}
