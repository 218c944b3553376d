import type { BrowserProcess } from '../browser/BrowserProcess'
import type { X11Display } from './X11Display'

/** The window that has the focus, if it belongs to the browser. */
export async function activeWindowGet(
  display: X11Display,
  browser: Pick<BrowserProcess, 'isOwner'>,
): Promise<number | null> {
  const [wid] = await display.numbersGet(display.root, '_NET_ACTIVE_WINDOW')
  // The window may close between the two requests.
  const [owner] = wid ? await display.numbersGet(wid, '_NET_WM_PID').catch(() => []) : []
  return wid && owner && browser.isOwner(owner) ? wid : null
}
