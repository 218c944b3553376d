// Opens bare windows of the browser, hidden until they are shown, and gives each its frame.
import { setTimeout as delay } from 'node:timers/promises'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'
import { pageAwait, pageOpen } from '../browser/pageOpen'
import type { Rectangle } from '../Desktop'
import { BLANK_PATH } from '../pages/PageServer'
import { windowCatch } from '../x11/windowCatch'
import type { X11Display } from '../x11/X11Display'
import { ProtocolFrame } from './ProtocolFrame'
import type { WindowFrame } from './WindowFrame'
import { X11Frame } from './X11Frame'

// A window that was not caught is seen too early and keeps its frame, which is better than none.
const CATCH_LIMIT_MS = 3000

const FIRST_URL = `${PAGE_ORIGIN}${BLANK_PATH}0`

export interface OpenedWindow {
  session: PageSession
  frame: WindowFrame
}

interface FoundWindow {
  targetId: string
  /** Its number on the X server; null where there is none. */
  wid: number | null
}

/** What the browser has to be told at its start, so that it brings the first window with it: that saves 150 ms. */
export const firstWindowSwitches = [`--app=${FIRST_URL}`, '--keep-alive-for-test']

export class WindowOpener {
  private last: Promise<unknown> = Promise.resolve()
  private count = 0
  private first: Promise<FoundWindow> | null

  /** Has to be made before the browser had the time to open its first window. */
  constructor(
    private readonly browser: BrowserProcess,
    private readonly display: X11Display | null,
  ) {
    this.first = this.turnTake(() => pageAwait(browser, FIRST_URL))
    this.first.catch(() => {}) // whoever asks for the window hears it
  }

  /** Opens an empty window, hidden until it is shown. Where the system allows it, nothing surrounds the page. */
  async open(bounds: Rectangle, isFrameless = true): Promise<OpenedWindow> {
    const url = `${PAGE_ORIGIN}${BLANK_PATH}${++this.count}`
    const opened = this.first ?? this.turnTake(() => pageOpen(this.browser, url, bounds))
    this.first = null
    const { targetId, wid } = await opened
    const session = await PageSession.attach(this.browser, targetId)
    const frame = wid ? new X11Frame(this.display!, wid, bounds, isFrameless) : await ProtocolFrame.create(session)
    return { session, frame }
  }

  /** Opens the browser's settings, whose scripts may change what the protocol cannot. Nobody sees them. */
  async settingsOpen(): Promise<PageSession> {
    const { targetId } = await this.turnTake(async () => {
      const options = { url: 'chrome://settings/appearance', newWindow: true, background: true }
      const place = this.display ? {} : { windowState: 'minimized' }
      return (await this.browser.send<{ targetId: string }>('Target.createTarget', { ...options, ...place })).targetId
    })
    const session = await PageSession.attach(this.browser, targetId)
    await session.evaluate(`new Promise((resolve) => {
      const look = () => (globalThis.chrome?.settingsPrivate ? resolve() : setTimeout(look, 10))
      look()
    })`)
    return session
  }

  /** One after another, so that every page finds its own window. */
  private turnTake(open: () => Promise<string>): Promise<FoundWindow> {
    const opened = this.last.then(async () => {
      const caught = this.display && windowCatch(this.display, this.browser.processId!)
      try {
        const targetId = await open()
        return { targetId, wid: caught && (await Promise.race([caught.found, delay(CATCH_LIMIT_MS, null)])) }
      } finally {
        caught?.end()
      }
    })
    this.last = opened.catch(() => {})
    return opened
  }
}
