/*
 * Runs an HTTP server on the loopback address and takes each request through a fixed series of
 * steps. The caller is checked, preflights and test calls are answered early, and the rest is
 * matched with a fault, read, recorded and passed to a service endpoint or a site. The steps
 * report errors by throwing, and one catch turns what was thrown into a JSON answer. `start` has
 * to finish before addresses can be made, since they contain the port.
 */
import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type Server,
  type ServerResponse,
} from 'node:http'
import type { AddressInfo } from 'node:net'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { OsType } from '../../common/enumerations'
import { BUILD_HEADER } from '../../common/http/buildHeader'
import { accountOfToken } from '../endpoints/session/accounts'
import type { Store } from '../store/Store'
import { Addresses } from './Addresses'
import { bodyRead, type RequestBody } from './bodyRead'
import { callerCheck } from './callerCheck'
import { type Content, contentSend } from './contentSend'
import { type Endpoint, type Match, routerCreate, type ServiceCall } from './endpoint'
import { notFound, Refusal } from './Refusal'
import { type Fault, type ReceivedCall, TestSwitches } from './TestSwitches'
import { Values } from './Values'

/** The prefix of all paths of the service interface. Web pages, files and test switches have other prefixes. */
export const SERVICE_PATH = '/vantor'

/**
 * Set before the caller is checked, so refusals carry them too and the page can read why it was
 * refused.
 */
const COMMON_HEADERS = {
  'Access-Control-Allow-Origin': PAGE_ORIGIN,
  'Cross-Origin-Resource-Policy': 'cross-origin',
}

/** Answers one request outside the service interface: a page, a picture, a stored file. Undefined means unknown. */
export type SiteAnswer = (request: SiteRequest) => Content | SiteRedirect | undefined
export interface SiteRequest {
  method: string
  url: URL
  headers: IncomingHttpHeaders
  body: Values
  store: Store
  addresses: Addresses
  now: Date
}
/**
 * Sent as a 303, after which a browser fetches the target with GET, so reloading does not send a
 * form again.
 */
export interface SiteRedirect {
  redirectTo: string
}

export interface ServerParts {
  store: Store
  dataFolder: string
  /**
   * Keys the signatures of stored files. With another secret, signed addresses handed out earlier
   * stop being valid.
   */
  secret: string
  endpoints: readonly Endpoint[]
  /** By the first segment of the path. */
  sites: Record<string, SiteAnswer>
  /** Calls for tests, below `/_test/`. */
  testCalls: (switches: TestSwitches) => readonly Endpoint[]
  /**
   * The clock for calls, sites, signed addresses and the Date header. Idle time does not use it.
   */
  now: () => Date
  /** Ends the service, and answers true, when it should not go on. `build` is the caller's build of the service. */
  outdatedEnd?: (build: string | undefined) => boolean
}

interface Exchange {
  request: IncomingMessage
  response: ServerResponse
  url: URL
  fault: Fault | undefined
}

export class ServiceServer {
  readonly switches = new TestSwitches()
  private readonly server: Server
  private readonly route: ReturnType<typeof routerCreate>
  private readonly testRoute: ReturnType<typeof routerCreate>
  /**
   * Assigned in `start`, because the origin contains the port.
   */
  private addresses!: Addresses
  private lastCallAt = performance.now()

  constructor(private readonly parts: ServerParts) {
    this.route = routerCreate(parts.endpoints)
    this.testRoute = routerCreate(parts.testCalls(this.switches))
    // Nobody awaits this promise, so `requestAnswer` has to answer errors itself.
    this.server = createServer((request, response) => void this.requestAnswer(request, response))
    // Longer than clients keep idle connections, or a request could meet a connection that is just being closed.
    this.server.keepAliveTimeout = 120_000
    // Zero turns off Node's limit on how long a whole request may take to arrive, which a large
    // upload could exceed.
    this.server.requestTimeout = 0
  }

  /**
   * With port 0 the system picks a free one, so callers must use the returned port. Rejects when
   * listening fails, for example because the port is taken.
   */
  async start(port: number): Promise<number> {
    await new Promise<void>((resolve, reject) => {
      this.server.once('error', reject)
      this.server.listen(port, '127.0.0.1', resolve)
    })
    const chosen = (this.server.address() as AddressInfo).port
    this.addresses = new Addresses(`http://localhost:${chosen}`, this.parts.secret, this.parts.now)
    return chosen
  }

  async stop() {
    // `close` refuses new connections but calls back only when the open ones have ended. Idle
    // connections and live streams could hold it up for long, so they are cut before the wait.
    const closed = new Promise((resolve) => this.server.close(resolve))
    this.server.closeAllConnections()
    await closed
  }

  /** How long nobody has called. Unlike the time of day, it does not jump while the computer sleeps. */
  idleMs(): number {
    return performance.now() - this.lastCallAt
  }

