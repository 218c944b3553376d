import type { MouseEvent } from 'react'

/** Leaves the focus where it is when a button is clicked. Otherwise the next keys would be for that button. */
export function buttonFocusKeep(event: MouseEvent) {
  if (event.target instanceof Element && event.target.closest('button')) event.preventDefault()
}
