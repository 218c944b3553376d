// The window's end of the channel between page and core. It accepts messages only from the main frame while that shows
// the program's own origin: frames inside the page may run foreign scripts.
import {
  PAGE_BINDING,
  PAGE_ORIGIN,
  PAGE_RECEIVER,
  type PageMessage,
  type WindowMessage,
} from '../../common/bridge/pageMessages'
import { plainDataPack, plainDataUnpack } from '../../common/bridge/plainData'
import type { PageSession } from '../browser/PageSession'
import type { PageHandlers } from '../Desktop'
import type { PageServer } from '../pages/PageServer'
import { bytesCodec } from './bytesCodec'

interface ExecutionContext {
  id: number
  origin: string
  auxData: { frameId: string; isDefault: boolean }
}

type CallMessage = Extract<PageMessage, { kind: 'call' }>

const LONG_TEXT_LENGTH = 256 * 1024
// While a session is attached, the browser keeps every object that the page logs to the console.
const LOG_RELEASE_INTERVAL_MS = 60_000

export class PageChannel {
  /**
   * Null while the main frame shows no page of the program's origin; messages in both directions
   * are then dropped.
   */
  private pageContextId: number | null = null
  private readonly logReleaseTimer: NodeJS.Timeout

  constructor(
    private readonly session: PageSession,
    private readonly server: PageServer,
    private readonly handlers: PageHandlers,
    private readonly onWindowMessage: (message: Exclude<PageMessage, CallMessage>) => void,
  ) {
    session.on<{ context: ExecutionContext }>('Runtime.executionContextCreated', ({ context }) => {
      const { frameId, isDefault } = context.auxData
      // Needs all three: the main frame, its default context rather than an isolated one, and the
      // program's origin.
      if (frameId === session.targetId && isDefault && context.origin === PAGE_ORIGIN) this.pageContextId = context.id
    })
    session.on<{ executionContextId: number }>('Runtime.executionContextDestroyed', ({ executionContextId }) => {
      // Contexts of inner frames end too, and must not cut off the page that is showing.
      if (executionContextId === this.pageContextId) this.pageContextId = null
    })
    session.on<{ name: string; payload: string; executionContextId: number }>(
      'Runtime.bindingCalled',
      ({ name, payload, executionContextId }) => {
        // The browser offers the binding to inner frames as well, so the calling context decides
        // whether a message counts.
        if (name === PAGE_BINDING && executionContextId === this.pageContextId) this.onMessage(payload)
      },
    )
    this.logReleaseTimer = setInterval(() => session.post('Runtime.discardConsoleEntries'), LOG_RELEASE_INTERVAL_MS)
    // Keeps this timer alone from holding the process open.
    this.logReleaseTimer.unref()
  }

  /**
   * `Runtime.enable` also reports contexts that already exist, so the constructor must have added
   * its listeners before this runs.
   */
  async start() {
    await Promise.all([
      this.session.send('Runtime.enable'),
      this.session.send('Runtime.addBinding', { name: PAGE_BINDING }),
    ])
  }

  eventSend(event: string, values: unknown[]) {
    this.messageSend({ kind: 'event', event, data: plainDataPack(values, bytesCodec) })
  }

  messageSend(message: WindowMessage) {
    // Nothing is queued for a page that is not there yet, which is why the window sends its frame
    // state again on `pageLoaded`.
    if (this.pageContextId !== null) this.textSend(JSON.stringify(message), this.pageContextId)
  }

  release() {
    clearInterval(this.logReleaseTimer)
  }

  private onMessage(payload: string) {
    const message = JSON.parse(payload) as PageMessage
    if (message.kind === 'call') this.onCall(message)
    else this.onWindowMessage(message)
  }

  private async onCall({ id, channel, data }: CallMessage) {
    // Noted before the handler runs, since the page may have been replaced by the time the answer
    // is ready.
    const contextId = this.pageContextId
    const values = plainDataUnpack(data, bytesCodec)
    // A call without an id expects no answer, so it goes to `onSend` and nothing is sent back.
    if (id === undefined) return this.handlers.onSend(channel, values)
    const text = await this.answerGet(id, channel, values as unknown[])
    // After a reload, call ids start from 1 again: a late answer must not reach the new page.
    if (contextId !== null && contextId === this.pageContextId) this.textSend(text, contextId)
  }

  private async answerGet(id: number, channel: string, values: unknown[]): Promise<string> {
    try {
      const data = plainDataPack(await this.handlers.onInvoke(channel, values), bytesCodec)
      const text = JSON.stringify(data)
      // `text` is JSON already and is set in as it stands, which saves encoding it twice. From
      // 262,144 characters on, the page gets paths instead of the data.
      if (text.length < LONG_TEXT_LENGTH) return `{"kind":"answer","id":${id},"data":${text}}`
      const paths = this.server.longTextStore(text)
      return JSON.stringify({ kind: 'longAnswer', id, paths } satisfies WindowMessage)
    } catch (error) {
      // A failure travels back as an answer too, or the page would wait on its call forever. Only
      // the message is passed on, without the stack.
      const message = error instanceof Error ? error.message : String(error)
      return JSON.stringify({ kind: 'answer', id, error: message } satisfies WindowMessage)
    }
  }

  private textSend(text: string, contextId: number) {
    // The second `JSON.stringify` turns the text into a quoted string literal, so that quotes and
    // backslashes in the data cannot end it and run as code. The receiver gets a string.
    this.session.post('Runtime.evaluate', { expression: `${PAGE_RECEIVER}(${JSON.stringify(text)})`, contextId })
  }
}
