// The program's local HTTP server. The in-app emulator loads its core and the game from it. It needs only Node's own `http`:
// the request channel has fixed its name.
import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type Server,
  type ServerResponse,
} from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import pLimit from 'p-limit'
import { PAGE_ORIGIN } from '../../common/bridge/pageMessages'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { ExpressServerCalls } from '../../common/channel/expressServer'
import { StorageKey } from '../../common/enumerations'
import { APP_SETTINGS_DEFAULTS, type AppSettings } from '../../common/records/appSettings'
import { isServerPort } from '../../common/serverPort'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import { loggerGet } from '../system/LoggerApi'
import { fileSend } from './fileSend'
import { PageFiles } from './PageFiles'
import { StaticRoutes } from './StaticRoutes'
import { videoPageCreate } from './videoPage'

// The browser may resolve "localhost" to either address. If another program listened on one of them, its scripts would
// reach our page.
const ADDRESSES = ['127.0.0.1', '::1']
const HOST_NAMES = ['localhost', '127.0.0.1', '[::1]']
/** Errors of a computer without this address, such as one without IPv6. */
const ADDRESS_MISSING = ['EADDRNOTAVAIL', 'EAFNOSUPPORT']
/** Windows answers EACCES for the port ranges that it reserves. */
const PORT_TAKEN = ['EADDRINUSE', 'EACCES']
const FREE_PORT_ATTEMPTS = 20

const COMMON_HEADERS = {
  'Access-Control-Allow-Origin': PAGE_ORIGIN,
  'Access-Control-Allow-Headers': '*',
  'Access-Control-Allow-Methods': 'GET, HEAD, PUT, OPTIONS',
  'Access-Control-Max-Age': '600',
  // The in-app emulator's page is cross-origin isolated, and loads only what allows it with this header.
  'Cross-Origin-Resource-Policy': 'cross-origin',
}

export class ExpressServerApi implements ServiceOf<ExpressServerCalls> {
  /** The port on which the server listens. */
  port = APP_SETTINGS_DEFAULTS.serverPort
  serverStatus: 'stopped' | 'running' | 'error' = 'stopped'
  serverStatusMessage = 'Not started'
  /** The port from the settings. */
  private wantedPort = APP_SETTINGS_DEFAULTS.serverPort
  private servers: Server[] = []
  private readonly routes = new StaticRoutes()
  private readonly pageFiles: PageFiles
  /** Starts and stops run one after the other. */
  private readonly oneChange = pLimit(1)

  constructor(
    private readonly apiLocalStorage: Pick<LocalStorageApi, 'get'>,
    userDataFolder: string,
    private readonly resourcesFolder: string,
    /** The video site's base URL for embedded players. */
    private readonly videoEmbedUrl: string,
  ) {
    this.pageFiles = new PageFiles(userDataFolder)
  }

  staticRouteAdd(route: string, folder: string): string {
    try {
      this.routes.add(route, folder)
    } catch (error) {
      const message = `Failed to add route ${route} serving ${folder}: ${(error as Error).message}`
      loggerGet().error(message)
      throw new Error(message)
    }
    const message = `Route ${route} serving ${folder} added successfully.`
    loggerGet().info(`Server route ${route} serving ${folder} added successfully.`)
    return message
  }

  staticBaseGet(): string {
    return `http://localhost:${this.port}`
  }

  /** The URL at which the page stores and reads files. `ui/state/files/coreFiles.ts` uses it. */
  filesAddressGet(): string {
    return this.staticBaseGet() + this.pageFiles.route
  }

  serverStatusGet() {
    return { status: this.serverStatus, message: this.serverStatusMessage }
  }

  start(): Promise<void> {
    return this.oneChange(async () => {
      if (this.serverStatus !== 'running') await this.serversStart()
    })
  }

  restart(): Promise<void> {
    return this.oneChange(async () => {
      await this.serversStop()
      await this.serversStart()
    })
  }

  stop(): Promise<void> {
    return this.oneChange(() => this.serversStop())
  }

  private async serversStart() {
    const { serverPort } = (this.apiLocalStorage.get(StorageKey.APP_SETTINGS) ?? {}) as Partial<AppSettings>
    // The settings page stores the port as text. With one that cannot be used, the last good port stays.
    if (isServerPort(serverPort)) this.wantedPort = Number(serverPort)
    loggerGet().info(`Starting the local server on port ${this.wantedPort}`)
    this.routes.add('/static/shaders/glsl-shaders', join(this.resourcesFolder, 'shaders', 'glsl-shaders'))
    this.routes.add('/static/overlays/pointer-bridge', join(this.resourcesFolder, 'overlays', 'pointer-bridge'))
    try {
      await this.portOpen()
      this.serverStatus = 'running'
      const isReplaced = this.port !== this.wantedPort
      this.serverStatusMessage = isReplaced
        ? `Port ${this.wantedPort} is taken, so it is port ${this.port} for now.`
        : ''
      loggerGet().info(`The local server runs on port ${this.port}`)
    } catch (error) {
      const { code, message } = error as NodeJS.ErrnoException
      this.serverStatus = 'error'
      this.serverStatusMessage = code === 'EADDRINUSE' ? `Port ${this.port} is already in use.` : message
      loggerGet().error(`The local server did not start: ${message}`)
      throw new Error(this.serverStatusMessage, { cause: error })
    }
  }

