// The system's window, controlled through the DevTools protocol: for Windows, macOS and Wayland. It keeps the system's
// frame, and hiding it means minimising it. Under Wayland only the player can bring a minimised window back, so there it
// is visible from its opening to its end.
import { EventEmitter } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'
import { isDeepStrictEqual } from 'node:util'
import type { PageSession } from '../browser/PageSession'
import type { Rectangle } from '../Desktop'
import type { FrameState, WindowFrame } from './WindowFrame'

// The protocol has no events about windows.
const POLL_INTERVAL_MS = 400
// Some systems take their time for a step, such as a Mac for full screen.
const STEP_LOOK_MS = 20
const STEP_LIMIT_MS = 1500
/** More than any change takes, as a step may have to be repeated. */
const STEPS = 6

type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen'

interface WindowInfo {
  windowId: number
  bounds: { left: number; top: number; width: number; height: number; windowState: WindowState }
}

export class ProtocolFrame extends EventEmitter<{ changed: [] }> implements WindowFrame {
  readonly isFrameless = false
  readonly areBoundsOuter = true
  /** What the program has asked for, or what the player has made of the window since. */
  readonly state: FrameState
  /** What the last look has found. */
  private found: WindowState
  private readonly windowId: number
  /** Not yet handed to the browser. */
  private newBounds: Rectangle | null
  private readonly timer: NodeJS.Timeout
  private minimum = { width: 0, height: 0 }
  private carryingOut: Promise<void> | null = null
  private stepsLeft = 0
  private isReleased = false

  private constructor(
    private readonly session: PageSession,
    { windowId, bounds: { windowState } }: WindowInfo,
    bounds: Rectangle,
    private readonly canHide: boolean,
  ) {
    super()
    this.windowId = windowId
    this.found = windowState
    this.newBounds = bounds
    this.state = { isVisible: !canHide, isMinimized: false, isMaximized: false, isFullScreen: false, bounds }
    this.timer = setInterval(() => this.playerFollow(), POLL_INTERVAL_MS).unref()
    this.carryOut()
  }

  /** Gives the page's window its bounds and, where it can, hides it. */
  static async create(session: PageSession, bounds: Rectangle, canHide: boolean): Promise<ProtocolFrame> {
    const { browser, targetId } = session
    return new ProtocolFrame(
      session,
      await browser.send<WindowInfo>('Browser.getWindowForTarget', { targetId }),
      bounds,
      canHide,
    )
  }

  show() {
    this.stateChange({ isVisible: true, isMinimized: false })
    this.focus()
  }

  hide() {
    if (this.canHide) this.stateChange({ isVisible: false, isMinimized: false })
  }

  focus() {
    // The browser brings a minimised window back for this, which must not happen in the middle of other steps.
    Promise.resolve(this.carryingOut).then(() => {
      if (this.state.isVisible && !this.state.isMinimized && !this.isReleased) this.session.post('Page.bringToFront')
    })
  }

  minimize() {
    if (this.state.isVisible) this.stateChange({ isMinimized: true })
  }

  restore() {
    this.stateChange({ isMinimized: false })
  }

  maximizedSet(isMaximized: boolean) {
    this.stateChange({ isMaximized })
  }

  fullScreenSet(isFullScreen: boolean) {
    this.stateChange({ isFullScreen })
  }

  boundsSet(bounds: Rectangle) {
    this.newBounds = bounds
    this.stateChange({ bounds })
  }

  minimumSizeSet(width: number, height: number) {
    this.minimum = { width, height }
  }

  // The system's frame moves and resizes the window by itself.
  dragStart() {}
  dragMove() {}
  dragEnd() {}

  release() {
    this.isReleased = true
    clearInterval(this.timer)
  }

  private stateChange(change: Partial<FrameState>) {
    this.stateTake(change)
    this.carryOut()
  }

  private stateTake(change: Partial<FrameState>) {
    const before = { ...this.state }
    Object.assign(this.state, change)
    if (!isDeepStrictEqual(before, this.state)) this.emit('changed')
  }

  /** Brings the window to what `state` says. Settles when it is there, or cannot be brought there. */
  private carryOut(): Promise<void> {
    this.stepsLeft = STEPS
    this.carryingOut ??= this.stepsTake().catch(() => {}) // The window has just gone.
    return this.carryingOut
  }

  private async stepsTake() {
    try {
      await this.look()
      for (let step = this.stepGet(); step && this.stepsLeft > 0 && !this.isReleased; step = this.stepGet()) {
        this.stepsLeft--
        await this.stepTake(step)
      }
    } finally {
      // At once, so that a wish that comes now is carried out, too.
      this.carryingOut = null
    }
  }

  private async stepTake(step: Partial<WindowInfo['bounds']>) {
    const before = this.found
    this.boundsSend(step)
    if (!step.windowState) {
      this.newBounds = null
      return
    }
    const endsAt = Date.now() + STEP_LIMIT_MS
    await this.look()
    while (this.found === before && Date.now() < endsAt) {
      await delay(STEP_LOOK_MS)
      await this.look()
    }
  }

  /**
   * Chromium leaves full screen, and brings a minimised window back, only to the normal state. It sets bounds only in
   * that state, too: in every other it takes them for the wish to return to it, and forgets them.
   */
  private stepGet(): Partial<WindowInfo['bounds']> | null {
    const { found, newBounds } = this
    const wanted = this.windowStateWanted()
    if (newBounds && found === 'normal') {
      const { x: left, y: top, width, height } = newBounds
      return { left, top, width, height }
    }
    if (found === wanted) return null
    const isOneStep = found === 'normal' || (found === 'maximized' && !newBounds)
    return { windowState: isOneStep ? wanted : 'normal' }
  }

  private windowStateWanted(): WindowState {
    const { isVisible, isMinimized, isMaximized, isFullScreen } = this.state
    if (!isVisible || isMinimized) return 'minimized'
    if (isFullScreen) return 'fullscreen'
    return isMaximized ? 'maximized' : 'normal'
  }

  private boundsSend(bounds: Partial<WindowInfo['bounds']>) {
    // The next look shows what has become of it.
    this.session.browser.send('Browser.setWindowBounds', { windowId: this.windowId, bounds }).catch(() => {})
  }

  private async look() {
    const { windowId } = this
    const { bounds } = await this.session.browser.send<WindowInfo>('Browser.getWindowBounds', { windowId })
    this.found = bounds.windowState
    return bounds
  }

  /** Takes over what the player has done with the system's own buttons, edges and taskbar. */
  private async playerFollow() {
    if (this.carryingOut) return
    const before = this.found
    const bounds = await this.look().catch(() => null) // The window has just gone.
    if (!bounds || this.carryingOut) return
    const { found, state } = this
    if (found === 'minimized') return this.stateTake({ isMinimized: state.isVisible })
    // The window comes back as it was left, though the system knows nothing of its full screen.
    if (before === 'minimized') return this.stateChange({ isVisible: true, isMinimized: false })
    // Until it was seen minimised, a hidden window is on its way there.
    if (!state.isVisible) return
    const width = Math.max(bounds.width, this.minimum.width)
    const height = Math.max(bounds.height, this.minimum.height)
    if (found === 'normal' && (width > bounds.width || height > bounds.height)) this.boundsSend({ width, height })
    this.stateTake({
      bounds: { x: bounds.left, y: bounds.top, width, height },
      isMinimized: false,
      isFullScreen: found === 'fullscreen',
      isMaximized: found === 'fullscreen' ? state.isMaximized : found === 'maximized',
    })
  }
}
