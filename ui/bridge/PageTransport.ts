// The page's side of the connection to the core. The page sends texts through a DevTools binding, and the window
// answers by calling the receiver in the page.
import { PAGE_BINDING, PAGE_RECEIVER, type PageMessage, type WindowMessage } from '../../common/bridge/pageMessages'
import { type PlainData, plainDataPack, plainDataUnpack } from '../../common/bridge/plainData'
import type { ViewMessage } from '../../common/bridge/viewMessages'
import type { IpcTransport } from '../../common/channel/ipcCreate'
import { bytesCodec } from './bytesCodec'
import { settingTake } from './settingTake'

type Binding = (text: string) => void
type Listener = (...values: unknown[]) => void

interface Waiting {
  resolve(value: unknown): void
  reject(error: Error): void
}

/** Reads the binding and removes it, so that the page's own scripts cannot call it. */
export const bindingTake = () => settingTake<Binding>(PAGE_BINDING)

export class PageTransport implements IpcTransport {
  private readonly waiting = new Map<number, Waiting>()
  private readonly listeners = new Map<string, Set<Listener>>()
  private readonly fetch = window.fetch.bind(window)
  private lastId = 0
  /** Hears of the web pages that are laid over this one. */
  onView: (message: ViewMessage) => void = () => {}
  /** Hears whether the page has to draw edges to resize the window by. */
  onFrame: (hasEdges: boolean) => void = () => {}

  constructor(private readonly binding: Binding) {
    Object.defineProperty(window, PAGE_RECEIVER, { value: (text: string) => this.onMessage(JSON.parse(text)) })
  }

  invoke(channel: string, values: unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const data = plainDataPack(values, bytesCodec)
      const id = ++this.lastId
      this.waiting.set(id, { resolve, reject })
      this.messageSend({ kind: 'call', id, channel, data })
    })
  }

  send(channel: string, value?: unknown) {
    this.messageSend({ kind: 'call', channel, data: plainDataPack(value, bytesCodec) })
  }

  on(event: string, listener: Listener) {
    // A wrapper of its own for each subscription: the same function may subscribe twice and unsubscribe once.
    const own: Listener = (...values) => listener(...values)
    const listeners = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, listeners.add(own))
    return () => void listeners.delete(own)
  }

  messageSend(message: PageMessage) {
    this.binding(JSON.stringify(message))
  }

  private onMessage(message: WindowMessage) {
    if (message.kind === 'event') this.onEvent(message.event, message.data)
    else if (message.kind === 'frame') this.onFrame(message.isEdgeless)
    else if (message.kind === 'longAnswer') this.longAnswerFetch(message.id, message.paths)
    else if (message.kind === 'answer') this.onAnswer(message)
    else this.onView(message)
  }

  private onAnswer({ id, data, error }: Extract<WindowMessage, { kind: 'answer' }>) {
    const call = this.waiting.get(id)
    this.waiting.delete(id)
    if (error !== undefined) call?.reject(new Error(error))
    else call?.resolve(data && plainDataUnpack(data, bytesCodec))
  }

  private async longAnswerFetch(id: number, paths: string[]) {
    try {
      const pieces = await Promise.all(paths.map(async (path) => (await this.fetch(path)).blob()))
      this.onAnswer({ kind: 'answer', id, data: await new Response(new Blob(pieces)).json() })
    } catch (error) {
      this.onAnswer({ kind: 'answer', id, error: `The answer was lost: ${error}` })
    }
  }

  private onEvent(event: string, data: PlainData) {
    const values = plainDataUnpack(data, bytesCodec) as unknown[]
    for (const listener of [...(this.listeners.get(event) ?? [])]) {
      try {
        listener(...values)
      } catch (error) {
        // One broken listener must not keep the others from hearing the event.
        reportError(error)
      }
    }
  }
}
