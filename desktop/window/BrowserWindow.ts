// One window of the program: a page of the browser, the frame around it, and the channel between page and core.
import { EventEmitter, once } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'
import { type BridgeSetting, PAGE_ORIGIN, type PageMessage } from '../../common/bridge/pageMessages'
import type { ViewInput, ViewMessage } from '../../common/bridge/viewMessages'
import type { PageSession } from '../browser/PageSession'
import type { DesktopWindow, Rectangle, WindowEvents, WindowOptions } from '../Desktop'
import type { PageServer } from '../pages/PageServer'
import { closeWatch } from './closeWatch'
import { colourOf } from './colourOf'
import { PageChannel } from './PageChannel'
import type { PageZoom } from './PageZoom'
import { pageWatch } from './pageWatch'
import type { FrameState, WindowFrame } from './WindowFrame'
import type { OpenedWindow } from './WindowOpener'

// The UI shows nothing until `zoomFactorSet` settles, so it must settle soon.
const ZOOM_LIMIT_MS = 1000

const LOAD_ENDS = ['pageLoaded', 'loadFailed', 'pageGone', 'closed'] as const

interface NavigateResult {
  errorText?: string
  loaderId?: string
}

export class BrowserWindow extends EventEmitter<WindowEvents> implements DesktopWindow {
  private readonly channel: PageChannel
  private lastState: FrameState
  private hasPage = false
  /** Receive the mouse and key events over each web view that is laid over the page, by the view's id. */
  readonly viewInputs = new Map<number, (input: ViewInput) => void>()
  isDestroyed = false
  isPageGone = false
  /** The window is loading another page of the program, so the page before it may be left without a question. */
  isLoadWanted = false
  /** The foreign URL that a frame inside the page is trying to open in the whole window, or null. */
  foreignUrl: string | null = null

  private constructor(
    readonly session: PageSession,
    private readonly frame: WindowFrame,
    private readonly options: WindowOptions,
    server: PageServer,
    private readonly zoom: PageZoom,
  ) {
    super()
    this.channel = new PageChannel(session, server, options.handlers, (message) => this.onMessage(message))
    this.lastState = { ...frame.state }
    frame.on('changed', () => this.onFrameChanged())
    this.on('pageLoaded', () => this.frameStateSend())
    frame.minimumSizeSet(options.minimumSize.width, options.minimumSize.height)
  }

  static async create(
    { session, frame }: OpenedWindow,
    options: WindowOptions,
    server: PageServer,
    zoom: PageZoom,
  ): Promise<BrowserWindow> {
    const window = new BrowserWindow(session, frame, options, server, zoom)
    const setting: BridgeSetting = {
      hasDeveloperTools: options.hasDeveloperTools,
      hasSystemFrame: !frame.isFrameless,
    }
    pageWatch(window)
    closeWatch(window)
    const prepared = Promise.all([
      session.send('Page.enable'),
      zoom.read(session),
      session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
      window.channel.start(),
      session.send('Emulation.setDefaultBackgroundColorOverride', { color: colourOf(options.backgroundColour) }),
      session.send('Page.addScriptToEvaluateOnNewDocument', {
        source: `globalThis.desktopSetting = ${JSON.stringify(setting)};\n${options.pageScript}`,
      }),
    ])
    // The navigation to the first page can begin meanwhile. Only the response has to wait for the bridge.
    server.responsesDelay(session.targetId, prepared)
    return window
  }

  get isVisible() {
    return this.frame.state.isVisible
  }

  get isMinimized() {
    return this.frame.state.isMinimized
  }

  get isSeen() {
    return isSeenIn(this.frame.state)
  }

  get isMaximized() {
    return this.frame.state.isMaximized
  }

  get isFullScreen() {
    return this.frame.state.isFullScreen
  }

  boundsGet(): Rectangle {
    return { ...this.frame.state.bounds }
  }

  boundsSet(bounds: Rectangle) {
    this.frame.boundsSet(bounds)
  }

  contentSizeGet() {
    const { width, height } = this.frame.state.bounds
    return { width, height }
  }

  minimumSizeSet(width: number, height: number) {
    this.frame.minimumSizeSet(width, height)
  }

  show() {
    this.frame.show()
    // Chromium does not notice that a hidden X11 window has the focus again, and would give its page no keys.
    if (this.frame.isFrameless) this.session.post('Page.bringToFront')
  }

  hide() {
    this.frame.hide()
  }

  focus() {
    this.frame.focus()
  }

