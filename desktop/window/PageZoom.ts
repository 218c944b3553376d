// The zoom of every page of the program. The protocol cannot set it, but the browser's own settings page can: it is
// opened out of sight for as long as somebody changes the zoom.
import type { PageSession } from '../browser/PageSession'

const KEEP_MS = 1000

export async function pageZoomGet(session: PageSession): Promise<number> {
  const { cssVisualViewport } = await session.send<{ cssVisualViewport: { zoom?: number } }>('Page.getLayoutMetrics')
  return Math.round((cssVisualViewport.zoom ?? 1) * 1000) / 1000
}

export class PageZoom {
  private wanted = 1
  private isChanging = false
  private closeTimer: NodeJS.Timeout | undefined
  private settings: PageSession | null = null

  constructor(private readonly settingsOpen: () => Promise<PageSession>) {}

  get factor() {
    return this.wanted
  }

  /** The browser remembers the zoom from the last run. */
  async read(session: PageSession) {
    this.wanted = await pageZoomGet(session)
  }

  async factorSet(factor: number) {
    if (!(factor > 0) || factor === this.wanted) return
    this.wanted = factor
    if (this.isChanging) return
    this.isChanging = true
    clearTimeout(this.closeTimer)
    try {
      this.settings ??= await this.settingsOpen()
      for (let done = 0; done !== this.wanted; ) {
        done = this.wanted
        await this.settings.evaluate(`chrome.settingsPrivate.setDefaultZoom(${done})`)
      }
    } finally {
      this.isChanging = false
      this.closeTimer = setTimeout(() => this.settingsClose(), KEEP_MS).unref()
    }
  }

  private settingsClose() {
    const { browser, targetId } = this.settings ?? {}
    this.settings = null
    browser?.send('Target.closeTarget', { targetId }).catch(() => {})
  }
}
