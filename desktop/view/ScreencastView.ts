// A web page laid over the window. It runs in a headless browser, whose screencast is drawn into the UI's page; mouse
// and key events over it are sent back.
import { EventEmitter } from 'node:events'
import type { ViewInput } from '../../common/bridge/viewMessages'
import type { PageSession } from '../browser/PageSession'
import type { PageView, Rectangle } from '../Desktop'
import type { BrowserWindow } from '../window/BrowserWindow'
import { viewInputSend } from './viewInputSend'

interface History {
  currentIndex: number
  entries: { id: number; url: string }[]
}

/**
 * At most ten questions a second go to the page about its cursor, however fast the mouse moves.
 */
const CURSOR_INTERVAL_MS = 100
// Every view begins with this page, which "back" must not reach.
const EMPTY_URL = 'about:blank'

/**
 * Shared by the views of all windows, so no two views in this process have the same id.
 */
let lastId = 0

export class ScreencastView extends EventEmitter<{ navigated: [] }> implements PageView {
  private readonly id = ++lastId
  private bounds: Rectangle = { x: 0, y: 0, width: 0, height: 0 }
  private url = ''
  private cursorAskedAt = 0
  private goneResolve = () => {}
  /** Settles when the view is destroyed, which ends a `urlLoad` that is still waiting. */
  private readonly gone = new Promise<void>((resolve) => {
    this.goneResolve = resolve
  })
  isDestroyed = false

