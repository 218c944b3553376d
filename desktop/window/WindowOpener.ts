// Opens app windows of the browser, hidden until `show`, and finds the system's window that belongs to each page.
import { setTimeout as delay } from 'node:timers/promises'
import pLimit from 'p-limit'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'
import { pageOpen } from '../browser/pageOpen'
import type { Rectangle } from '../Desktop'
import { BLANK_PATH } from '../pages/PageServer'
import { newWindowIntercept } from '../x11/newWindowIntercept'
import type { X11Display } from '../x11/X11Display'
import { ProtocolFrame } from './ProtocolFrame'
import type { WindowFrame } from './WindowFrame'
import { X11Frame } from './X11Frame'
import { zoomWorkerOpen } from './zoomWorkerOpen'

// When the new window is not intercepted in time, it is visible too early and keeps the system's frame.
const CATCH_LIMIT_MS = 3000
/** Not every browser has the private API of the settings page. */
const SETTINGS_LIMIT_MS = 10_000

const FIRST_BOUNDS = { x: 0, y: 0, width: 1280, height: 800 }

export interface OpenedWindow {
  session: PageSession
  frame: WindowFrame
}

interface FoundWindow {
  targetId: string
  /** The X11 window id; null without an X server. */
  wid: number | null
}

/**
 * With it the browser also stays when its last window has closed. `--keep-alive-for-test` would do that, too, but puts an
 * icon of the browser's own into the tray.
 */
export const NO_WINDOW_SWITCH = '--no-startup-window'

export class WindowOpener {
  private readonly oneOpening = pLimit(1)
  private count = 0
  private first: Promise<FoundWindow> | null
  /** Settles when the browser has a window. Before that it opens no hidden page. */
  readonly started: Promise<unknown>
  /** False under Wayland. */
  private readonly canHide: boolean

  /** Must be called right after the browser's start, before its first window exists. */
  constructor(
    private readonly browser: BrowserProcess,
    private readonly display: X11Display | null,
  ) {
    this.canHide = Boolean(display) || process.platform !== 'linux'
    // It opens while the rest of the program starts.
    this.first = this.appWindowOpen(FIRST_BOUNDS)
    this.started = this.first
    this.first.catch(() => {}) // `open` reports it
  }

  /** Opens an empty, hidden window. On X11 it has no frame, unless `isFrameless` is false. */
  async open(bounds: Rectangle, isFrameless = true): Promise<OpenedWindow> {
    const opened = this.first ?? this.appWindowOpen(bounds)
    this.first = null
    const { targetId, wid } = await opened
    const session = await PageSession.attach(this.browser, targetId)
    const frame = wid
      ? new X11Frame(this.display!, wid, bounds, isFrameless)
      : await ProtocolFrame.create(session, bounds, this.canHide)
    return { session, frame }
  }

  private appWindowOpen(bounds: Rectangle): Promise<FoundWindow> {
    const url = `${PAGE_ORIGIN}${BLANK_PATH}${++this.count}`
    return this.openQueued(() => pageOpen(this.browser, url, bounds))
  }

  /** Opens the browser's settings page invisibly: its scripts may change settings that the protocol cannot. */
  async settingsOpen(): Promise<PageSession> {
    const session = this.canHide ? await this.settingsPageOpen() : await zoomWorkerOpen(this.browser)
    await session.conditionAwait('Boolean(globalThis.chrome?.settingsPrivate)', SETTINGS_LIMIT_MS)
    return session
  }

  private async settingsPageOpen() {
    const { targetId } = await this.openQueued(async () => {
      const options = { url: 'chrome://settings/appearance', newWindow: true, background: true }
      const place = this.display ? {} : { windowState: 'minimized' }
      return (await this.browser.send<{ targetId: string }>('Target.createTarget', { ...options, ...place })).targetId
    })
    return PageSession.attach(this.browser, targetId)
  }

  /** Opens one window after another: the next X11 window that appears then belongs to the page that was asked for. */
  private openQueued(open: () => Promise<string>): Promise<FoundWindow> {
    return this.oneOpening(async () => {
      const caught = this.display && newWindowIntercept(this.display, this.browser)
      try {
        const targetId = await open()
        return { targetId, wid: caught && (await Promise.race([caught.found, delay(CATCH_LIMIT_MS, null)])) }
      } finally {
        caught?.end()
      }
    })
  }
}
