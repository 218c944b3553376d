import type { X11Display } from './X11Display'

/** The window that has the focus, if it belongs to this process. */
export async function activeWindowGet(display: X11Display, processId: number): Promise<number | null> {
  const [wid] = await display.numbersGet(display.root, '_NET_ACTIVE_WINDOW')
  // The window may close between the two requests.
  const [owner] = wid ? await display.numbersGet(wid, '_NET_WM_PID').catch(() => []) : []
  return wid && owner === processId ? wid : null
}
