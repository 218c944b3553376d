// A small window with a document of the program's own: no bridge, and the system's frame around it.
import { setTimeout as delay } from 'node:timers/promises'
import { isDeepStrictEqual } from 'node:util'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { PageSession } from '../browser/PageSession'
import type { NoticeWindow, Rectangle } from '../Desktop'
import { BLANK_PATH } from '../pages/PageServer'
import { colourOf } from '../window/colourOf'
import { pageZoomGet } from '../window/PageZoom'
import type { WindowFrame } from '../window/WindowFrame'
import type { WindowOpener } from '../window/WindowOpener'
import { SMALL_WINDOW_COLOUR, SMALL_WINDOW_STYLE } from './smallWindowStyle'

export interface SmallWindowHost {
  opener: WindowOpener
  workArea: Rectangle
  /** The X11 window of which this one is a modal dialog. */
  parent?: number | null
}

export interface NoticeOptions {
  /** Size of the page at 100 % zoom. The window grows and shrinks with the player's zoom. */
  width: number
  height: number
  title: string
  /** What the window shows, with the styles that only it needs. */
  html: string
}

// The page is measured only once its font is loaded. A missing font is replaced at once.
const FONT_AWAIT = `document.fonts.load('14px Inter').then(() => {}, () => {})`

/** How long a system may take to draw the frame of a window that is shown. */
const FRAME_LOOKS = 10
const FRAME_LOOK_MS = 100

export class SmallWindow implements NoticeWindow {
  isDestroyed = false
  private isClosing = false
  private zoom = 1
  private height = 0
  /** What the window needs besides its page. */
  private edges = { width: 0, height: 0 }
  /** Settles when the window is gone, whoever closed it. */
  readonly closed: Promise<void>

  private constructor(
    private readonly session: PageSession,
    private readonly frame: WindowFrame,
    private readonly workArea: Rectangle,
    private readonly width: number,
  ) {
    const { browser, targetId } = session
    this.closed = new Promise((resolve) => {
      const onGone = (target?: { targetId?: string }) => {
        if (target?.targetId && target.targetId !== targetId) return
        browser.off(':Target.targetDestroyed', onGone)
        browser.off('exit', onGone)
        this.isDestroyed = true
        frame.release()
        session.release()
        resolve()
      }
      browser.on(':Target.targetDestroyed', onGone)
      browser.on('exit', onGone)
    })
  }

  static async open(host: SmallWindowHost, options: NoticeOptions): Promise<SmallWindow> {
    const window = await SmallWindow.openHidden(host, options)
    await window.pin()
    window.show()
    return window
  }

  static async openHidden(
    { opener, workArea, parent }: SmallWindowHost,
    { width, height, title, html }: NoticeOptions,
  ): Promise<SmallWindow> {
    const { session, frame } = await opener.open(centred({ width, height }, workArea), false)
    if (parent) frame.parentSet?.(parent)
    const window = new SmallWindow(session, frame, workArea, width)
    await session.pageGoTo(`${PAGE_ORIGIN}${BLANK_PATH}small`)
    window.zoom = await pageZoomGet(session)
    window.heightSet(height)
    await session.send('Emulation.setDefaultBackgroundColorOverride', { color: colourOf(SMALL_WINDOW_COLOUR) })
    const page = `<!doctype html><html lang="en"><meta charset="utf-8"><style>${SMALL_WINDOW_STYLE}</style>${html}`
    await session.send('Page.setDocumentContent', { frameId: session.targetId, html: page })
    await Promise.all([window.titleSet(title), window.evaluate(FONT_AWAIT)])
    return window
  }

  /** Only the program closes it: a `beforeunload` listener objects to every other attempt (see `closeWatch`). */
  private async pin() {
    const { frame, session } = this
    frame.pin?.()
    session.on('Page.javascriptDialogOpening', () =>
      session.post('Page.handleJavaScriptDialog', { accept: this.isClosing }),
    )
    await session.send('Page.enable')
    const objection = `addEventListener('beforeunload', (event) => event.preventDefault())`
    // Chromium ignores `beforeunload` listeners of pages without a user gesture.
    await session.evaluate(objection, { userGesture: true })
  }

  show() {
    this.frame.show()
    this.frame.focus()
    if (this.frame.areBoundsOuter) this.edgesFollow().catch(() => {}) // The window has just gone.
  }

  heightSet(height: number) {
    this.height = height
    this.boundsSet()
  }

  private boundsSet() {
    const { width, height, zoom, edges, workArea } = this
    this.frame.boundsSet(centred({ width: width * zoom + edges.width, height: height * zoom + edges.height }, workArea))
  }

  private async edgesFollow() {
    for (let look = 0; look < FRAME_LOOKS && !this.isDestroyed; look++) {
      await delay(FRAME_LOOK_MS)
      const size = `{ width: outerWidth - innerWidth * ${this.zoom}, height: outerHeight - innerHeight * ${this.zoom} }`
      const edges = await this.session.evaluate<typeof this.edges>(`(${size})`)
      if (isDeepStrictEqual(edges, this.edges)) continue
      this.edges = edges
      this.boundsSet()
    }
  }

  async titleSet(title: string) {
    await this.evaluate(`document.title = ${JSON.stringify(title)}`)
  }

  /** Resolves to undefined when the window is closed first. */
  evaluate(expression: string): Promise<unknown> {
    return Promise.race([this.session.evaluate(expression), this.closed]).catch((error) => {
      if (!this.isDestroyed) throw error
    })
  }

  destroy() {
    if (this.isDestroyed) return
    this.isClosing = true
    this.frame.hide()
    this.session.browser.send('Target.closeTarget', { targetId: this.session.targetId }).catch(() => {})
  }
}

function centred(size: { width: number; height: number }, area: Rectangle): Rectangle {
  const width = Math.min(Math.ceil(size.width), area.width)
  const height = Math.min(Math.ceil(size.height), area.height)
  const place = (start: number, room: number, length: number) => start + Math.round((room - length) / 2)
  return { x: place(area.x, area.width, width), y: place(area.y, area.height, height), width, height }
}
