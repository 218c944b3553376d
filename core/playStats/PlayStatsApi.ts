// Counts how often and how long each game is played on this computer. A count leaves the local store only once the
// service has acknowledged it, so that neither a lost connection nor the end of the program loses any. Each count belongs
// to the player who was signed in when the game started, and is sent only while that player is signed in.
import { createHash } from 'node:crypto'
import { StorageKey } from '../../common/enumerations'
import type { Id, Profile } from '../../common/records'
import { isServiceFailure, type ServiceAnswer } from '../../common/serviceAnswer'
import type { BaseApi } from '../api/BaseApi'
import type { PlayStatsEntry } from '../api/table/catalogueTable'
import type { VantorApi } from '../api/VantorApi'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import { loggerGet } from '../system/LoggerApi'
import { accountOf, type PlayStatsSyncState, pendingEntriesOf, sessionsOf } from './playStatsRecord'

const TICK_MS = 30_000
const FLUSH_MS = 120_000
const MINUTE_MS = 60_000
// A computer that slept with a game open must not count the whole night at once.
const TICK_MINUTES_MAX = 30

export class PlayStatsApi {
  private readonly state: PlayStatsSyncState = { version: 1, pending: {}, activeSessions: {} }
  /** Those that were open when the program ended. Nobody knows yet whether their games still run. */
  private sessionsLeft: PlayStatsSyncState['activeSessions'] = {}
  private tickTimer: NodeJS.Timeout | undefined
  private flushTimer: NodeJS.Timeout | undefined
  private isFlushing = false

  constructor(
    private readonly base: Pick<BaseApi, 'computerName' | 'authTokenGet' | 'sessionHold' | '_apiGet'>,
    private readonly vantor: Pick<VantorApi, 'playStatsSync'>,
    private readonly store: Pick<LocalStorageApi, 'get' | 'set'>,
    private readonly now: () => number = Date.now,
  ) {
    this.storeLoad()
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
    const player = this.playerGet()
    if (!gameId || !player) return
    const computerName = this.computerNameGet()
    this.pendingIncrement(gameId, computerName, 1, 0, player)
    const session = { player, gameId, computerName, lastTickAt: this.now() }
    this.state.activeSessions[this.sessionKeyGet(gameId, computerName)] = session
    this.storeSave()
  }

  /** Goes on with the session of a game that has been running since before the program's last end. */
  gameResumed(gameId: Id) {
    const key = this.sessionKeyGet(gameId, this.computerNameGet())
    const session = this.sessionsLeft[key]
    if (!session) return
    delete this.sessionsLeft[key]
    this.state.activeSessions[key] = session
    this.storeSave()
  }

  /** Counts every started minute: a game played for ten seconds has been played for one. */
  gameEnded(gameId: Id) {
    const key = this.sessionKeyGet(gameId, this.computerNameGet())
    const session = this.state.activeSessions[key]
    if (!gameId || !session) return
    const minutes = Math.ceil((this.now() - session.lastTickAt) / MINUTE_MS)
    this.pendingIncrement(gameId, session.computerName, 0, minutes, session.player)
    delete this.state.activeSessions[key]
    this.storeSave()
    this.flush()
  }

  sessionsTick() {
    let isChanged = false
    for (const session of Object.values(this.state.activeSessions)) {
      const minutes = Math.min(Math.floor((this.now() - session.lastTickAt) / MINUTE_MS), TICK_MINUTES_MAX)
      if (minutes <= 0) continue
      this.pendingIncrement(session.gameId, session.computerName, 0, minutes, session.player)
      session.lastTickAt += minutes * MINUTE_MS
      isChanged = true
    }
    if (isChanged) this.storeSave()
  }

  /** Never throws: what could not be sent stays pending and goes with the next flush. */
  async flush(): Promise<void> {
    if (this.isFlushing || !Object.keys(this.state.pending).length) return
    this.isFlushing = true
    try {
      await this.base.sessionHold()(() => this.pendingSend())
    } catch (error) {
      loggerGet().warn(`play stats flush skipped: ${(error as Error)?.message || error}`)
    } finally {
      this.isFlushing = false
    }
  }

