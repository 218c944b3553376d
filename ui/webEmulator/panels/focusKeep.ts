import type { MouseEvent } from 'react'

/** A press beside the buttons leaves the focus on the one that has it. */
export function focusKeep(event: MouseEvent) {
  if (event.target instanceof Element && !event.target.closest('[data-item]')) event.preventDefault()
}
