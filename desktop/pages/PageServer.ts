// Answers all requests to the program's own origin from the built UI's folder. The browser intercepts them (`Fetch`
// domain of the DevTools protocol), so there is no server and no network.
import { readFile } from 'node:fs/promises'
import { LONG_ANSWER_PATH, PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { BrowserProcess } from '../browser/BrowserProcess'
import { type PausedRequest, sentRequestOf } from '../browser/pausedRequest'
import { requestFulfill } from '../browser/requestRuleApply'
import type { RequestRule } from '../Desktop'
import { fileAnswer, type PageAnswer } from './fileAnswer'

/** An empty dark page, which a new window shows until its first page is loaded. */
export const BLANK_PATH = '/.window/'
const BLANK_PAGE = '<!doctype html><title>Vantor</title><style>html{background:#0d1117}</style>'

// One message to the browser may have 100 MB, and base64 makes the bytes a third longer.
const PIECE_BYTES = 16 * 1024 * 1024
const PIECES_LIMIT_MS = 60_000

export class PageServer {
  private requestRule: RequestRule | null = null
  private readonly pieces = new Map<string, Buffer>()
  private lastPiece = 0
  private readonly responseDelays = new Map<string, Promise<unknown>>()

  constructor(
    private readonly folder: string,
    private readonly iconPath: string,
  ) {}

  async start(browser: BrowserProcess) {
    browser.on(':Fetch.requestPaused', (paused: PausedRequest) => this.onRequest(browser, paused))
    const urlPatterns = [`${PAGE_ORIGIN}/*`, ...(this.requestRule ? [this.requestRule.urlPattern] : [])]
    await browser.send('Fetch.enable', { patterns: urlPatterns.map((urlPattern) => ({ urlPattern })) })
  }

  /** Has to be set before the start. */
  requestRuleSet(rule: RequestRule) {
    this.requestRule = rule
  }

  /** Delays the responses to a frame until its window is prepared, such as the bridge's script registered. */
  responsesDelay(frameId: string, until: Promise<unknown>) {
    this.responseDelays.set(frameId, until)
    until.catch(() => {}) // `onRequest` reports it.
  }

  /** Stores a long answer in pieces, each of which the page can fetch once, and returns their paths. */
  longTextStore(text: string): string[] {
    const bytes = Buffer.from(text)
    const paths: string[] = []
    for (let start = 0; start < bytes.length; start += PIECE_BYTES) {
      const path = `${LONG_ANSWER_PATH}${++this.lastPiece}`
      this.pieces.set(path, bytes.subarray(start, start + PIECE_BYTES))
      paths.push(path)
    }
    // A page that was reloaded meanwhile never fetches them.
    setTimeout(() => {
      for (const path of paths) this.pieces.delete(path)
    }, PIECES_LIMIT_MS).unref()
    return paths
  }

  private async onRequest(browser: BrowserProcess, { requestId, frameId, request }: PausedRequest) {
    try {
      const isOwn = request.url.startsWith(`${PAGE_ORIGIN}/`)
      const answer = isOwn ? await this.answerGet(request) : await this.requestRule?.answer(sentRequestOf(request))
      if (!answer) {
        await browser.send('Fetch.continueRequest', { requestId })
        return
      }
      await this.responseDelays.get(frameId)
      await requestFulfill(browser, requestId, answer)
    } catch {
      // The file cannot be read, or the page was closed meanwhile.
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
