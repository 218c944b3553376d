import { setTimeout as delay } from 'node:timers/promises'
import type { BrowserProcess } from './BrowserProcess'

interface EvaluateResult {
  result: { value?: unknown }
  exceptionDetails?: { text: string; exception?: { description?: string } }
}

interface FrameTree {
  frameTree: { frame: { loaderId: string } }
}

const DOCUMENT_LIMIT_MS = 3000

/** A DevTools session with one page of the browser. */
export class PageSession {
  private constructor(
    readonly browser: BrowserProcess,
    readonly targetId: string,
    private readonly sessionId: string,
  ) {}

  static async attach(browser: BrowserProcess, targetId: string): Promise<PageSession> {
    const { sessionId } = await browser.send<{ sessionId: string }>('Target.attachToTarget', {
      targetId,
      flatten: true,
    })
    return new PageSession(browser, targetId, sessionId)
  }

  send<Result = unknown>(method: string, parameters: object = {}): Promise<Result> {
    return this.browser.send<Result>(method, parameters, this.sessionId)
  }

  /** Sends a command whose failure does not matter, such as an answer to a page that has just been closed. */
  post(method: string, parameters: object = {}) {
    this.send(method, parameters).catch(() => {})
  }

  on<Parameters>(method: string, listener: (parameters: Parameters) => void) {
    this.browser.on(`${this.sessionId}:${method}`, listener)
  }

  once<Parameters>(method: string, listener: (parameters: Parameters) => void) {
    this.browser.once(`${this.sessionId}:${method}`, listener)
  }

  /** Removes all listeners of the session. */
  release() {
    for (const name of this.browser.eventNames())
      if (typeof name === 'string' && name.startsWith(`${this.sessionId}:`)) this.browser.removeAllListeners(name)
  }

  /** Navigates, and waits until the page is loaded. A navigation that was still running is cancelled by it. */
  async pageGoTo(url: string) {
    await this.send('Page.navigate', { url })
    await this.conditionAwait(`location.href === ${JSON.stringify(url)} && document.readyState === 'complete'`)
  }

  /** Waits until the expression is true in the page. One that asks only once is lost when the next document comes. */
  async conditionAwait(expression: string, limitMs = Number.POSITIVE_INFINITY) {
    for (const endsAt = Date.now() + limitMs; this.browser.isRunning && Date.now() < endsAt; await delay(5))
      if (await this.evaluate<boolean>(expression).catch(() => false)) return
  }

  /** Waits until the document of a navigation has replaced the one before, if it does so soon. */
  async documentAwait(loaderId: string) {
    for (const endsAt = Date.now() + DOCUMENT_LIMIT_MS; Date.now() < endsAt; await delay(5)) {
      const answer = await this.send<FrameTree>('Page.getFrameTree').catch(() => null)
      if (!answer || answer.frameTree.frame.loaderId === loaderId) return
    }
  }

  async evaluate<Value>(expression: string, options: { userGesture?: boolean } = {}): Promise<Value> {
    const { result, exceptionDetails } = await this.send<EvaluateResult>('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
      ...options,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value as Value
  }
}
