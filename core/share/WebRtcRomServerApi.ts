// Sends game files of this computer to the player's browsers elsewhere. Each transfer has a hidden page of its own, which
// speaks WebRTC; the file is read piece by piece as the page asks for it.
import { open, stat } from 'node:fs/promises'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { WebRtcRomServerCalls } from '../../common/channel/webRtcRomServer'
import type { Id, InboxEvent, TurnCredentials, UserFile } from '../../common/records'
import { serviceAnswerOrThrow, throwIfApiError } from '../../common/serviceAnswer'
import type { Desktop, HiddenPage, RequestRule, SentRequest } from '../../desktop/Desktop'
import type { BaseApi } from '../api/BaseApi'
import type { VantorApi } from '../api/VantorApi'
import { loggerGet } from '../system/LoggerApi'
import type { LibraryFolders } from './LibraryFolders'
import { CHUNK_BYTES, PEER_PAGE, type PeerStart } from './peerPage'

type Offer = Omit<Extract<InboxEvent, { type: 'session:offer' }>, 'type'>

interface Session {
  sessionId: Id
  filePath: string
  fileSize: number
  page: HiddenPage
  /**
   * False until the page reports that it can take ICE candidates; until then they are queued.
   */
  peerReady: boolean
}

/** Nothing listens there: the core answers all requests of the hidden pages itself. */
const PEER_ORIGIN = 'https://sharing.vantor.localhost'
const SENDER = 'desktop'
const FILE_GONE = 'The game file is no longer on the computer that shares it.'
const FILE_UNREADABLE = 'The game file cannot be read on the computer that shares it.'
export const SHARING_OFF = 'Web play sharing was switched off.'
export const PROGRAM_CLOSED = 'Vantor was closed on the computer that has the game.'

/**
 * handleOffer checks the file, opens a hidden page and gives it what it needs to start. From then
 * on the page drives the transfer: its requests arrive in pageAnswer, which returns pieces of the
 * file or passes messages to onPeerMessage, and that posts them to the service. The sessions map
 * decides what is alive: once an entry is gone, requests for it get a 404.
 */
export class WebRtcRomServerApi implements ServiceOf<WebRtcRomServerCalls> {
  private activeSessionId: Id | null = null
  private lastError: string | null = null
  private readonly sessions = new Map<Id, Session>()
  /** ICE candidates can arrive before the offer, and before its page is ready. */
  private readonly pendingRemoteIceCandidates = new Map<Id, object[]>()
  /** Changes when all transfers are ended, so that an offer whose page is not open yet ends, too. */
  private ending = { reason: SHARING_OFF }
  private readonly requestRule: RequestRule = {
    urlPattern: `${PEER_ORIGIN}/*`,
    answer: (request) => this.pageAnswer(request),
  }

  constructor(
    private readonly apiBase: Pick<BaseApi, '_apiGet' | '_apiPost' | '_apiDelete'>,
    private readonly apiVantor: Pick<VantorApi, 'userFileGet' | 'systemsGet'>,
    private readonly desktop: Pick<Desktop, 'hiddenPageOpen'>,
    private readonly libraryFolders: Pick<LibraryFolders, 'has'>,
  ) {}

  statusGet() {
    return { activeSessionId: this.activeSessionId, lastError: this.lastError }
  }

  async handleOffer({ sessionId, fileId, sdp }: Offer) {
    // Names the newest offer only. Earlier transfers stay in the map and go on.
    this.activeSessionId = sessionId
    this.lastError = null
    // The object is kept, not its reason: sessionsEnd creates a new one each time, so the
    // comparison below notices an ending even if the reason is the same.
    const { ending } = this
    try {
      const filePath = await this.filePathGet(fileId)
      loggerGet().info(`WebRTC ROM offer received for ${fileId} (${filePath})`)
      const { size: fileSize } = await stat(filePath)
      const turnCredentials = serviceAnswerOrThrow(await this.apiBase._apiGet('/turn/credentials')) as TurnCredentials
      const page = await this.desktop.hiddenPageOpen({ partition: 'sharing', requestRule: this.requestRule })
      // During the awaits above, this transfer was not in the map and sessionsEnd could not find
      // it. The error leads to the catch below, which tells the service the reason. No await may
      // come between this check and sessions.set, or an ending could slip through again.
      if (ending !== this.ending) {
        page.destroy()
        throw new Error(this.ending.reason)
      }
      page.once('closed', () => this.sessionForget(sessionId))
      // Must come before the page is started, since its requests are matched to their session
      // through this map.
      this.sessions.set(sessionId, { sessionId, filePath, fileSize, page, peerReady: false })
      await page.urlLoad(`${PEER_ORIGIN}/`)
      const start: PeerStart = { sessionId, offerSdp: sdp, turnCredentials, fileSize, chunkBytes: CHUNK_BYTES }
      await pageTell(page, 'webrtc-rom-init', start)
    } catch (error) {
      const { message } = error as Error
      this.lastError = message
      loggerGet().error(`WebRTC ROM offer failed: ${message}`)
      // The full message stays in the log and the status here; the browser gets the text from
      // reasonOf. Closing also works if no page was opened yet: then only the service is told.
      await this.sessionClose(sessionId, reasonOf(error))
    }
  }

