// Opens bare windows of the browser, hidden until they are shown, and gives each its frame.
import { setTimeout as delay } from 'node:timers/promises'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'
import { pageOpen } from '../browser/pageOpen'
import type { Rectangle } from '../Desktop'
import { BLANK_PATH } from '../pages/PageServer'
import { windowCatch } from '../x11/windowCatch'
import type { X11Display } from '../x11/X11Display'
import { ProtocolFrame } from './ProtocolFrame'
import type { WindowFrame } from './WindowFrame'
import { X11Frame } from './X11Frame'

// A window that was not caught is seen too early and keeps its frame, which is better than none.
const CATCH_LIMIT_MS = 3000

export interface OpenedWindow {
  session: PageSession
  frame: WindowFrame
}

export class WindowOpener {
  private last: Promise<unknown> = Promise.resolve()
  private count = 0

  constructor(
    private readonly browser: BrowserProcess,
    private readonly display: X11Display | null,
  ) {}

  /** Opens an empty window, hidden until it is shown. Where the system allows it, nothing surrounds the page. */
  open(bounds: Rectangle, isFrameless = true): Promise<OpenedWindow> {
    const url = `${PAGE_ORIGIN}${BLANK_PATH}${++this.count}`
    return this.turnTake(async (found) => {
      const session = await PageSession.attach(this.browser, await pageOpen(this.browser, url, bounds))
      const wid = found && (await Promise.race([found, delay(CATCH_LIMIT_MS, null)]))
      const frame = wid ? new X11Frame(this.display!, wid, bounds, isFrameless) : await ProtocolFrame.create(session)
      return { session, frame }
    })
  }

  /** Opens the browser's settings, whose scripts may change what the protocol cannot. Nobody sees them. */
  settingsOpen(): Promise<PageSession> {
    return this.turnTake(async (found) => {
      const { targetId } = await this.browser.send<{ targetId: string }>('Target.createTarget', {
        url: 'chrome://settings/appearance',
        newWindow: true,
        background: true,
        ...(found ? {} : { windowState: 'minimized' }),
      })
      await (found && Promise.race([found, delay(CATCH_LIMIT_MS)]))
      const session = await PageSession.attach(this.browser, targetId)
      await session.evaluate(`new Promise((resolve) => {
        const look = () => (globalThis.chrome?.settingsPrivate ? resolve() : setTimeout(look, 10))
        look()
      })`)
      return session
    })
  }

  /** One after another, so that every page finds its own window. */
  private turnTake<Value>(open: (found: Promise<number> | null) => Promise<Value>): Promise<Value> {
    const opened = this.last.then(async () => {
      const caught = this.display && windowCatch(this.display, this.browser.processId!)
      try {
        return await open(caught?.found ?? null)
      } finally {
        caught?.end()
      }
    })
    this.last = opened.catch(() => {})
    return opened
  }
}
