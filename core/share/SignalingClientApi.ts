// Keeps a connection to the service's inbox for this computer. Through it the player's browsers elsewhere ask for games
// that lie here.
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { SignalingClientCalls, SignalingStatus } from '../../common/channel/signalingClient'
import { StorageKey } from '../../common/enumerations'
import { isRecord } from '../../common/isRecord'
import type { InboxEvent } from '../../common/records'
import { serviceMessageText } from '../../common/serviceAnswer'
import { isPageType } from '../../common/signInPage'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import { loggerGet } from '../system/LoggerApi'
import { SHARING_OFF, type WebRtcRomServerApi } from './WebRtcRomServerApi'

const WAIT_FIRST_MS = 2000
const WAIT_MOST_MS = 30_000
const TURN_LIMIT_MS = 10_000
/** Events are separated by an empty line. */
const EVENT_END = /\r?\n\r?\n/

const timeNow = () => new Date().toISOString()

type RomServer = Pick<WebRtcRomServerApi, 'handleOffer' | 'remoteIceCandidateAdd' | 'sessionsEnd'>

/**
 * While running is true, one request to the inbox is held open and its events go to romServer. A
 * refusal, a network error and an orderly end of the stream all reach handleFailure, which plans
 * the next connect(). Only disconnect() clears running and so ends this cycle.
 */
export class SignalingClientApi implements ServiceOf<SignalingClientCalls> {
  private running = false
  private connected = false
  private lastError: string | null = null
  private reconnectAttempt = 0
  private lastConnectedAt: string | null = null
  private lastDisconnectedAt: string | null = null
  private lastHeartbeatAt: string | null = null
  private nextReconnectAt: string | null = null
  private lastStatusCode: number | null = null
  private lastStatusText: string | null = null
  /**
   * Belongs to the current attempt. connect() also compares it with its own controller to learn
   * whether its failure still matters.
   */
  private connection: AbortController | null = null
  /**
   * Undefined while no attempt is planned; scheduleReconnect relies on this to keep a single
   * timer.
   */
  private reconnectTimer: NodeJS.Timeout | undefined

  constructor(
    private readonly apiBaseUrl: string,
    private readonly computerName: string,
    private readonly apiLocalStorage: Pick<LocalStorageApi, 'get' | 'tokenWatch'>,
    private readonly romServer: RomServer,
  ) {
    // The inbox, and what is being sent, belong to the player who has signed in.
    apiLocalStorage.tokenWatch(() => {
      // Without a reason the transfers are only cleaned up here and the service is not called. A
      // client that is not running stays stopped.
      romServer.sessionsEnd()
      if (this.running) this.restart()
    })
  }

  statusGet(): SignalingStatus {
    const { running, connected, lastError, reconnectAttempt, apiBaseUrl, lastConnectedAt, lastDisconnectedAt } = this
    const { lastHeartbeatAt, nextReconnectAt, lastStatusCode, lastStatusText } = this
    return {
      running,
      connected,
      lastError,
      reconnectAttempt,
      apiBaseUrl,
      lastConnectedAt,
      lastDisconnectedAt,
      lastHeartbeatAt,
      nextReconnectAt,
      lastStatusCode,
      lastStatusText,
    }
  }

  start() {
    // A second start() must not open a second connection. restart() gets past this check because
    // disconnect() clears running first.
    if (this.running) return
    this.running = true
    this.lastError = null
    this.lastStatusCode = null
    this.lastStatusText = null
    void this.connect()
  }

  /** Ends the connection and whatever is being sent. The browsers that wait for it are told the reason. */
  stop(reason = SHARING_OFF) {
    this.romServer.sessionsEnd(reason)
    this.disconnect()
  }

  /** Connects anew. What is being sent goes on. */
  restart() {
    this.disconnect()
    this.start()
  }

  private disconnect() {
    this.running = false
    this.connected = false
    // The aborted fetch rejects later, when connection is already null or belongs to the next
    // attempt. connect() therefore ignores that error, and it neither overwrites the status nor
    // plans another attempt.
    this.connection?.abort()
    this.connection = null
    this.lastError = null
    this.nextReconnectAt = null
    clearTimeout(this.reconnectTimer)
    this.reconnectTimer = undefined
  }

  /**
   * Independent of the inbox connection and its status fields. Failures, including the timeout,
   * come back as ok: false and are not thrown.
   */
  async turnCredentialsCheck(): Promise<{ ok: boolean; message: string }> {
    const headers = this.headersGet()
    if (!headers) return { ok: false, message: 'No auth token available for TURN credential check' }
    try {
      const signal = AbortSignal.timeout(TURN_LIMIT_MS)
      const response = await fetch(`${this.apiBaseUrl}/turn/credentials`, { headers, signal })
      if (!response.ok)
        return { ok: false, message: `TURN credentials failed (${response.status}): ${response.statusText}` }
      // A body that is not JSON becomes null and ends in the message about missing URLs.
      const answer: unknown = await response.json().catch(() => null)
      const urls = isRecord(answer) && Array.isArray(answer.urls) ? answer.urls : []
      return urls.length
        ? { ok: true, message: `TURN credentials ready (${urls.join(', ')})` }
        : { ok: false, message: 'TURN credentials response did not include any URLs' }
    } catch (error) {
      return { ok: false, message: (error as Error).message }
    }
  }

