/*
 * Turns one input message from the UI into the matching input command of the DevTools protocol.
 * Text and keys pass through unscaled, while a mouse position arrives as a share of the view and
 * is multiplied by its size: 0.25 across a width of 800 gives x 200. The commands are posted, so
 * the caller gets no result.
 */
import type { ViewInput } from '../../common/bridge/viewMessages'
import type { PageSession } from '../browser/PageSession'

/** Repeats a mouse or key event over the view's picture in the page itself. */
export function viewInputSend(session: PageSession, input: ViewInput, size: { width: number; height: number }) {
  if (input.kind === 'text') {
    session.post('Input.insertText', { text: input.text })
  } else if (input.kind === 'key') {
    const { type, key, code, keyCode, modifiers, text } = input
    session.post('Input.dispatchKeyEvent', { type, key, code, windowsVirtualKeyCode: keyCode, modifiers, text })
  } else {
    const { type, across, down, button, buttons, clickCount, modifiers, deltaX, deltaY } = input
    const [x, y] = [across * size.width, down * size.height]
    const pointer = { type, x, y, button, buttons, clickCount, modifiers }
    // The deltas are added for the wheel alone; other mouse events go without them.
    session.post('Input.dispatchMouseEvent', type === 'mouseWheel' ? { ...pointer, deltaX, deltaY } : pointer)
  }
}
