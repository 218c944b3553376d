/*
 * Answers lookups of achievement games by file hash or number, and reports a user's progress,
 * completion and recent unlocks. Most replies are built by the helpers in raGames from two kinds
 * of stored records, the games and the unlocks of each user. Two actions write: hydrating a game
 * ends its pending state, and a sync copies the player's recent unlocks into the player's own
 * achievement records.
 */
import type { RaAchievementGrid, RaCompletionEntry, RaUserGameProgress } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import type { StoredRaGame } from '../../store/curationKinds'
import { idOf } from '../../store/ids'
import { completionRecord, countsOf, earnedSince, lookupRecord, raGameByHash, unlocksGet } from './raGames'

const DAY_MS = 86_400_000
/** How far a sync looks back. Older unlocks came over when the account was linked. */
const SYNC_DAYS = 30

const gameByHash = ({ store, query }: ServiceCall) => raGameByHash(store, query.textRequired('hash'))
const gameById = ({ store, query }: ServiceCall) => store.get('raGame', String(query.number('raGameId') ?? ''))

/**
 * lookupRecord holds back the achievements while a game is pending, so the flag has to be cleared
 * before the reply is built. A game that is not pending is not written again, and an unknown one
 * yields the empty lookup.
 */
function hydrate({ store }: ServiceCall, game: StoredRaGame | undefined) {
  const known = game?.isPending ? store.change('raGame', game, { isPending: false }) : game
  return { payload: lookupRecord(known) }
}

/**
 * An unknown game is no error here: it gives zero counts and no unlocks, so both callers can reply
 * in their usual form.
 */
function progressOf(call: ServiceCall) {
  const game = gameById(call)
  const unlocks = game ? unlocksGet(call.store, call.query.text('raUsername') ?? '', game.raGameId) : {}
  const counts = game
    ? countsOf(game, unlocks)
    : { numAchievements: 0, numAwardedToUser: 0, numAwardedToUserHardcore: 0 }
  return { game, unlocks, counts }
}

/**
 * Entries without a date get an empty text, which puts them last when the newest come first.
 */
const dateOf = ({ mostRecentAwardedDate }: RaCompletionEntry) => mostRecentAwardedDate ?? ''

export const raGameEndpoints = [
  endpoint('GET /retro-achievements/hash-lookup', (call) => lookupRecord(gameByHash(call))),
  endpoint('GET /retro-achievements/hash-hydrate', (call) => hydrate(call, gameByHash(call))),
  endpoint('GET /retro-achievements/game-lookup', (call) => lookupRecord(gameById(call))),
  endpoint('GET /retro-achievements/game-hydrate', (call) => hydrate(call, gameById(call))),

  // Achievement logic is fetched in the player's name; this service has its own, so the login is neither read nor kept.
  endpoint('POST /retro-achievements/patch-hydrate', () => ({ scheduled: false })),

  endpoint('GET /retro-achievements/user-game-progress', (call): RaUserGameProgress => {
    const { unlocks, counts } = progressOf(call)
    return { ...counts, unlocks }
  }),

  endpoint('GET /retro-achievements/user-game-achievement-grid', (call): RaAchievementGrid => {
    const { game, unlocks, counts } = progressOf(call)
    // isEnding is taken out here so that the rest spread does not carry it into the reply.
    const achievements = game?.achievements.map(({ isEnding: _isEnding, ...achievement }) => ({
      ...achievement,
      dateEarned: unlocks[achievement.id]?.earnedAt ?? null,
      dateEarnedHardcore: unlocks[achievement.id]?.earnedAtHardcore ?? null,
    }))
    return { ...counts, achievements: achievements ?? [] }
  }),

  endpoint('GET /retro-achievements/user-completion-progress', ({ store, query }) => {
    // Progress is stored under the name in lower case, so the query has to use the same form.
    const raUsername = (query.text('raUsername') ?? '').toLowerCase()
    const offset = Math.max(0, query.number('o') ?? 0)
    const progress = store.find('raProgress', { raUsername })
    const games = new Map(
      store
        .find('raGame', { id: progress.map(({ raGameId }) => String(raGameId)) })
        .map((game) => [game.raGameId, game]),
    )
    const results = progress
      .flatMap(({ raGameId, unlocks }) => {
        const game = games.get(raGameId)
        // Progress whose game is not stored is dropped here, before the total is taken.
        return game ? completionRecord(game, unlocks) : []
      })
      .sort((a, b) => dateOf(b).localeCompare(dateOf(a)) || a.gameId - b.gameId)
    // The total covers the whole list, not the page. With 120 results, an offset of 100 and a
    // count of 50, the reply has 20 results and a total of 120.
    return { results: results.slice(offset, offset + (query.number('c') ?? 100)), total: results.length }
  }),

  endpoint('GET /retro-achievements/user-recent-achievements', ({ store, query, now }) => {
    // Minutes become milliseconds; without a value the last 60 minutes count.
    const since = new Date(now.getTime() - (query.number('recentMinutes') ?? 60) * 60_000)
    return earnedSince(store, query.text('raUsername') ?? '', since)
  }),

  endpoint('POST /retro-achievements/sync-user-achievements', ({ store, account, body, now }) => {
    // Only the player's own name counts for the player's own achievements.
    const raUsername = body.text('raUsername')
    // An account without a linked name never passes, because undefined differs from every name
    // that was sent.
    if (!raUsername || raUsername.toLowerCase() !== account.raUsername?.toLowerCase()) return { synced: 0 }
    const earned = earnedSince(store, raUsername, new Date(now.getTime() - SYNC_DAYS * DAY_MS))
    // The record id is made from the account and the achievement, so a repeated sync addresses the
    // same records. The number returned below therefore counts all unlocks of the period, not just
    // new ones.
    for (const { id, title, description, badgeName, points, earnedAt, gameTitle } of earned)
      store.put('achievementUnlock', {
        id: idOf('achievementUnlock', `${account.id} RA ${id}`),
        accountId: account.id,
        source: 'RETRO_ACHIEVEMENTS',
        achievementId: null,
        icon: `/Badge/${badgeName}.png`,
        title,
        description,
        gameTitle,
        points,
        earnedAt,
      })
    return { synced: earned.length }
  }),
]
