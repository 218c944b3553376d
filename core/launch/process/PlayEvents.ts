// Tells the playing time and the service when a game begins and ends.
import { UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { Id, UserFile } from '../../../common/records'
import type { BaseApi } from '../../api/BaseApi'
import type { PlayStatsApi } from '../../playStats/PlayStatsApi'
import { loggerGet } from '../../system/LoggerApi'

export class PlayEvents {
  private activeGameSession: { gameId: Id } | null = null
  private events: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly apiBase: BaseApi,
    private readonly playStats: Pick<PlayStatsApi, 'gameStarted' | 'gameResumed' | 'gameEnded'>,
  ) {}

  /** The session is noted before the service hears of it: a game can end while the event is on its way. */
  gameStarted({ gameId }: UserFile) {
    if (!gameId) return
    this.activeGameSession = { gameId }
    this.playStats.gameStarted(gameId)
    this.eventCreate(gameId, UsageEventType.PLAY)
  }

  /** A game that an earlier run of this program started: only its end is told to the service. */
  gameResumed({ gameId }: UserFile) {
    if (!gameId) return
    this.activeGameSession = { gameId }
    this.playStats.gameResumed(gameId)
  }

  gameEnded({ gameId }: UserFile) {
    if (!gameId || this.activeGameSession?.gameId !== gameId) return
    this.activeGameSession = null
    this.playStats.gameEnded(gameId)
    this.eventCreate(gameId, UsageEventType.PLAY_END)
  }

  /** One after another: the end of a short game must not overtake its beginning. */
  private eventCreate(gameId: Id, event: UsageEventType) {
    const record = { uid: gameId, entityId: gameId, source: UsageEventSource.APP, entityType: UsageEntityType.GAME }
    this.events = this.events
      .then(() => this.apiBase.eventCreate({ ...record, event }))
      .catch((error: Error) => loggerGet().warn(`Failed to create ${event} event: ${error.message}`))
  }
}
