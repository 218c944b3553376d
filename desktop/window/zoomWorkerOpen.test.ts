import { expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'
import { pageAwait } from '../browser/pageOpen'
import { PageZoom } from './PageZoom'
import { ZOOM_WORKER_SWITCH, zoomWorkerOpen } from './zoomWorkerOpen'

test('the zoom of the pages changes without a window of the browser', async () => {
  const url = 'data:text/html,page'
  const switches = ['--headless=new', ZOOM_WORKER_SWITCH, `--app=${url}`]
  const browser = await BrowserProcess.start({ profileFolder: folderTemporary(), switches })
  const opened = pageAwait(browser, url)
  await browser.send('Target.setDiscoverTargets', { discover: true })
  const page = await PageSession.attach(browser, await opened)
  const width = await page.evaluate<number>('innerWidth')
  const zoom = new PageZoom(async () => {
    const worker = await zoomWorkerOpen(browser)
    await worker.conditionAwait('Boolean(chrome.settingsPrivate)')
    return worker
  })
  for (const factor of [2, 1]) {
    await zoom.factorSet(factor)
    await vi.waitFor(async () => expect(await page.evaluate('innerWidth')).toBe(Math.round(width / factor)))
  }
  await browser.close()
})