  async remoteIceCandidateAdd(sessionId: Id, candidate: object) {
    const session = this.sessions.get(sessionId)
    // No session means that the offer is still being prepared or has not come. Both that and a
    // page that is not ready lead to the queue, which keeps the order of arrival.
    if (session?.peerReady) return pageTell(session.page, 'webrtc-rom-remote-ice', { candidate })
    const pending = this.pendingRemoteIceCandidates.get(sessionId) ?? []
    this.pendingRemoteIceCandidates.set(sessionId, [...pending, candidate])
  }

  /**
   * Ends all transfers, as when the player signs out or switches sharing off. With a reason, the browsers that wait for
   * them are told, which needs a player who is signed in.
   */
  sessionsEnd(reason?: string) {
    this.ending = { reason: reason ?? SHARING_OFF }
    for (const sessionId of [...this.sessions.keys()]) {
      // sessionClose removes the session before its first await. When this loop is done the map is
      // empty, even though the calls to the service are still under way.
      if (reason) void this.sessionClose(sessionId, reason)
      else this.sessionCleanupLocal(sessionId)
    }
    this.pendingRemoteIceCandidates.clear()
  }

  sessionCleanupLocal(sessionId: Id) {
    // Fetched first, because sessionForget removes the entry that holds the page.
    const page = this.sessions.get(sessionId)?.page
    this.sessionForget(sessionId)
    page?.destroy()
  }

  /**
   * A failed call to the service is logged and not thrown, so callers need not wait for it. The
   * local transfer has ended by then in any case.
   */
  async sessionClose(sessionId: Id, reason: string) {
    this.sessionCleanupLocal(sessionId)
    try {
      throwIfApiError(await this.apiBase._apiDelete(`/signaling/sessions/${encodeURIComponent(sessionId)}`, { reason }))
    } catch (error) {
      loggerGet().error(`WebRTC ROM session close failed: ${(error as Error).message}`)
    }
  }

  private sessionForget(sessionId: Id) {
    this.sessions.delete(sessionId)
    this.pendingRemoteIceCandidates.delete(sessionId)
    // The end of an older transfer must not clear the id of a newer one.
    if (this.activeSessionId === sessionId) this.activeSessionId = null
  }

  /** Only games of the library leave this computer, whatever path the service's record names. */
  private async filePathGet(fileId: Id): Promise<string> {
    const { path, systemCode } = serviceAnswerOrThrow(await this.apiVantor.userFileGet(fileId)) as UserFile
    if (!path) throw new Error(FILE_GONE)
    // Called for its error alone: a missing file rejects with ENOENT, which reasonOf turns into
    // FILE_GONE.
    await stat(path)
    const { systems } = serviceAnswerOrThrow(await this.apiVantor.systemsGet())
    // An unknown system gives an empty list, and then no file passes.
    const extensions = systems.find(({ code }) => code === systemCode)?.validExtensions ?? []
    // Extensions count with or without a leading dot and in any case: "SFC" and ".sfc" both become
    // ".sfc", which matches "Game.SFC" but not "gamesfc".
    const isGame = extensions.some((extension) =>
      path.toLowerCase().endsWith(`.${extension.replace(/^\./, '')}`.toLowerCase()),
    )
    // Both tests are needed: the extension alone would admit files outside the library, and the
    // folder alone would admit files in it that are not games.
    if (!isGame || !(await this.libraryFolders.has(path))) throw new Error('Only game files leave this computer')
    return path
  }

