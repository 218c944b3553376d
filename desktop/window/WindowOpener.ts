// Opens bare windows of the browser, hidden until they are shown, and gives each its frame.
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

  /** One after another, so that every window finds its own page. */
  open(bounds: Rectangle): Promise<OpenedWindow> {
    const opened = this.last.then(() => this.openNow(bounds))
    this.last = opened.catch(() => {})
    return opened
  }

  private async openNow(bounds: Rectangle): Promise<OpenedWindow> {
    const url = `${PAGE_ORIGIN}${BLANK_PATH}${++this.count}`
    const caught = this.display && windowCatch(this.display, this.browser.processId!)
    try {
      const targetId = await pageOpen(this.browser, url, bounds)
      const session = await PageSession.attach(this.browser, targetId)
      const frame =
        this.display && caught
          ? new X11Frame(this.display, await caught.found, bounds)
          : await ProtocolFrame.create(session)
      return { session, frame }
    } finally {
      caught?.end()
    }
  }
}
