// Counts how often and how long each game is played on this computer. A count leaves the local store only once the
// service has acknowledged it, so that neither a lost connection nor the end of the program loses any.
import { StorageKey } from '../../common/enumerations'
import type { Id } from '../../common/records'
import { isServiceFailure } from '../../common/serviceAnswer'
import type { BaseApi } from '../api/BaseApi'
import type { PlayStatsEntry } from '../api/table/catalogueTable'
import type { VantorApi } from '../api/VantorApi'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import { loggerGet } from '../system/LoggerApi'

interface ActiveSession {
  gameId: Id
  computerName: string
  /** The moment up to which the session's minutes have been counted. */
  lastTickAt: number
}

interface PlayStatsSyncState {
  version: 1
  pending: Record<string, PlayStatsEntry>
  activeSessions: Record<string, ActiveSession>
}

const TICK_MS = 30_000
const FLUSH_MS = 120_000
const MINUTE_MS = 60_000
// A computer that slept with a game open must not count the whole night at once.
const TICK_MINUTES_MAX = 30

export class PlayStatsApi {
  private readonly state: PlayStatsSyncState
  private tickTimer: NodeJS.Timeout | undefined
  private flushTimer: NodeJS.Timeout | undefined
  private isFlushing = false

  constructor(
    private readonly base: Pick<BaseApi, 'computerName'>,
    private readonly vantor: Pick<VantorApi, 'playStatsSync'>,
    private readonly store: Pick<LocalStorageApi, 'get' | 'set'>,
    private readonly now: () => number = Date.now,
  ) {
    this.state = this.storeLoad()
  }

  start() {
    this.tickTimer ??= setInterval(() => this.sessionsTick(), TICK_MS)
    this.flushTimer ??= setInterval(() => this.flush(), FLUSH_MS)
    this.sessionsTick()
    this.flush()
  }

  async stop(): Promise<void> {
    clearInterval(this.tickTimer)
    clearInterval(this.flushTimer)
    this.tickTimer = undefined
    this.flushTimer = undefined
    this.sessionsTick()
    await this.flush()
  }

  gameStarted(gameId: Id) {
    if (!gameId) return
    const computerName = this.computerNameGet()
    this.pendingIncrement(gameId, computerName, 1, 0)
    const session = { gameId, computerName, lastTickAt: this.now() }
    this.state.activeSessions[this.sessionKeyGet(gameId, computerName)] = session
    this.storeSave()
  }

  /** Counts every started minute: a game played for ten seconds has been played for one. */
  gameEnded(gameId: Id) {
    const key = this.sessionKeyGet(gameId, this.computerNameGet())
    const session = this.state.activeSessions[key]
    if (!gameId || !session) return
    const minutes = Math.ceil((this.now() - session.lastTickAt) / MINUTE_MS)
    this.pendingIncrement(gameId, session.computerName, 0, minutes)
    delete this.state.activeSessions[key]
    this.storeSave()
    this.flush()
  }

  sessionsTick() {
    let isChanged = false
    for (const session of Object.values(this.state.activeSessions)) {
      const minutes = Math.min(Math.floor((this.now() - session.lastTickAt) / MINUTE_MS), TICK_MINUTES_MAX)
      if (minutes <= 0) continue
      this.pendingIncrement(session.gameId, session.computerName, 0, minutes)
      session.lastTickAt += minutes * MINUTE_MS
      isChanged = true
    }
    if (isChanged) this.storeSave()
  }

  /** Never raises: what could not be sent stays pending and goes with the next flush. */
  async flush(): Promise<void> {
    if (this.isFlushing) return
    const entries = Object.values(this.state.pending)
      .filter((entry) => entry.timesPlayedIncrement > 0 || entry.minutesPlayedIncrement > 0)
      .map((entry) => ({ ...entry }))
    if (!entries.length) return
    this.isFlushing = true
    try {
      const answer = await this.vantor.playStatsSync({ entries })
      if (!isServiceFailure(answer) && typeof answer?.processed === 'number') this.pendingAcknowledge(entries)
    } catch (error) {
      loggerGet().warn(`play stats flush skipped: ${(error as Error)?.message || error}`)
    } finally {
      this.isFlushing = false
    }
  }

  pendingIncrement(gameId: Id, computerName: string, plays: number, minutes: number) {
    const key = this.sessionKeyGet(gameId, computerName)
    this.state.pending[key] ??= { gameId, computerName, timesPlayedIncrement: 0, minutesPlayedIncrement: 0 }
    const entry = this.state.pending[key]
    entry.timesPlayedIncrement += Math.max(0, plays)
    entry.minutesPlayedIncrement += Math.max(0, minutes)
  }

  sessionKeyGet(gameId: Id, computerName: string): string {
    return `${gameId}::${computerName}`
  }

  storeLoad(): PlayStatsSyncState {
    const stored = this.store.get(StorageKey.PLAY_STATS_SYNC) as Partial<PlayStatsSyncState> | null | undefined
    const pending = stored?.version === 1 ? stored.pending : undefined
    // A session left open when the program ended is over: nobody knows when its game was closed.
    return { version: 1, pending: pending ?? {}, activeSessions: {} }
  }

  /** Never raises: on a full disk games are played all the same, and the next change is stored with this one. */
  storeSave() {
    try {
      this.store.set(StorageKey.PLAY_STATS_SYNC, this.state)
    } catch (error) {
      loggerGet().warn(`play stats cannot be stored: ${(error as Error).message}`)
    }
  }

  // What was counted while the request was under way stays pending.
  private pendingAcknowledge(entries: PlayStatsEntry[]) {
    const { pending } = this.state
    for (const sent of entries) {
      const key = this.sessionKeyGet(sent.gameId, sent.computerName)
      const entry = pending[key]
      entry.timesPlayedIncrement -= sent.timesPlayedIncrement
      entry.minutesPlayedIncrement -= sent.minutesPlayedIncrement
      if (!entry.timesPlayedIncrement && !entry.minutesPlayedIncrement) delete pending[key]
    }
    this.storeSave()
  }

  private computerNameGet(): string {
    return this.base.computerName || 'unknown'
  }
}
