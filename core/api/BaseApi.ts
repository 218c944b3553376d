// The core's one client of the online service. It says who is asking, retries what a moment's trouble on the line
// broke, and never raises: every failure comes back as a record.
import { AsyncLocalStorage } from 'node:async_hooks'
import { hostname, userInfo } from 'node:os'
import type { BaseCalls } from '../../common/channel/base'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { ChannelEvents } from '../../common/channel/events'
import { OsType, PlatformOsMap, StorageKey } from '../../common/enumerations'
import type { UsageEvent } from '../../common/records'
import { isServiceFailure, SERVICE_FAILURE_FALLBACK, SESSION_EXPIRED } from '../../common/serviceAnswer'
import type { DesktopWindow } from '../../desktop/Desktop'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import { loggerGet } from '../system/LoggerApi'
import { formUpload } from './formUpload'
import { answerRead, queryText, serviceFetch } from './serviceFetch'

export type ServiceVerb = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

export interface ServiceRequest {
  path: string
  verb?: ServiceVerb
  query?: object
  body?: object
  headers?: Record<string, string>
  /** Without one, the call waits as long as the service takes. */
  timeoutMs?: number
}

type MainWindow = Pick<DesktopWindow, 'isDestroyed' | 'eventSend'>

const RETRIES = 3
// The last is how fetch reports a connection that the other side closed before it answered.
const RETRIED_ERRORS = ['ECONNRESET', 'EAI_AGAIN', 'UND_ERR_SOCKET']
const LOGGED_ANSWER_LENGTH = 500

export class BaseApi implements ServiceOf<BaseCalls> {
  mainWindow: MainWindow | null = null
  computerName = ''
  os: OsType = OsType.WEB
  private readonly tokenHeld = new AsyncLocalStorage<string | null>()

  constructor(
    readonly apiBaseUrl: string,
    readonly apiLocalStorage: Pick<LocalStorageApi, 'get'>,
  ) {}

  setMainWindow(window: MainWindow) {
    this.mainWindow = window
  }

  async init() {
    this.computerName = this.computerNameGet()
    this.os = PlatformOsMap[process.platform] ?? OsType.WEB
  }

  _apiGet(path: string, query?: object): Promise<unknown> {
    return this._apiCall({ path, query: { ...query, ...this.identityFor(query) } })
  }

  _apiPost(path: string, body?: object): Promise<unknown> {
    return this._apiCall({ path, verb: 'POST', body: { ...body, ...this.identityFor(body) } })
  }

  _apiPut(path: string, body?: object): Promise<unknown> {
    return this._apiCall({ path, verb: 'PUT', body: { ...body, ...this.identityFor(body) } })
  }

  _apiPatch(path: string, body?: object): Promise<unknown> {
    const query = this.identityFor(body)
    return this._apiCall({ path, verb: 'PATCH', query, body: { ...body, os: query.os } })
  }

  _apiDelete(path: string, body?: object): Promise<unknown> {
    return this._apiCall({ path, verb: 'DELETE', body: { ...body, ...this.identityFor(body) } })
  }

  async _apiCall(request: ServiceRequest, retriesLeft = RETRIES): Promise<unknown> {
    // Read anew for every attempt: the player may have signed in meanwhile.
    const token = this.authTokenGet()
    try {
      const response = await this.requestSend(request, token)
      const answer = await answerRead(response)
      if (response.ok) return answer
      if (response.status === SESSION_EXPIRED.statusCode) {
        loggerGet().error('API call error: 401 Unauthorized - session expired')
        // A late refusal of an earlier session must not end the one that has begun since.
        if (token === this.tokenStoredGet()) this.eventSend('auth-error', SESSION_EXPIRED)
        return SESSION_EXPIRED
      }
      this.failureLog(request, `Request failed with status code ${response.status}`, response.status, answer)
      return failureFrom(response.status, answer)
    } catch (error) {
      const { message, code } = networkErrorOf(error)
      if (retriesLeft > 0 && RETRIED_ERRORS.includes(code)) return this._apiCall(request, retriesLeft - 1)
      this.failureLog(request, message, 'n/a', null)
      return SERVICE_FAILURE_FALLBACK
    }
  }

  apiUrlGet(path: string): string {
    return this.apiBaseUrl + path
  }

