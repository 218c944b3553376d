// The browser maps its windows as soon as it has them. A window that shall stay hidden until its page has painted is
// caught in between and put into the display's holder, where its page paints as if it were seen.
import { setTimeout as delay } from 'node:timers/promises'
import type { XEvent } from 'x11'
import type { X11Display } from './X11Display'

// The browser also makes tiny windows for its own use.
const LEAST_SIDE = 50
const OWNER_TRIES = 50
const OWNER_PAUSE_MS = 2

/** Waits for the next window of the process and answers its number. */
export function windowCatch(display: X11Display, processId: number): { found: Promise<number>; end(): void } {
  const { client, root, holder } = display
  let end = () => {}
  const found = new Promise<number>((resolve) => {
    const onEvent = async ({ name, wid, width, height, overrideRedirect, parent }: XEvent) => {
      if (name !== 'CreateNotify' || parent !== root || overrideRedirect) return
      if (width < LEAST_SIDE || height < LEAST_SIDE) return
      if ((await ownerGet(display, wid)) !== processId) return
      client.ReparentWindow(wid, holder, 0, 0)
      end()
      resolve(wid)
    }
    end = () => void display.off('event', onEvent)
    display.on('event', onEvent)
  })
  return { found, end }
}

/** The browser signs its window right after it made it; we may be faster. */
async function ownerGet(display: X11Display, wid: number): Promise<number | undefined> {
  for (let tries = 0; tries < OWNER_TRIES; tries++) {
    const [owner] = await display.numbersGet(wid, '_NET_WM_PID').catch(() => [0])
    if (owner !== undefined) return owner
    await delay(OWNER_PAUSE_MS)
  }
}
