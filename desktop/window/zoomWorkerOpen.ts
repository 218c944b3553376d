// Under Wayland no window is invisible, and so neither is the browser's settings page, whose scripts set the zoom elsewhere
// (see `PageZoom`). There a small extension of the program's own does it.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'

/** Has to be among the browser's switches. */
export const ZOOM_WORKER_SWITCH = '--enable-unsafe-extension-debugging'

const MANIFEST = { manifest_version: 3, name: 'Vantor', version: '1', background: { service_worker: 'worker.js' } }

/** Offers what the settings page has. The browser keeps the zoom for the program's origin, as it keeps the default zoom. */
const WORKER = `chrome.settingsPrivate = {
  setDefaultZoom: async (factor) => {
    const tabs = await chrome.tabs.query({})
    await Promise.all(tabs.map(({ id }) => chrome.tabs.setZoom(id, factor)))
  },
}`

const START_LIMIT_MS = 10_000

interface Targets {
  targetInfos: { targetId: string; url: string }[]
}

export async function zoomWorkerOpen(browser: BrowserProcess): Promise<PageSession> {
  const path = join(browser.profileFolder, 'vantor-zoom')
  mkdirSync(path, { recursive: true })
  writeFileSync(join(path, 'manifest.json'), JSON.stringify(MANIFEST))
  writeFileSync(join(path, 'worker.js'), WORKER)
  const { id } = await browser.send<{ id: string }>('Extensions.loadUnpacked', { path })
  for (const endsAt = Date.now() + START_LIMIT_MS; Date.now() < endsAt; await delay(10)) {
    const { targetInfos } = await browser.send<Targets>('Target.getTargets')
    const worker = targetInfos.find(({ url }) => url === `chrome-extension://${id}/worker.js`)
    if (worker) return PageSession.attach(browser, worker.targetId)
  }
  throw new Error('The browser does not run the extension that sets the zoom.')
}