  authTokenGet(): string | null {
    const held = this.tokenHeld.getStore()
    return held === undefined ? this.tokenStoredGet() : held
  }

  /**
   * Long work belongs to the player who asked for it. What the answered function runs, now or later, speaks for the one
   * who is signed in at this moment, whoever signs in meanwhile.
   */
  sessionHold(): <Answer>(run: () => Answer) => Answer {
    const token = this.authTokenGet()
    return (run) => this.tokenHeld.run(token, run)
  }

  /** Who is asking, as query or body say it. Records made for another system keep its name. */
  identityFor(record?: object): { computerName: string; os: OsType } {
    return { computerName: this.computerName, os: (record as { os?: OsType } | undefined)?.os || this.os }
  }

  computerNameGet(): string {
    return hostNameGet() || (this.apiLocalStorage.get(StorageKey.USER_NAME) as string) || userNameGet() || 'UnknownUser'
  }

  /** Tells the main window's page. */
  eventSend<Event extends keyof ChannelEvents>(event: Event, ...values: ChannelEvents[Event]) {
    if (this.mainWindow && !this.mainWindow.isDestroyed) this.mainWindow.eventSend(event, ...values)
  }

  toastSuccess(message: string, durationMs?: number) {
    this.eventSend('toastMessage', 'success', message, durationMs)
  }

  toastError(message: string, durationMs?: number) {
    this.eventSend('toastMessage', 'error', message, durationMs)
  }

  eventCreate(event: UsageEvent): Promise<unknown> {
    return this._apiPost('/account/events', event)
  }

  async logsUpload(bytes: Uint8Array<ArrayBuffer>): Promise<unknown> {
    const form = new FormData()
    form.append('file', new Blob([bytes]), 'logs.gz')
    const { isSuccess, answer, status, statusText } = await formUpload(this, '/account/logs-upload', form)
    return isSuccess ? answer : { statusCode: status, message: answer.message ?? statusText }
  }

  private tokenStoredGet(): string | null {
    return (this.apiLocalStorage.get(StorageKey.TOKEN) as string | null | undefined) || null
  }

  private requestSend(request: ServiceRequest, token: string | null) {
    const { path, verb = 'GET', query = {}, body, headers, timeoutMs } = request
    return serviceFetch(this.apiUrlGet(path) + queryText(query), {
      method: verb,
      headers: {
        ...headers,
        ...(body && { 'Content-Type': 'application/json' }),
        Authorization: `Bearer ${token}`,
      },
      body: body && JSON.stringify(body),
      signal: timeoutMs ? AbortSignal.timeout(timeoutMs) : undefined,
    })
  }

  private failureLog({ path, verb = 'GET', query }: ServiceRequest, message: string, status: unknown, answer: unknown) {
    const text = JSON.stringify(answer || null)
    const shown = text.length > LOGGED_ANSWER_LENGTH ? `${text.slice(0, LOGGED_ANSWER_LENGTH)}…` : text
    const params = JSON.stringify(query ?? null)
    loggerGet().error(
      `API call error: ${message} ${verb} ${this.apiUrlGet(path)} status=${status} params=${params} response=${shown}`,
    )
  }
}

// Between the program and the service may stand others that answer with a page of text, or with a record of their
// own. Such an answer must not read as success.
function failureFrom(status: number, answer: unknown): unknown {
  if (!answer) return SERVICE_FAILURE_FALLBACK
  if (typeof answer !== 'object' || Array.isArray(answer)) return { ...SERVICE_FAILURE_FALLBACK, statusCode: status }
  return isServiceFailure(answer) ? answer : { ...answer, statusCode: status }
}

// Fetch wraps what went wrong on the line.
function networkErrorOf(error: unknown): { message: string; code: string } {
  const { message, code } = ((error as Error).cause ?? error) as NodeJS.ErrnoException
  return { message, code: String(code) }
}

function hostNameGet(): string {
  try {
    return hostname().trim()
  } catch (error) {
    loggerGet().error(`Error getting hostname: ${(error as Error).message}`)
    return ''
  }
}

// Raises for an account without a name.
function userNameGet(): string {
  try {
    return userInfo().username
  } catch {
    return ''
  }
}