  private constructor(
    private readonly session: PageSession,
    private readonly window: BrowserWindow,
    private readonly onEnd: () => void,
  ) {
    super()
    const { browser, targetId } = session
    // The browser holds back further frames until earlier ones are acknowledged, so without the
    // second call the picture would freeze.
    session.on<{ data: string; sessionId: number }>('Page.screencastFrame', ({ data, sessionId }) => {
      window.viewMessageSend({ kind: 'viewPicture', id: this.id, picture: data })
      session.post('Page.screencastFrameAck', { sessionId })
    })
    session.on<{ frame: { id: string; url: string } }>('Page.frameNavigated', ({ frame }) => {
      // The main frame has the same id as its target. Navigations of frames inside the page fail
      // this test and leave `url` alone.
      if (frame.id === targetId) this.onNavigated(frame.url)
    })
    session.on<{ frameId: string; url: string }>('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === targetId) this.onNavigated(url)
    })
    // The dialogs of a headless browser are invisible, so they are answered here.
    session.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
      // Accepting lets the page go on after an alert and lets it be left despite "beforeunload". A
      // confirm or prompt is dismissed, as if the user had cancelled it.
      session.post('Page.handleJavaScriptDialog', { accept: type === 'alert' || type === 'beforeunload' })
    })
    // Links that open a new window are opened in this view instead.
    session.on<{ url: string }>('Page.windowOpen', ({ url }) => session.post('Page.navigate', { url }))
    browser.on(':Target.targetCreated', this.onTargetCreated)
    browser.on(':Target.targetDestroyed', this.onTargetDestroyed)
    browser.once('exit', this.destroy)
    window.once('closed', this.destroy)
    window.on('pageLoaded', this.boundsSend)
    window.on('seenChanged', this.screencastUpdate)
    window.viewInputs.set(this.id, (input) => this.onInput(input))
  }

  /**
   * The view is built before any command is sent, so its listeners are in place when `Page.enable`
   * lets the page's events flow.
   */
  static async create(session: PageSession, window: BrowserWindow, onEnd: () => void): Promise<ScreencastView> {
    const view = new ScreencastView(session, window, onEnd)
    // The browser's own user agent is the basis, so its version stays true: "HeadlessChrome/"
    // merely becomes "Chrome/".
    const { userAgent } = await session.browser.send<{ userAgent: string }>('Browser.getVersion')
    await Promise.all([
      session.send('Page.enable'),
      // Some sites refuse a headless browser.
      session.send('Emulation.setUserAgentOverride', { userAgent: userAgent.replace('Headless', '') }),
    ])
    return view
  }

  boundsSet(bounds: Rectangle) {
    const { width, height } = bounds
    // Has to be compared before `bounds` is replaced. A move from x 0 to x 50 at 800 by 600 only
    // sends the new place and updates the screencast, while a change to 900 by 600 goes through
    // `sizeSet`. An empty size skips that and stops the screencast.
    const hasOtherSize = width !== this.bounds.width || height !== this.bounds.height
    this.bounds = bounds
    this.boundsSend()
    if (hasOtherSize && width >= 1 && height >= 1) void this.sizeSet(bounds)
    else this.screencastUpdate(this.window.isSeen)
  }

  /** A screencast goes on in the size in which it was started, so it begins anew once the page has its size. */
  private async sizeSet(bounds: Rectangle) {
    const { width, height } = bounds
    this.session.post('Page.stopScreencast')
    const size = { width, height, deviceScaleFactor: 1, mobile: false }
    // The page may have been closed meanwhile.
    await this.session.send('Emulation.setDeviceMetricsOverride', size).catch(() => undefined)
    // Compares the objects themselves: if `boundsSet` has stored another one during the wait, this
    // call is outdated and leaves the start to the newer one.
    if (bounds === this.bounds && !this.isDestroyed) this.screencastUpdate(this.window.isSeen)
  }

  async urlLoad(url: string) {
    // Listens before navigating, because a quick page could fire its load event before the answer
    // to `Page.navigate` has been handled.
    const loaded = new Promise<void>((resolve) => this.session.once('Page.loadEventFired', () => resolve()))
    const { errorText } = await this.session.send<{ errorText?: string }>('Page.navigate', { url })
    if (errorText) throw new Error(`${errorText} loading '${url}'`)
    // A view that is destroyed during this wait makes the load resolve, not reject.
    await Promise.race([loaded, this.gone])
  }

  urlGet() {
    return this.url
  }

  async historyGet() {
    const { currentIndex, entries } = await this.historyRead()
    // With the empty page, A and B in the list and A showing, `currentIndex` is 1 and `firstIndex`
    // is 1, so there is no way back, but there is one forward (1 < 2).
    const firstIndex = entries[0]?.url === EMPTY_URL ? 1 : 0
    return { canGoBack: currentIndex > firstIndex, canGoForward: currentIndex < entries.length - 1 }
  }

  goBack() {
    return this.historyGo(-1)
  }

  goForward() {
    return this.historyGo(1)
  }

  async reload() {
    await this.session.send('Page.reload')
  }

  evaluate<Value>(expression: string) {
    return this.session.evaluate<Value>(expression)
  }

  /**
   * An arrow function in a field, so that `on` and `off` get the same function and `this` stays
   * bound. The flag is set first, which makes any further call return at once.
   */
  readonly destroy = () => {
    if (this.isDestroyed) return
    this.isDestroyed = true
    this.goneResolve()
    const { browser, targetId } = this.session
    browser.off(':Target.targetCreated', this.onTargetCreated)
    browser.off(':Target.targetDestroyed', this.onTargetDestroyed)
    browser.off('exit', this.destroy)
    this.window.off('closed', this.destroy)
    this.window.off('pageLoaded', this.boundsSend)
    this.window.off('seenChanged', this.screencastUpdate)
    this.window.viewInputs.delete(this.id)
    this.window.viewMessageSend({ kind: 'viewBounds', id: this.id, place: null })
    this.session.release()
    // Goes through the browser, since the session has just been released. `onEnd` follows success
    // and failure alike; otherwise a failed close would keep the partition's browser counted as in
    // use.
    const closed = browser.send('Target.closeTarget', { targetId })
    closed.then(this.onEnd, this.onEnd)
  }

  /**
   * Closes the extra target that a page's new window creates. Its address is loaded in this view
   * by the `Page.windowOpen` listener.
   */
  private readonly onTargetCreated = ({ targetInfo }: { targetInfo: { targetId: string; openerId?: string } }) => {
    const { browser, targetId } = this.session
    if (targetInfo.openerId !== targetId) return
    browser.send('Target.closeTarget', { targetId: targetInfo.targetId }).catch(() => {})
  }

  private readonly onTargetDestroyed = ({ targetId }: { targetId: string }) => {
    if (targetId === this.session.targetId) this.destroy()
  }

  /** The UI's page measures in CSS pixels, which depend on its zoom. */
  private readonly boundsSend = () => {
    const zoom = this.window.zoomFactorGet()
    const { x, y, width, height } = this.bounds
    // At a zoom of 1.25, a view 1000 wide in the window is sent as 800 CSS pixels.
    const place = { x: x / zoom, y: y / zoom, width: width / zoom, height: height / zoom }
    this.window.viewMessageSend({ kind: 'viewBounds', id: this.id, place })
  }

  /** A screencast keeps one processor core busy, so it stops while the window cannot be seen. */
  private readonly screencastUpdate = (isWindowSeen: boolean) => {
    // Both conditions matter: a view without an area has nothing to draw, even in a window that is
    // seen.
    if (isWindowSeen && this.bounds.width >= 1 && this.bounds.height >= 1)
      this.session.post('Page.startScreencast', { format: 'jpeg', quality: 90 })
    else this.session.post('Page.stopScreencast')
  }

  private onNavigated(url: string) {
    // Skips the empty page only while no other address has been seen; a later visit to it is
    // reported like any navigation.
    if (!this.url && url === EMPTY_URL) return
    this.url = url
    this.emit('navigated')
  }

  private onInput(input: ViewInput) {
    const { width, height } = this.bounds
    viewInputSend(this.session, input, { width, height })
    // Input has been passed on by now; the limit holds only for the question about the cursor.
    if (input.kind !== 'mouse' || Date.now() - this.cursorAskedAt < CURSOR_INTERVAL_MS) return
    this.cursorAskedAt = Date.now()
    // The position arrives as a share of the view: 0.5 across a width of 800 is x 400. Where no
    // element lies at the point, the expression falls back to the root element.
    const [x, y] = [input.across * width, input.down * height]
    const expression = `getComputedStyle(document.elementFromPoint(${x}, ${y}) ?? document.documentElement).cursor`
    this.session.evaluate<string>(expression).then(
      (cursor) => this.window.viewMessageSend({ kind: 'viewCursor', id: this.id, cursor }),
      () => {}, // the page is changing
    )
  }

  private historyRead() {
    return this.session.send<History>('Page.getNavigationHistory')
  }

  private async historyGo(step: number) {
    const { currentIndex, entries } = await this.historyRead()
    // A step past either end of the list finds no entry, and nothing happens.
    const entry = entries[currentIndex + step]
    if (entry) await this.session.send('Page.navigateToHistoryEntry', { entryId: entry.id })
  }
}
