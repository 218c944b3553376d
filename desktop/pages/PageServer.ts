// The program's own origin. It has no server: the browser hands every request of it to the program, which answers
// from the built UI's folder. Nothing of it ever touches the network.
import { readFile } from 'node:fs/promises'
import { LONG_ANSWER_PATH, PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { fileAnswer, type PageAnswer } from './fileAnswer'

interface PausedRequest {
  requestId: string
  frameId: string
  request: { url: string; headers: Record<string, string> }
}

/** What a new window shows until its first page is loaded: nothing, in the program's dark. */
export const BLANK_PATH = '/.window/'
const BLANK_PAGE = '<!doctype html><title>Vantor</title><style>html{background:#0d1117}</style>'

// One message to the browser holds at most 100 MB, and bytes grow by a third on the way.
const PIECE_BYTES = 16 * 1024 * 1024
const PIECES_LIMIT_MS = 60_000

export class PageServer {
  private readonly pieces = new Map<string, Buffer>()
  private lastPiece = 0
  private readonly holds = new Map<string, Promise<unknown>>()

  constructor(
    private readonly folder: string,
    private readonly iconPath: string,
  ) {}

  async start(browser: BrowserProcess) {
    browser.on(':Fetch.requestPaused', (paused: PausedRequest) => this.onRequest(browser, paused))
    await browser.send('Fetch.enable', { patterns: [{ urlPattern: `${PAGE_ORIGIN}/*` }] })
  }

  /** A page may be asked for while its window is still being prepared: it gets no answer before that is done. */
  answersHold(frameId: string, until: Promise<unknown>) {
    this.holds.set(frameId, until)
    until.catch(() => {}) // The page's request fails with it.
  }

  /** Puts a long text where the page can fetch it, once. */
  textOffer(text: string): string[] {
    const bytes = Buffer.from(text)
    const paths: string[] = []
    for (let start = 0; start < bytes.length; start += PIECE_BYTES) {
      const path = `${LONG_ANSWER_PATH}${++this.lastPiece}`
      this.pieces.set(path, bytes.subarray(start, start + PIECE_BYTES))
      paths.push(path)
    }
    // A page that was reloaded meanwhile never comes for them.
    setTimeout(() => {
      for (const path of paths) this.pieces.delete(path)
    }, PIECES_LIMIT_MS).unref()
    return paths
  }

  private async onRequest(browser: BrowserProcess, { requestId, frameId, request }: PausedRequest) {
    try {
      const { status, headers, body } = await this.answerGet(request)
      await this.holds.get(frameId)
      await browser.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: status,
        responseHeaders: Object.entries(headers).map(([name, value]) => ({ name, value })),
        body: body.toString('base64'),
      })
    } catch {
      // A file that cannot be read, or a page that went away while it waited.
      browser.send('Fetch.failRequest', { requestId, errorReason: 'Failed' }).catch(() => {})
    }
  }

  private async answerGet({ url, headers }: PausedRequest['request']): Promise<PageAnswer> {
    const { pathname } = new URL(url)
    const piece = this.pieces.get(pathname)
    if (piece) {
      this.pieces.delete(pathname)
      return { status: 200, headers: { 'content-type': 'application/octet-stream' }, body: piece }
    }
    if (pathname.startsWith(BLANK_PATH))
      return { status: 200, headers: { 'content-type': 'text/html' }, body: Buffer.from(BLANK_PAGE) }
    if (pathname === '/favicon.ico')
      return { status: 200, headers: { 'content-type': 'image/png' }, body: await readFile(this.iconPath) }
    return fileAnswer(this.folder, pathname, headers.Range ?? headers.range)
  }
}