  private async requestAnswer(request: IncomingMessage, response: ServerResponse) {
    // Set on arrival, so preflights and refused calls count as well, and a long stream counts only
    // by its start.
    this.lastCallAt = performance.now()
    for (const [name, value] of Object.entries(COMMON_HEADERS)) response.setHeader(name, value)
    const method = request.method ?? 'GET'
    // Node would tell the time of this computer, from which a test may set the service's apart.
    response.setHeader('Date', this.parts.now().toUTCString())
    let received: ReceivedCall | undefined
    try {
      callerCheck(request.headers)
      // A browser sends a preflight without the token, so it must be answered before an endpoint
      // asks for an account. The requested headers are echoed because `*` does not cover
      // Authorization.
      if (method === 'OPTIONS') {
        response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT, PATCH, DELETE, OPTIONS')
        response.setHeader('Access-Control-Allow-Headers', request.headers['access-control-request-headers'] ?? '*')
        response.setHeader('Access-Control-Max-Age', '600')
        response.writeHead(204).end()
        return
      }
      const url = new URL(request.url ?? '/', this.addresses.origin)
      if (url.pathname.startsWith('/_test/')) {
        // Routes of test calls are written without the prefix: `/_test/things` is looked up as
        // `/things`. These calls meet no faults, are not recorded and run outside a transaction.
        const match = this.testRoute(method, url.pathname.slice('/_test'.length))
        if (!match) throw notFound('Switch')
        // Not even the program's own pages may empty the library.
        if (request.headers.origin) throw new Refusal(403, 'These calls are for tests')
        const body = await bodyRead(request)
        jsonSend(response, 200, match.endpoint.answer!(this.callCreate(url, match, body, request)))
        return
      }
      // Taken before the body is read, so a fault with `times` is used up even if the body is then
      // refused.
      const fault = this.switches.faultTake(method, url.pathname, SERVICE_PATH)
      const body = await bodyRead(request)
      // This is the recorded object itself, not a copy. Its status stays 0 until the end of this
      // method fills it in.
      received = this.switches.callAdd(
        { method, path: url.pathname, query: Object.fromEntries(url.searchParams), headers: request.headers },
        body.values,
        body.size,
      )
      await this.exchangeAnswer({ request, response, url, fault }, body)
    } catch (error) {
      // The caller has hung up.
      if (request.destroyed && !request.complete) return
      const refusal = refusalOf(error)
      // `refusalOf` returns a thrown Refusal unchanged, so a 500 that a test asked for is not
      // logged, only an unexpected error. The query is cut off because it can hold signatures.
      if (refusal !== error && refusal.status === 500)
        console.error(`[Service] ${method} ${request.url?.split('?')[0]} failed:`, error)
      // Once headers are out, the status cannot change. Cutting the connection shows the client
      // that the answer is incomplete.
      if (response.headersSent) response.destroy()
      else jsonSend(response, refusal.status, refusal.body)
    }
    if (received) received.status = response.statusCode
  }

  /**
   * The order decides which fault wins: a delay combines with the others, while an empty body
   * comes before a text and a text before a plain status. The cuts `after` and `half` and a
   * missing length are left to the methods that send the answer.
   */
  private async exchangeAnswer(exchange: Exchange, body: RequestBody) {
    const { request, response, url, fault } = exchange
    if (fault?.delayMs) await new Promise((resolve) => setTimeout(resolve, fault.delayMs))
    if (fault?.drop === 'before') {
      request.socket.destroy()
      return
    }
    if (fault?.retryAfter !== undefined) response.setHeader('Retry-After', fault.retryAfter)
    if (fault?.emptyBody) {
      response.writeHead(fault.emptyBody, { 'Content-Length': 0 }).end()
      return
    }
    if (fault?.text !== undefined) {
      response.writeHead(fault.status ?? 200, { 'Content-Type': 'text/html' }).end(fault.text)
      return
    }
    // The slash matters: `/vantor/things` belongs to the service, `/vantorthings` does not.
    const isService = url.pathname === SERVICE_PATH || url.pathname.startsWith(`${SERVICE_PATH}/`)
    if (fault?.status) {
      // Thrown rather than sent, so that it gets the same JSON form as a real refusal.
      if (isService) throw new Refusal(fault.status, fault.message ?? 'Failure on request')
      xmlRefusalSend(response, fault.status)
      return
    }
    if (isService) this.serviceAnswer(exchange, body)
    else this.siteAnswer(exchange, body)
  }

  private serviceAnswer({ request, response, url, fault }: Exchange, body: RequestBody) {
    // `/vantor` alone leaves an empty text and so means `/health`, which needs no token.
    const path = url.pathname.slice(SERVICE_PATH.length) || '/health'
    if (path === '/health' && request.method === 'GET') {
      // A service that is about to end cuts the connection, so that the caller does not take it
      // for a running one.
      if (this.parts.outdatedEnd?.(request.headers[BUILD_HEADER]?.toString())) {
        request.socket.destroy()
        return
      }
      response.writeHead(200, { 'Content-Type': 'text/plain', 'Cache-Control': 'no-store' }).end('OK')
      return
    }
    const match = this.route(request.method ?? 'GET', path)
    if (!match) throw new Refusal(404, `Cannot ${request.method} ${url.pathname}`)
    const call = this.callCreate(url, match, body, request)
    // The token has been checked by now. From here the endpoint owns the response, and neither the
    // transaction nor `drop` applies.
    if (match.endpoint.live) {
      match.endpoint.live(call, request, response)
      return
    }
    const isReading = request.method === 'GET'
    const answer = isReading
      ? match.endpoint.answer!(call)
      : this.parts.store.transaction(() => match.endpoint.answer!(call))
    // The transaction has returned by now, so the caller loses the answer to a change that was
    // already made.
    if (fault?.drop === 'after') request.socket.destroy()
    else jsonSend(response, request.method === 'POST' ? 201 : 200, answer)
  }