  private async pageAnswer({ url, body }: SentRequest) {
    const { pathname, searchParams } = new URL(url)
    // The page itself is the same for all transfers and is loaded without a session. Every other
    // request must name one in its query.
    if (pathname === '/') return answer(200, 'text/html', Buffer.from(PEER_PAGE))
    const session = this.sessions.get(searchParams.get('session') ?? '')
    if (!session) return answer(404, 'text/plain', Buffer.from('WebRTC ROM session not found'))
    try {
      if (pathname === '/webrtc-rom-chunk-read') {
        const [offset, length] = ['offset', 'length'].map((name) => Number(searchParams.get(name)))
        return answer(200, 'application/octet-stream', await chunkRead(session, offset!, length!))
      }
      // The path without its slash is the name of the message, and the body is its JSON value. A
      // body that cannot be parsed ends in the 500 below.
      this.onPeerMessage(session, pathname.slice(1), JSON.parse(body.toString()))
      return answer(204, 'text/plain', Buffer.alloc(0))
    } catch (error) {
      loggerGet().error(`WebRTC ROM request failed: ${(error as Error).message}`)
      return answer(500, 'text/plain', Buffer.from(reasonOf(error)))
    }
  }

  private onPeerMessage(session: Session, name: string, value: { sdp?: string; candidate?: object; message?: string }) {
    const { sessionId, page } = session
    if (name === 'webrtc-rom-ready-for-ice') {
      // The flag is set and the queue emptied without an await between, so no candidate can be
      // queued in the meantime and left behind. Those that come later go straight to the page,
      // after the queued ones.
      session.peerReady = true
      for (const candidate of this.pendingRemoteIceCandidates.get(sessionId) ?? [])
        void pageTell(page, 'webrtc-rom-remote-ice', { candidate })
      this.pendingRemoteIceCandidates.delete(sessionId)
    } else if (name === 'webrtc-rom-answer') {
      void this.servicePost('answer', sessionId, 'answer', { sdp: value.sdp })
    } else if (name === 'webrtc-rom-local-ice') {
      void this.servicePost('ICE', sessionId, 'ice-candidate', { from: SENDER, candidate: value.candidate })
    } else if (name === 'webrtc-rom-session-complete') {
      // A completed transfer is only cleaned up here; after an error, sessionClose also reports
      // the reason to the service.
      this.sessionCleanupLocal(sessionId)
    } else if (name === 'webrtc-rom-session-error') {
      const message = value.message ?? 'Unknown error'
      this.lastError = message
      loggerGet().error(`WebRTC ROM hidden peer failed: ${message}`)
      void this.sessionClose(sessionId, message)
    }
  }

  private async servicePost(what: string, sessionId: Id, path: string, body: object) {
    try {
      throwIfApiError(await this.apiBase._apiPost(`/signaling/sessions/${encodeURIComponent(sessionId)}/${path}`, body))
    } catch (error) {
      loggerGet().error(`WebRTC ROM ${what} post failed: ${(error as Error).message}`)
    }
  }
}

/** What a browser elsewhere reads of a failure. Errors of the file system name folders of this computer. */
function reasonOf(error: unknown): string {
  // File system errors carry the name of the failed system call; errors without one pass on their
  // own text. A missing file (ENOENT) is reported as gone, a refused one (EACCES) as unreadable.
  const { code, syscall, message } = error as NodeJS.ErrnoException
  if (!syscall) return message
  return code === 'ENOENT' ? FILE_GONE : FILE_UNREADABLE
}

const answer = (status: number, type: string, body: Buffer) => ({
  status,
  body,
  headers: { 'content-type': type, 'cache-control': 'no-store' },
})

/** Sends a message to a transfer's page. A page that was closed meanwhile is no error. */
const pageTell = (page: HiddenPage, name: string, value: object): Promise<void> =>
  page.evaluate<void>(`coreMessage(${JSON.stringify(name)}, ${JSON.stringify(value)})`).catch((error: Error) => {
    if (!page.isDestroyed) throw error
  })

async function chunkRead({ filePath, fileSize }: Session, offset: number, length: number): Promise<Buffer> {
  // Never more than CHUNK_BYTES, nor past the size noted at the offer: for 1000 bytes, offset 900
  // leaves at most 100, and offset 1200 gives -200, which becomes 0.
  const wanted = Math.max(0, Math.min(length, CHUNK_BYTES, fileSize - offset))
  // Also catches NaN, which a parameter that is not a number leads to. The page then gets an empty
  // piece.
  if (!wanted) return Buffer.alloc(0)
  // Opened for each piece, so no handle stays open between requests or has to be closed when a
  // transfer breaks off.
  const file = await open(filePath)
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(wanted), 0, wanted, offset)
    // If the file has shrunk since the offer, fewer bytes are read than wanted. The rest of the
    // buffer is zeros and must not be sent as content.
    return buffer.subarray(0, bytesRead)
  } finally {
    await file.close()
  }
}
