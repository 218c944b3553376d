// One web page laid over the window. The UI opens it, sets its bounds, navigates it and copies its content.
import type {
  OverlayBounds,
  OverlayBrowser,
  OverlayNavigationState,
  OverlayPageCopy,
} from '../../../common/channel/requests'
import type { Desktop, DesktopWindow, PageView } from '../../../desktop/Desktop'
import type { OverlayKind } from './overlayKinds'

const DONE = { ok: true }

const PAGE_COPY = (htmlLength: number) => `({
  url: location.href,
  title: document.title,
  text: document.body?.innerText,
  html: document.documentElement?.outerHTML.slice(0, ${htmlLength}),
})`

export class OverlayBrowserSlot implements OverlayBrowser {
  // A promise, so that two calls at the same time do not create two views.
  private view: Promise<PageView> | null = null

  constructor(
    private readonly kind: OverlayKind,
    private readonly desktop: Pick<Desktop, 'viewCreate'>,
    private readonly window: DesktopWindow,
  ) {}

  async open() {
    await this.viewEnsure()
    return DONE
  }

  async close() {
    const closed = this.view
    this.view = null
    // `open` has already reported that the view could not be created.
    const view = await closed?.catch(() => null)
    if (view && !view.isDestroyed) view.destroy()
    return DONE
  }

  async setBounds(rect: OverlayBounds) {
    const view = await this.viewGet()
    if (!view) return { ok: false }
    const zoom = this.window.isDestroyed ? 1 : this.window.zoomFactorGet()
    const pixels = (value: number) => Math.round(value * zoom)
    view.boundsSet({
      x: pixels(rect.x),
      y: pixels(rect.y),
      width: Math.max(0, pixels(rect.width)),
      height: Math.max(0, pixels(rect.height)),
    })
    return DONE
  }

  async loadUrl(url: string) {
    const view = await this.viewEnsure()
    await view.urlLoad(this.kind.urlCheck(String(url ?? '').trim()))
    this.navigationSend()
    return DONE
  }

  async goBack() {
    const view = await this.viewOpenGet()
    if ((await view.historyGet()).canGoBack) await view.goBack()
    return DONE
  }

  async goForward() {
    const view = await this.viewOpenGet()
    if ((await view.historyGet()).canGoForward) await view.goForward()
    return DONE
  }

  async reload() {
    await (await this.viewOpenGet()).reload()
    return DONE
  }

  async navigationState(): Promise<OverlayNavigationState> {
    const view = await this.viewGet()
    const { canGoBack, canGoForward } = view ? await view.historyGet() : { canGoBack: false, canGoForward: false }
    const url = view?.urlGet() ?? ''
    // In the place of a page that could not be loaded, the browser shows one of its own.
    const isPage = !url.startsWith('chrome-error:')
    return { canGoBack, canGoForward, ...(this.kind.isAddressReported ? { url: isPage ? url : '' } : {}) }
  }

  async extract(): Promise<OverlayPageCopy> {
    const view = await this.viewOpenGet()
    if (this.kind.isCopyChecked) this.kind.urlCheck(view.urlGet())
    const cap = this.kind.htmlLengthMax
    const copy = await view.evaluate<Partial<Record<'url' | 'title' | 'text' | 'html', unknown>>>(PAGE_COPY(cap + 1))
    const html = String(copy.html ?? '')
    return {
      url: String(copy.url ?? ''),
      title: String(copy.title ?? ''),
      text: String(copy.text ?? ''),
      html: html.slice(0, cap),
      htmlTruncated: html.length > cap,
    }
  }

  private async viewEnsure(): Promise<PageView> {
    if (this.window.isDestroyed) throw new Error('Browser window is not available')
    this.view ??= this.viewCreate()
    const open = await this.viewGet()
    if (open) return open
    this.view ??= this.viewCreate()
    return this.view
  }

  private async viewGet(): Promise<PageView | null> {
    const held = this.view
    const view = await held
    if (!view?.isDestroyed) return view
    if (this.view === held) this.view = null
    return null
  }

  private async viewOpenGet(): Promise<PageView> {
    const view = await this.viewGet()
    if (!view) throw new Error(this.kind.closedText)
    return view
  }

  private async viewCreate(): Promise<PageView> {
    try {
      const view = await this.desktop.viewCreate(this.window, this.kind)
      view.on('navigated', () => this.navigationSend())
      return view
    } catch (error) {
      this.view = null
      throw error
    }
  }

  private navigationSend() {
    if (!this.window.isDestroyed) this.window.eventSend(this.kind.navigationEvent)
  }
}