  private headersGet(): Record<string, string> | null {
    const token = this.apiLocalStorage.get(StorageKey.TOKEN)
    return token ? { Authorization: `Bearer ${token}` } : null
  }

  private async connect() {
    if (!this.running) return
    // Read anew for each attempt, so a token that is stored later is picked up by the next one.
    // Having no token counts as a failed attempt and lengthens the wait.
    const headers = this.headersGet()
    if (!headers) {
      this.lastError = 'No auth token available for signaling'
      this.scheduleReconnect()
      return
    }
    this.connection?.abort()
    const connection = new AbortController()
    this.connection = connection
    try {
      const response = await fetch(
        `${this.apiBaseUrl}/signaling/inbox?${new URLSearchParams({ computerName: this.computerName })}`,
        {
          headers: { ...headers, Accept: 'text/event-stream' },
          signal: connection.signal,
        },
      )
      this.lastStatusCode = response.status
      this.lastStatusText = response.statusText
      if (!response.ok || !response.body || isPageType(response.headers.get('Content-Type')))
        throw new Error(await refusalText(response))
      this.connected = true
      this.lastError = null
      // Reset only once the inbox has accepted the request, so repeated refusals keep lengthening
      // the wait.
      this.reconnectAttempt = 0
      this.nextReconnectAt = null
      this.lastConnectedAt = timeNow()
      loggerGet().info('Signaling inbox connected')
      await this.readEventStream(response.body)
      // The loop returns normally when the service ends the stream. Throwing sends this case down
      // the same path as a broken connection, which reconnects.
      throw new Error('Signaling inbox stream closed')
    } catch (error) {
      // Errors of a connection that was stopped or replaced are ignored.
      if (this.connection === connection) this.handleFailure(error as Error)
    }
  }

  private async readEventStream(body: ReadableStream<Uint8Array>) {
    const decoder = new TextDecoder()
    let text = ''
    for await (const bytes of body) {
      // A chunk can end anywhere, even inside a character, which the decoder holds back until its
      // other bytes arrive. The last piece is unfinished and waits for the next chunk: 'data:
      // {"a"' yields no event, and ':1}', an empty line and 'da' then complete one and leave 'da'.
      const pieces = (text + decoder.decode(bytes, { stream: true })).split(EVENT_END)
      text = pieces.pop()!
      for (const piece of pieces) this.handleRawEvent(piece)
    }
  }

  private handleRawEvent(text: string) {
    // An event may spread its JSON over several data lines, which are joined by line breaks below.
    // Other lines are dropped, so a block without data, such as a comment that keeps the
    // connection alive, is skipped.
    const data = text.split(/\r?\n/).flatMap((line) => (line.startsWith('data:') ? line.slice(5).trim() : []))
    if (!data.length) return
    let event: InboxEvent
    try {
      event = JSON.parse(data.join('\n'))
    } catch (error) {
      // One unreadable event is dropped and the stream is read on; an exception here would end the
      // connection.
      loggerGet().warn(`Failed to parse signaling event: ${(error as Error).message}`)
      return
    }
    if (isRecord(event)) this.handleEvent(event)
  }

  private handleEvent(event: InboxEvent) {
    // The handlers are not awaited, so a slow offer does not hold up the events after it. Their
    // rejections must be caught here because nobody else waits for them.
    const failureLog = (what: string) => (error: Error) =>
      loggerGet().error(`WebRTC ROM ${what} handler failed: ${error.message}`)
    if (event.type === 'heartbeat') this.lastHeartbeatAt = event.now ?? timeNow()
    else if (event.type === 'session:offer') this.romServer.handleOffer(event).catch(failureLog('offer'))
    else if (event.type === 'session:ice')
      this.romServer.remoteIceCandidateAdd(event.sessionId, event.candidate).catch(failureLog('ICE'))
    else if (event.type === 'session:close')
      loggerGet().info(`WebRTC ROM session closed by signaling server: ${event.reason ?? event.sessionId}`)
  }

  private handleFailure({ message }: Error) {
    if (!this.running) return
    this.connected = false
    this.lastError = message
    this.lastDisconnectedAt = timeNow()
    loggerGet().warn(`Signaling inbox disconnected: ${message}`)
    this.scheduleReconnect()
  }

  private scheduleReconnect() {
    if (!this.running || this.reconnectTimer) return
    // The wait doubles from 2 seconds: attempts 0 to 3 give 2, 4, 8 and 16 seconds, and attempt 4
    // would give 32 but is cut to 30. The counter rises after its value is used.
    const waitMs = Math.min(WAIT_FIRST_MS * 2 ** this.reconnectAttempt++, WAIT_MOST_MS)
    this.nextReconnectAt = new Date(Date.now() + waitMs).toISOString()
    this.reconnectTimer = setTimeout(() => {
      // Cleared before connecting: if connect() fails, scheduleReconnect would otherwise see a
      // timer and plan nothing more.
      this.reconnectTimer = undefined
      this.nextReconnectAt = null
      void this.connect()
    }, waitMs)
    // A waiting timer alone does not keep the process alive.
    this.reconnectTimer.unref()
  }
}

/**
 * Prefers the service's own message. If the body is not JSON or has no usable message, the status
 * line is used.
 */
async function refusalText(response: Response): Promise<string> {
  const answer: unknown = await response.json().catch(() => null)
  const message = isRecord(answer) ? serviceMessageText(answer.message) : ''
  return message || `Signaling inbox failed (${response.status}): ${response.statusText}`
}