  pendingIncrement(gameId: Id, computerName: string, plays: number, minutes: number, player: string) {
    const key = `${player}::${this.sessionKeyGet(gameId, computerName)}`
    this.state.pending[key] ??= { player, gameId, computerName, timesPlayedIncrement: 0, minutesPlayedIncrement: 0 }
    const entry = this.state.pending[key]
    entry.timesPlayedIncrement += Math.max(0, plays)
    entry.minutesPlayedIncrement += Math.max(0, minutes)
  }

  sessionKeyGet(gameId: Id, computerName: string): string {
    return `${gameId}::${computerName}`
  }

  /** A session left open when the program ended is over, unless its game turns out to run still: see `gameResumed`. */
  storeLoad() {
    const stored = this.store.get(StorageKey.PLAY_STATS_SYNC)
    this.state.account = accountOf(stored)
    this.sessionsLeft = sessionsOf(stored)
    for (const entry of pendingEntriesOf(stored)) {
      // Versions before the first release did not note the player.
      const player = entry.player ?? this.playerGet()
      if (player) this.pendingAdd(entry, player)
    }
  }

  /** Never throws: on a full disk games are played all the same, and the next change is stored with this one. */
  storeSave() {
    try {
      this.store.set(StorageKey.PLAY_STATS_SYNC, this.state)
    } catch (error) {
      loggerGet().warn(`play stats cannot be stored: ${(error as Error).message}`)
    }
  }

  private async pendingSend() {
    const player = await this.accountIdGet()
    const sent = Object.entries(this.state.pending)
      .filter(([, entry]) => entry.player === player && entry.timesPlayedIncrement + entry.minutesPlayedIncrement > 0)
      .map(([key, { player: _, ...entry }]) => ({ key, entry }))
    if (!sent.length) return
    const answer = await this.vantor.playStatsSync({ entries: sent.map(({ entry }) => entry) })
    if (isServiceFailure(answer) || typeof answer?.processed !== 'number') return
    const { pending } = this.state
    for (const { key, entry } of sent) {
      // What was counted while the request was under way stays pending.
      pending[key].timesPlayedIncrement -= entry.timesPlayedIncrement
      pending[key].minutesPlayedIncrement -= entry.minutesPlayedIncrement
      if (!pending[key].timesPlayedIncrement && !pending[key].minutesPlayedIncrement) delete pending[key]
    }
    this.storeSave()
  }

  /** Who is signed in: the account's id, or the hash of the session token until the service has told the id. */
  private playerGet(): string | null {
    const token = this.base.authTokenGet()
    const tokenHash = token && createHash('sha256').update(token).digest('hex')
    return this.state.account?.tokenHash === tokenHash ? this.state.account.id : tokenHash
  }

  /** Asks the service once for each token. What was counted under the token's hash then gets the account's id. */
  private async accountIdGet(): Promise<Id | null> {
    const player = this.playerGet()
    if (!player || player === this.state.account?.id) return player
    const profile = (await this.base._apiGet('/account/profile')) as ServiceAnswer<Profile>
    if (isServiceFailure(profile) || !profile?.id) return null
    this.state.account = { tokenHash: player, id: profile.id }
    for (const [key, entry] of Object.entries(this.state.pending)) {
      if (entry.player !== player) continue
      delete this.state.pending[key]
      this.pendingAdd(entry, profile.id)
    }
    for (const session of [...Object.values(this.state.activeSessions), ...Object.values(this.sessionsLeft)])
      if (session.player === player) session.player = profile.id
    this.storeSave()
    return profile.id
  }

  private pendingAdd(entry: PlayStatsEntry, player: string) {
    const { gameId, computerName, timesPlayedIncrement, minutesPlayedIncrement } = entry
    this.pendingIncrement(gameId, computerName, timesPlayedIncrement, minutesPlayedIncrement, player)
  }

  private computerNameGet(): string {
    return this.base.computerName || 'unknown'
  }
}