  /**
   * The default port is often taken by the Vantor of another user of this computer. The server then takes a free port
   * for this run.
   */
  private async portOpen() {
    try {
      await this.addressesListen(this.wantedPort)
    } catch (error) {
      if (this.wantedPort !== APP_SETTINGS_DEFAULTS.serverPort || !isPortTaken(error)) throw error
      loggerGet().warn(`Port ${this.wantedPort} is taken: the local server takes a free one for this run`)
      await this.freePortListen()
    }
  }

  private async freePortListen() {
    for (let attempt = 1; ; attempt++) {
      try {
        return await this.addressesListen(0)
      } catch (error) {
        // The port that was free at the first address can be taken at the second.
        if (attempt === FREE_PORT_ATTEMPTS || !isPortTaken(error)) throw error
      }
    }
  }

  /** Listens at every address, or at none. Port 0 stands for the first free one. */
  private async addressesListen(port: number) {
    this.port = port
    try {
      for (const address of ADDRESSES) await this.listen(address)
    } catch (error) {
      await this.serversClose()
      throw error
    }
  }

  private async listen(address: string) {
    const server = createServer((request, response) => void this.requestAnswer(request, response))
    try {
      await new Promise<void>((resolve, reject) => {
        server.once('error', reject)
        server.listen(this.port, address, resolve)
      })
      this.servers.push(server)
      this.port = (server.address() as AddressInfo).port
    } catch (error) {
      const isMissing = ADDRESS_MISSING.includes((error as NodeJS.ErrnoException).code ?? '')
      if (!isMissing || address === ADDRESSES[0]) throw error
    }
  }

  private async serversStop() {
    if (this.servers.length) loggerGet().info('Stopping the local server')
    await this.serversClose()
    this.serverStatus = 'stopped'
    this.serverStatusMessage = 'Not started'
  }

  private async serversClose() {
    const servers = this.servers
    this.servers = []
    for (const server of servers) {
      const closed = new Promise((resolve) => server.close(resolve))
      // The browser keeps its connections open for a while.
      server.closeAllConnections()
      await closed
    }
  }

  private async requestAnswer(request: IncomingMessage, response: ServerResponse) {
    for (const [name, value] of Object.entries(COMMON_HEADERS)) response.setHeader(name, value)
    try {
      if (!this.isOwnCaller(request.headers)) textSend(response, 403, 'Only Vantor may ask')
      else if (request.method === 'OPTIONS') response.writeHead(204).end()
      else await this.pathAnswer(request, response)
    } catch (error) {
      // The page closed the connection while a file was being sent.
      if (response.headersSent) response.destroy()
      else textSend(response, 500, (error as Error).message)
    }
  }

  private async pathAnswer(request: IncomingMessage, response: ServerResponse) {
    const { pathname, searchParams } = new URL(request.url ?? '/', this.staticBaseGet())
    if (await this.pageFiles.answer(request, response, pathname)) return
    if (request.method !== 'GET' && request.method !== 'HEAD') return textSend(response, 405, 'Method not allowed')
    if (pathname === '/api/app-settings') {
      const settings = JSON.stringify(this.apiLocalStorage.get(StorageKey.APP_SETTINGS))
      response.writeHead(200, { 'Content-Type': 'application/json' }).end(settings)
      return
    }
    if (pathname === '/youtube-embed') {
      const page = videoPageCreate(searchParams, this.videoEmbedUrl, this.staticBaseGet())
      if (!page) return textSend(response, 400, 'Invalid or missing video ID')
      // A cross-origin isolated page shows only frames with this header.
      const headers = { 'Content-Type': 'text/html; charset=utf-8', 'Cross-Origin-Embedder-Policy': 'credentialless' }
      response.writeHead(200, headers).end(page)
      return
    }
    const opened = await this.routes.fileOpen(pathname)
    if (opened) await fileSend(request, response, opened)
    else textSend(response, 404, 'Not found')
  }

  /**
   * Any web page that the player visits can reach this server. One that calls it is known by its Origin, and one whose
   * own host name leads to this computer (DNS rebinding) by its Host.
   */
  private isOwnCaller({ host = '', origin }: IncomingHttpHeaders): boolean {
    const isOwnHost = HOST_NAMES.some((name) => host === `${name}:${this.port}`)
    return isOwnHost && (origin === undefined || origin === PAGE_ORIGIN || origin === `http://${host}`)
  }
}

const isPortTaken = (error: unknown) => PORT_TAKEN.includes((error as NodeJS.ErrnoException).code ?? '')

function textSend(response: ServerResponse, status: number, text: string) {
  response.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(text)
}
