import type { X11Display } from './X11Display'

/** The window in which the player works, if it is one of this process. */
export async function activeWindowGet(display: X11Display, processId: number): Promise<number | null> {
  const [wid] = await display.numbersGet(display.root, '_NET_ACTIVE_WINDOW')
  // It may close between the two questions.
  const [owner] = wid ? await display.numbersGet(wid, '_NET_WM_PID').catch(() => []) : []
  return wid && owner === processId ? wid : null
}
