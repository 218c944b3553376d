// Chromium maps a window as soon as it has created it. A window that has to stay hidden until its page has painted is
// reparented before that, into the display's invisible `hiddenParent`, where its page paints as if it were visible.
import { setTimeout as delay } from 'node:timers/promises'
import type { XEvent } from 'x11'
import type { BrowserProcess } from '../browser/BrowserProcess'
import type { X11Display } from './X11Display'

// Chromium also creates tiny windows for its own use.
const LEAST_SIDE = 50
const OWNER_TRIES = 50
const OWNER_PAUSE_MS = 2

/** Waits for the next window of the browser and returns its id. */
export function newWindowIntercept(
  display: X11Display,
  browser: Pick<BrowserProcess, 'isOwner'>,
): { found: Promise<number>; end(): void } {
  const { client, root, hiddenParent } = display
  let end = () => {}
  const found = new Promise<number>((resolve) => {
    const onEvent = async ({ name, wid, width, height, overrideRedirect, parent }: XEvent) => {
      if (name !== 'CreateNotify' || parent !== root || overrideRedirect) return
      if (width < LEAST_SIDE || height < LEAST_SIDE) return
      const owner = await ownerGet(display, wid)
      if (!owner || !browser.isOwner(owner)) return
      client.ReparentWindow(wid, hiddenParent, 0, 0)
      end()
      resolve(wid)
    }
    end = () => void display.off('event', onEvent)
    display.on('event', onEvent)
  })
  return { found, end }
}

/** Chromium sets `_NET_WM_PID` right after it has created the window, so the property may still be missing here. */
async function ownerGet(display: X11Display, wid: number): Promise<number | undefined> {
  for (let tries = 0; tries < OWNER_TRIES; tries++) {
    const [owner] = await display.numbersGet(wid, '_NET_WM_PID').catch(() => [0])
    if (owner !== undefined) return owner
    await delay(OWNER_PAUSE_MS)
  }
}