  minimize() {
    this.frame.minimize()
  }

  restore() {
    this.frame.restore()
  }

  maximize() {
    this.frame.maximizedSet(true)
  }

  unmaximize() {
    this.frame.maximizedSet(false)
  }

  fullScreenSet(isFullScreen: boolean) {
    this.frame.fullScreenSet(isFullScreen)
  }

  close() {
    if (!this.isDestroyed) this.emit('closeRequested')
  }

  destroy() {
    if (this.isDestroyed) return
    this.frame.hide()
    this.session.browser.send('Target.closeTarget', { targetId: this.session.targetId }).catch(() => {})
    this.release()
  }

  /** Called when the page no longer exists, after `destroy` or because its browser has ended. */
  release() {
    if (this.isDestroyed) return
    this.isDestroyed = true
    this.channel.release()
    this.frame.release()
    this.emit('closed')
  }

  async pageLoad(path: string) {
    const url = new URL(path, PAGE_ORIGIN).href
    const listening = new AbortController()
    const ended = Promise.race(LOAD_ENDS.map((name) => once(this, name, listening)))
    ended.catch(() => {}) // not awaited when the navigation itself fails
    this.isLoadWanted = true
    try {
      const { errorText, loaderId } = await this.session.send<NavigateResult>('Page.navigate', { url })
      if (errorText) {
        this.emit('loadFailed', { code: -2, description: errorText, url })
        // Chromium now loads its own error page. A navigation that began before that has loaded would be cancelled.
        if (loaderId) await this.session.documentAwait(loaderId)
        throw new Error(`${errorText} loading '${url}'`)
      }
      await ended
    } finally {
      listening.abort()
    }
    if (this.hasPage) return
    this.hasPage = true
    // "Back" must not lead to the empty page with which the window was opened.
    this.session.post('Page.resetNavigationHistory')
  }

  pageReload() {
    this.isLoadWanted = true
    this.session.post('Page.reload')
  }

  pageEvaluate<Value>(expression: string) {
    return this.session.evaluate<Value>(expression)
  }

  eventSend(event: string, ...values: unknown[]) {
    if (!this.isDestroyed) this.channel.eventSend(event, values)
  }

  viewMessageSend(message: ViewMessage) {
    this.channel.messageSend(message)
  }

  zoomFactorGet() {
    return this.zoom.factor
  }

  async zoomFactorSet(factor: number) {
    // A browser without this private API keeps its zoom, and `zoomFactorGet` returns the real one.
    const changed = this.zoom.factorSet(factor).catch(() => this.zoom.read(this.session).catch(() => {}))
    await Promise.race([changed, delay(ZOOM_LIMIT_MS, undefined, { ref: false })])
  }

  developerToolsOpen() {
    const { browser, targetId } = this.session
    if (this.options.hasDeveloperTools) browser.send('Target.openDevTools', { targetId }).catch(() => {})
  }

  private onMessage(message: Exclude<PageMessage, { kind: 'call' }>) {
    if (message.kind === 'dragStart') this.frame.dragStart(message.edge, message.pressedAt)
    else if (message.kind === 'dragMove') this.frame.dragMove()
    else if (message.kind === 'dragEnd') this.frame.dragEnd()
    else if (message.kind === 'viewInput') this.viewInputs.get(message.id)?.(message.input)
    else if (this.frame.isFrameless) this.frame.maximizedSet(!this.isMaximized)
  }

  private onFrameChanged() {
    const before = this.lastState
    const now = this.frame.state
    this.lastState = { ...now }
    if (now.isVisible !== before.isVisible) this.emit(now.isVisible ? 'shown' : 'hidden')
    if (isSeenIn(now) !== isSeenIn(before)) this.emit('seenChanged', isSeenIn(now))
    if (now.isFullScreen !== before.isFullScreen) this.emit(now.isFullScreen ? 'fullScreenEntered' : 'fullScreenLeft')
    if (now.isMaximized !== before.isMaximized) this.emit(now.isMaximized ? 'maximized' : 'unmaximized')
    const isResized = now.bounds.width !== before.bounds.width || now.bounds.height !== before.bounds.height
    if (isResized) this.emit('resized')
    this.frameStateSend()
  }

  private frameStateSend() {
    const isEdgeless = this.frame.isFrameless && !this.isMaximized && !this.isFullScreen
    this.channel.messageSend({ kind: 'frame', isEdgeless })
  }
}

const isSeenIn = ({ isVisible, isMinimized }: FrameState) => isVisible && !isMinimized
