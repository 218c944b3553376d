import { useEffect, useRef } from 'react'
import {
  type Direction,
  dialogOpen,
  floatingClose,
  focusHolder,
  focusMove,
  focusPress,
  focusRestoreAfterDisabled,
  keydownDispatch,
} from './focusSteering'
import { useGamepad } from './GamepadProvider'
import type { InputAction } from './InputBus'

const moves: Partial<Record<InputAction, { direction: Direction; key: string }>> = {
  moveUp: { direction: 'up', key: 'ArrowUp' },
  moveDown: { direction: 'down', key: 'ArrowDown' },
  moveLeft: { direction: 'left', key: 'ArrowLeft' },
  moveRight: { direction: 'right', key: 'ArrowRight' },
}

// They have a use of their own for arrows and letters.
const KEY_WIDGETS = '[role="listbox"], [role="menu"], [aria-haspopup="listbox"]'

/**
 * Lets gamepad and arrow keys reach every control of the screens inside a layout. What a screen does with an action
 * itself goes first.
 */
export function useFocusSteering(onBack?: () => void): void {
  const { bus } = useGamepad()
  const latestOnBack = useRef(onBack)
  latestOnBack.current = onBack

  useEffect(focusRestoreAfterDisabled, [])
  useEffect(
    () =>
      bus.subscribeGlobal((action, device) => {
        const move = moves[action]
        if (device === 'keyboard') {
          if (action === 'back') return floatingClose()
          // Arrows scroll the page until the Tab key or a gamepad has placed the focus.
          const holder = focusHolder()
          if (!move || !holder?.matches(':focus-visible') || holder.closest(KEY_WIDGETS)) return false
          return focusMove(move.direction)
        }
        if (move) return keydownDispatch(move.key) || focusMove(move.direction)
        if (action === 'confirm') return keydownDispatch('Enter') || focusPress()
        if (action !== 'back') return false
        if (keydownDispatch('Escape') || floatingClose()) return true
        if (!latestOnBack.current || dialogOpen()) return false
        latestOnBack.current()
        return true
      }),
    [bus],
  )
}
