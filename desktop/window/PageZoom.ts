// The default zoom of all pages of the browser. The DevTools protocol cannot set it, but the scripts of the browser's
// settings page can. That page is opened invisibly, and closed a second after the last change.
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { PageSession } from '../browser/PageSession'

const KEEP_MS = 1000

// The browser prefers the zoom that it keeps for the program's origin alone. It has one since the player has turned the
// mouse wheel with Ctrl, or used the program under Wayland (see `zoomWorkerOpen`), where `chrome.send` is missing.
const ORIGIN_ZOOM_REMOVE = `chrome.send?.('removeZoomLevel', ['${new URL(PAGE_ORIGIN).hostname}'])`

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

  /** The browser keeps the zoom in its profile, so it may differ from 1 at the start. */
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
        await this.settings.evaluate(`${ORIGIN_ZOOM_REMOVE}; chrome.settingsPrivate.setDefaultZoom(${done})`)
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