  private callCreate(url: URL, match: Match, body: RequestBody, request: IncomingMessage): ServiceCall {
    const { store, dataFolder } = this.parts
    const query = new Values(Object.fromEntries(url.searchParams))
    const values = new Values(body.values)
    // The query comes before the body, and an empty value there still hides the one in the body.
    // Unlike `Values.text`, a wrong type counts as missing and is not refused.
    const identity = (name: string) => {
      const value = query.all[name] ?? values.all[name]
      return typeof value === 'string' && value ? value : undefined
    }
    const computerName = identity('computerName')
    // `Bearer abc` gives `abc`; a missing header or another scheme gives undefined.
    const account = match.endpoint.isPublic
      ? undefined
      : accountOfToken(store, /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1], computerName)
    if (!match.endpoint.isPublic && !account) throw new Refusal(401, 'Unauthorized')
    return {
      params: match.params,
      query,
      body: values,
      files: body.files,
      // A getter, so a public endpoint fails only if it reads the account. Spreading the call into
      // a new object reads it too.
      get account() {
        if (!account) throw new Error(`${match.endpoint.path} is public and has no account`)
        return account
      },
      computerName,
      os: identity('os') as OsType | undefined,
      store,
      addresses: this.addresses,
      dataFolder,
      now: this.parts.now(),
    }
  }

  private siteAnswer({ request, response, url, fault }: Exchange, body: RequestBody) {
    // `/media/a.png` splits into an empty text, `media` and `a.png`, so the site is `media`. The
    // root path looks up the empty name.
    const site = this.parts.sites[url.pathname.split('/')[1] ?? '']
    const content = site?.({
      method: request.method ?? 'GET',
      url,
      headers: request.headers,
      body: new Values(body.values),
      store: this.parts.store,
      addresses: this.addresses,
      now: this.parts.now(),
    })
    if (!content) throw notFound('Page')
    if ('redirectTo' in content) {
      response.writeHead(303, { Location: content.redirectTo, 'Content-Length': 0 }).end()
      return
    }
    // Without a length Node sends the bytes in chunks, and the client cannot tell the size
    // beforehand. This fault and the next need `bytes`; content from a file is sent as usual.
    if (fault?.noLength && content.bytes) {
      response.writeHead(200, { 'Content-Type': content.mime })
      response.write(content.bytes)
      response.end()
    } else if (fault?.drop === 'half' && content.bytes) {
      response.writeHead(200, { 'Content-Type': content.mime, 'Content-Length': content.bytes.length })
      // The header promises all bytes: of 1001, 500 are sent. The cut waits for the write's
      // callback, or the first half might be lost too.
      response.write(content.bytes.subarray(0, Math.floor(content.bytes.length / 2)), () => request.socket.destroy())
    } else contentSend(request, response, content)
  }
}

/**
 * Callers learn nothing about an unexpected error beyond the general text; the details go to the
 * log.
 */
function refusalOf(error: unknown): Refusal {
  if (error instanceof Refusal) return error
  // An address with a broken % sequence.
  if (error instanceof URIError) return new Refusal(400, 'The address is damaged')
  return new Refusal(500, 'Internal server error')
}

/** Answers that are longer are sent as they are: the program waits for them. */
const NULLS_LENGTH_MOST = 100_000

/** As other services do, this one sends null for a member without a value. JSON alone would leave it out. */
function jsonOf(answer: unknown): string {
  // The first pass measures the text, in characters. In the second, `{ a: undefined }` becomes
  // `{"a":null}` instead of `{}`.
  const text = JSON.stringify(answer)
  return text.length > NULLS_LENGTH_MOST ? text : JSON.stringify(answer, (_, value) => value ?? null)
}

function jsonSend(response: ServerResponse, status: number, answer: unknown) {
  // An endpoint that returns nothing answers `{}`, which is still valid JSON, while null stays
  // null. The length is taken from the bytes, since a character may need several.
  const bytes = Buffer.from(jsonOf(answer === undefined ? {} : answer))
  response
    .writeHead(status, { 'Content-Type': 'application/json; charset=utf-8', 'Content-Length': bytes.length })
    .end(bytes)
}

/** Stored files are kept by a file storage, which speaks XML. */
function xmlRefusalSend(response: ServerResponse, status: number) {
  const xml =
    '<?xml version="1.0" encoding="UTF-8"?>\n<Error><Code>AccessDenied</Code><Message>Access Denied</Message></Error>'
  response.writeHead(status, { 'Content-Type': 'application/xml', 'Content-Length': Buffer.byteLength(xml) }).end(xml)
}
