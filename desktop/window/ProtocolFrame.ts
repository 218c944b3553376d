// The system's window, controlled through the DevTools protocol: for Windows, macOS and Wayland. It keeps the system's
// frame, and hiding it means minimising it.
import { EventEmitter } from 'node:events'
import type { PageSession } from '../browser/PageSession'
import type { Rectangle } from '../Desktop'
import type { FrameState, WindowFrame } from './WindowFrame'

// The protocol has no events about windows.
const POLL_INTERVAL_MS = 400

type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

interface WindowInfo {
  windowId: number
  bounds: { left: number; top: number; width: number; height: number; windowState: WindowState }
}

export class ProtocolFrame extends EventEmitter<{ changed: [] }> implements WindowFrame {
  readonly isFrameless = false
  readonly state: FrameState
  private readonly timer: NodeJS.Timeout
  private minimum = { width: 0, height: 0 }
  private shownState: WindowState = 'normal'

  private constructor(
    private readonly session: PageSession,
    private readonly info: WindowInfo,
  ) {
    super()
    const { left: x, top: y, width, height } = info.bounds
    this.state = {
      isVisible: true,
      isMinimized: false,
      isMaximized: false,
      isFullScreen: false,
      bounds: { x, y, width, height },
    }
    this.timer = setInterval(() => this.refresh().catch(() => {}), POLL_INTERVAL_MS).unref()
  }

  static async create(session: PageSession): Promise<ProtocolFrame> {
    const info = await session.browser.send<WindowInfo>('Browser.getWindowForTarget', { targetId: session.targetId })
    const frame = new ProtocolFrame(session, info)
    frame.hide()
    return frame
  }

  show() {
    this.state.isVisible = true
    this.stateSet(this.shownState)
    this.focus()
  }

  hide() {
    this.state.isVisible = false
    this.stateSet('minimized')
  }

  focus() {
    this.session.post('Page.bringToFront')
  }

  minimize() {
    this.stateSet('minimized')
  }

  restore() {
    if (this.state.isMinimized) this.stateSet(this.shownState)
  }

  maximizedSet(isMaximized: boolean) {
    this.shownStateSet(isMaximized ? 'maximized' : 'normal')
  }

  fullScreenSet(isFullScreen: boolean) {
    this.shownStateSet(isFullScreen ? 'fullscreen' : 'normal')
  }

  boundsSet(bounds: Rectangle) {
    const { x: left, y: top, width, height } = bounds
    this.state.bounds = bounds
    this.boundsSend({ left, top, width, height })
  }

  minimumSizeSet(width: number, height: number) {
    this.minimum = { width, height }
  }

  // The system's frame moves and resizes the window by itself.
  dragStart() {}
  dragMove() {}
  dragEnd() {}

  release() {
    clearInterval(this.timer)
  }

  private shownStateSet(state: WindowState) {
    this.shownState = state
    if (this.state.isVisible) this.stateSet(state)
    else this.stateApply(state, true)
  }

  private stateSet(windowState: WindowState) {
    this.boundsSend({ windowState })
    this.stateApply(windowState, true)
  }

  private boundsSend(bounds: object) {
    this.session.browser.send('Browser.setWindowBounds', { windowId: this.info.windowId, bounds }).catch(() => {})
  }

  private stateApply(state: WindowState, isWanted = false) {
    this.state.isMinimized = state === 'minimized' && this.state.isVisible
    if (state !== 'minimized') {
      if (!isWanted) this.shownState = state
      this.state.isMaximized = state === 'maximized'
      this.state.isFullScreen = state === 'fullscreen'
    }
    this.emit('changed')
  }

  private async refresh() {
    const { windowId } = this.info
    const { bounds } = await this.session.browser.send<WindowInfo>('Browser.getWindowBounds', { windowId })
    const { left: x, top: y, windowState } = bounds
    if (windowState === 'minimized' || !this.state.isVisible) return this.stateApply(windowState)
    const width = Math.max(bounds.width, this.minimum.width)
    const height = Math.max(bounds.height, this.minimum.height)
    if (windowState === 'normal' && (width > bounds.width || height > bounds.height)) this.boundsSend({ width, height })
    this.state.bounds = { x, y, width, height }
    this.stateApply(windowState)
  }
}
