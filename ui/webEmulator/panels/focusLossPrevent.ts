import type { MouseEvent } from 'react'

/** Keeps the focus on its button when the player presses the mouse beside the buttons. */
export function focusLossPrevent(event: MouseEvent) {
  if (event.target instanceof Element && !event.target.closest('[data-item]')) event.preventDefault()
}
