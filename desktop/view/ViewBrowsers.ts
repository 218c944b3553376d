// Foreign web pages run in headless browsers, apart from the UI. Each partition has its own browser process and
// profile, and so its own cookies; the process ends with the partition's last page.
import { join } from 'node:path'
import { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'
import { requestRuleApply } from '../browser/requestRuleApply'
import type { RequestRule } from '../Desktop'
import type { BrowserWindow } from '../window/BrowserWindow'
import { HiddenBrowserPage } from './HiddenBrowserPage'
import { ScreencastView } from './ScreencastView'

interface ViewBrowser {
  /**
   * A promise, so that pages opened while the browser is still starting share that one start.
   */
  browser: Promise<BrowserProcess>
  viewCount: number
}

export class ViewBrowsers {
  private readonly browsers = new Map<string, ViewBrowser>()

  constructor(private readonly folder: string) {}

  async viewCreate(window: BrowserWindow, partition: string, requestRule?: RequestRule | null) {
    return this.pageOpen(partition, requestRule, (session, onEnd) => ScreencastView.create(session, window, onEnd))
  }

  async hiddenPageOpen(partition: string, requestRule?: RequestRule | null) {
    return this.pageOpen(partition, requestRule, async (session, onEnd) => new HiddenBrowserPage(session, onEnd))
  }

  async close() {
    // Waits for starts still under way, and a start that failed does not keep the other browsers
    // from being closed.
    const browsers = await Promise.allSettled([...this.browsers.values()].map(({ browser }) => browser))
    await Promise.all(browsers.map((result) => result.status === 'fulfilled' && result.value.close()))
  }

  private async pageOpen<Page>(
    partition: string,
    requestRule: RequestRule | null | undefined,
    create: (session: PageSession, onEnd: () => void) => Promise<Page>,
  ): Promise<Page> {
    // The rule counts only when this call starts the browser. Later pages of the partition run
    // under the rule with which it began.
    const entry = this.browsers.get(partition) ?? { browser: this.browserStart(partition, requestRule), viewCount: 0 }
    this.browsers.set(partition, entry)
    // Counted before the first await, so that another page ending meanwhile cannot close the
    // browser under this one.
    entry.viewCount++
    const onEnd = () => {
      // With two pages open, the first to end leaves a count of 1 and returns here; the second
      // brings it to 0 and goes on.
      if (--entry.viewCount || this.browsers.get(partition) !== entry) return
      // Removed before closing, so that a page opened from now on does not join a browser that is
      // ending.
      this.browsers.delete(partition)
      entry.browser.then((browser) => browser.close()).catch(() => {}) // it never started
    }
    try {
      const browser = await entry.browser
      const { targetId } = await browser.send<{ targetId: string }>('Target.createTarget', { url: 'about:blank' })
      return await create(await PageSession.attach(browser, targetId), onEnd)
    } catch (error) {
      // No page was handed out that could report its end, so the count is given back here. After a
      // failed start this also drops the entry, and a later call can try again.
      onEnd()
      throw error
    }
  }

  private async browserStart(partition: string, requestRule?: RequestRule | null): Promise<BrowserProcess> {
    // Each run of other characters becomes one hyphen, so "persist:web_1" gives the folder
    // "persist-web-1".
    const profileFolder = join(this.folder, partition.replaceAll(/[^a-z0-9-]+/gi, '-'))
    const browser = await BrowserProcess.start({ profileFolder, switches: ['--headless=new'] })
    // Without this the browser would not report targets being created, destroyed or crashing, and
    // the pages rely on those events to end.
    await browser.send('Target.setDiscoverTargets', { discover: true })
    await browser.send('Browser.setDownloadBehavior', { behavior: 'deny' })
    // Awaited before the browser is handed out, so the rule is in force before `pageOpen` creates
    // a page.
    if (requestRule) await requestRuleApply(browser, requestRule)
    return browser
  }
}
