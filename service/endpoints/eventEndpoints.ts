/*
 * Records usage events for an account and keeps the play data of its games. A PLAY event for a
 * game does two things: it adds an event and updates the time on the account's record of that
 * game. The play counts are not derived from events but arrive through their own sync. Hiding
 * exists twice and separately, as a flag on single events and as a flag on the game record for the
 * recently played list.
 */
import type { UsageEvent } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { Refusal } from '../http/Refusal'
import { idNew } from '../store/ids'
import { ownerOmit } from '../store/ownerOmit'
import { recentGames } from './recentGames'
import { plainTime } from './times'
import { gameIdOf, userGameEnsure, userGameGet } from './userGames'

/**
 * Both numbers are amounts to add, not totals, and count as 0 when left out.
 */
interface PlayStatsEntry {
  gameId: string
  computerName?: string
  timesPlayedIncrement?: number
  minutesPlayedIncrement?: number
}

/**
 * Hidden events are left out unless includeHidden is set, which leaves that condition undefined.
 */
const eventFilter = ({ account, query }: ServiceCall) => ({
  accountId: account.id,
  event: query.text('event'),
  entityType: query.text('entityType'),
  entityId: query.text('entityId'),
  isHidden: query.flag('includeHidden') ? undefined : false,
})

export const eventEndpoints = [
  endpoint('POST /account/events', ({ store, account, body, computerName = '', now }) => {
    const event = {
      uid: body.text('uid') ?? '',
      source: (body.text('source') ?? 'APP') as UsageEvent['source'],
      event: body.textRequired('event') as UsageEvent['event'],
      entityType: body.text('entityType') as UsageEvent['entityType'],
      entityId: body.text('entityId') ?? null,
    }
    const isGame = event.entityType === 'GAME'
    // Only games have their id resolved; the ids of other entities are stored as they were sent.
    const entityId = isGame ? gameIdOf(store, account.id, event.entityId) : event.entityId
    if (isGame && event.event === 'PLAY' && entityId) {
      const userGame = userGameEnsure(store, account.id, entityId)
      // Playing a game also brings it back into the recently played list if it had been hidden
      // there.
      if (userGame) store.change('userGame', userGame, { recentlyPlayedAt: now.toISOString(), isRecentHidden: false })
    }
    const record = { id: idNew(), accountId: account.id, computerName, createdAt: plainTime(now), isHidden: false }
    // The resolved entityId stands last, so it replaces the one inside event.
    return ownerOmit(store.insert('usageEvent', { ...event, ...record, entityId }))
  }),

  endpoint('GET /account/events', (call) => {
    const { store, query } = call
    const { limit } = query.page()
    const isUnique = query.flag('uniqueEntities')
    // With uniqueEntities the limit can only be applied after repeats are dropped. For events of
    // A, A and B, a limit of 2 in the store would leave just A.
    const events = store.find('usageEvent', eventFilter(call), {
      order: 'createdAt',
      descending: true,
      limit: isUnique ? undefined : limit,
    })
    // The events come newest first, so the one kept for each entity is its latest. Set.add returns
    // the set, which is truthy, so the filter notes an id and keeps its event in one step. Events
    // without an entity share one key, and only the newest of them stays.
    const seen = new Set<string>()
    return events
      .filter((event) => !isUnique || (!seen.has(event.entityId ?? '') && seen.add(event.entityId ?? '')))
      .slice(0, limit)
      .map(ownerOmit)
  }),

  endpoint('PUT /account/events/hide', ({ store, account, body }) => {
    const ids = body.list<string>('ids') ?? (body.text('id') ? [body.text('id')!] : [])
    // The account is part of the condition, so ids of other accounts' events find nothing and are
    // not counted.
    const events = store.find('usageEvent', { accountId: account.id, id: ids })
    for (const event of events) store.change('usageEvent', event, { isHidden: body.flag('isHidden') ?? true })
    return { updated: events.length }
  }),

  endpoint('GET /account/events/recently-played', (call) => {
    const isOldestFirst = call.query.text('sortOrder')?.toUpperCase() === 'ASC'
    return recentGames(call, call.account.id, { ...call.query.page(20), isOldestFirst }).items
  }),

  // Hidden until the game is played again.
  endpoint('PUT /account/events/recently-played/hide', ({ store, account, body }) => {
    const gameId = gameIdOf(store, account.id, body.textRequired('gameId'))!
    // Looks the record up without creating it: a game that has none is left alone, and the answer
    // is the same.
    const userGame = userGameGet(store, account.id, gameId)
    const isRecentHidden = body.flag('isHidden') ?? true
    if (userGame) store.change('userGame', userGame, { isRecentHidden })
    return { gameId, isHidden: isRecentHidden }
  }),

  endpoint('POST /account/events/play-stats/sync', ({ store, account, body }) => {
    const entries = body.list<PlayStatsEntry>('entries')
    if (!entries) throw new Refusal(400, 'entries must be a list')
    for (const { gameId, timesPlayedIncrement = 0, minutesPlayedIncrement = 0 } of entries) {
      const userGame = userGameEnsure(store, account.id, gameIdOf(store, account.id, gameId) ?? '')
      // Counts of unknown games are skipped but acknowledged, or the program would send them again for ever.
      if (!userGame) continue
      // Anything that is not a number counts as 0, and negative amounts are raised to 0, so a
      // count never goes down. A stored 5 becomes 7 with an increment of 2, and stays 5 with -3 or
      // "x".
      store.change('userGame', userGame, {
        timesPlayedCount: userGame.timesPlayedCount + Math.max(0, Number(timesPlayedIncrement) || 0),
        minutesPlayedCount: userGame.minutesPlayedCount + Math.max(0, Number(minutesPlayedIncrement) || 0),
      })
    }
    return { processed: entries.length }
  }),
]
