// On Linux nothing tells the browser that the memory runs out. It would keep hundreds of megabytes of pictures that are
// out of view, until the system ends the page, and with it the game in the window.
import { freemem } from 'node:os'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { workingSetsGet } from '../processes/workingSetsGet'
import type { BrowserWindow } from './BrowserWindow'

const INTERVAL_MS = 5000
const SHORT_BYTES = 512 * 2 ** 20
/** Collecting garbage stops the page for up to a second, so it waits until there is some. */
const GROWTH_KB = 100 * 1024
const IS_GAME_SHOWN = "location.pathname.startsWith('/webEmulator/')"

export function memoryWatch(window: BrowserWindow) {
  const { session } = window
  let heldKb = 0
  const look = async () => {
    if (freemem() > SHORT_BYTES) return
    const usedKb = await pagesMemoryGet(session.browser)
    heldKb = Math.min(heldKb, usedKb)
    if (usedKb < heldKb + GROWTH_KB) return
    session.post('Memory.simulatePressureNotification', { level: 'critical' })
    if (await session.evaluate<boolean>(IS_GAME_SHOWN)) return
    // The next look finds what is left of it.
    heldKb = usedKb
    session.post('HeapProfiler.collectGarbage')
  }
  // It fails when the browser has just ended.
  const timer = setInterval(() => look().catch(() => {}), INTERVAL_MS)
  window.once('closed', () => clearInterval(timer))
}

async function pagesMemoryGet(browser: BrowserProcess): Promise<number> {
  const { processInfo } = await browser.send<{ processInfo: { type: string; id: number }[] }>(
    'SystemInfo.getProcessInfo',
  )
  const pages = processInfo.filter(({ type }) => type === 'renderer')
  const workingSets = await workingSetsGet(pages.map(({ id }) => id))
  return [...workingSets.values()].reduce((sum, kilobytes) => sum + kilobytes, 0)
}
