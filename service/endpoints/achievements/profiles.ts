/*
 * Gathers what a player's profile shows from standings, games, collections, playlists, unlocks and
 * challenge attempts. The profile carries short cuts of the longer lists, and the helpers that
 * page those lists are shared with the endpoints, so both draw on the same records. The account is
 * looked up first and handed on, which lets the later steps assume that it exists.
 */
import type { UserGame, UserProfile } from '../../../common/records'
import type { ServiceCall } from '../../http/endpoint'
import { notFound } from '../../http/Refusal'
import type { StoredAccount } from '../../store/recordKinds'
import type { Store } from '../../store/Store'
import { collectionGameRecords, collectionRecord } from '../collectionEndpoints'
import { playlistRecords } from '../music/playlists'
import { recentGames } from '../recentGames'
import { measures } from './measures'
import { progressionOf, ranking, standingsGet } from './progression'
import { catalogRecords } from './unlocks'

/**
 * Both the length of the list inside the profile and the default page size of the full list, so
 * page 2 continues where the profile stops.
 */
export const RECENT_SHOWN = 8
export const COLLECTION_SHOWN = 14

export function profileAccount({ store }: ServiceCall, userId: string): StoredAccount {
  const account = store.get('account', userId)
  if (!account) throw notFound('User')
  return account
}

export function collectionPage(call: ServiceCall, collectionId: string) {
  // Without a limit in the query, a page holds COLLECTION_SHOWN games.
  const { limit, offset } = call.query.page(COLLECTION_SHOWN)
  const systemCode = call.query.text('systemCode')
  const games = collectionGameRecords(call, call.store.find('collectionGame', { collectionId }), true).filter(
    ({ game }) => !systemCode || game.systemCode === systemCode,
  )
  // The system filter has already run, so pages and gameCount both refer to the filtered games.
  // With 20 matches, a limit of 14 and an offset of 14, this returns 6 games and a gameCount of
  // 20.
  return { collectionGames: games.slice(offset, offset + limit), gameCount: games.length }
}

export const profileCollections = (call: ServiceCall, userId: string) =>
  call.store.find('collection', { accountId: userId }).map((collection) => collectionRecord(call, collection, true))

/**
 * Takes the latest of the account's creation, its last usage event and its last unlock.
 */
function lastActiveAt(store: Store, user: StoredAccount): string {
  const [row] = store.rows<{ event: string | null; unlock: string | null }>(
    `SELECT (SELECT max(createdAt) FROM usageEvent WHERE accountId = ?) AS event,
       (SELECT max(earnedAt) FROM achievementUnlock WHERE accountId = ?) AS unlock`,
    user.id,
    user.id,
  )
  // Event times are stored with a space and without a zone. '2026-05-01 12:00:00' becomes
  // '2026-05-01T12:00:00.000Z', the form needed for comparing it as text with the other times.
  const event = row!.event && `${row!.event.replace(' ', 'T')}.000Z`
  // A null from an account without events or unlocks is skipped, so createdAt is what remains for
  // a new player.
  return [user.createdAt, event, row!.unlock].reduce<string>((last, time) => (time && time > last ? time : last), '')
}

function challengesOf({ store, addresses }: ServiceCall, accountId: string): UserProfile['challenges'] {
  // Oldest first, which decides ties in the loop below.
  const attempts = store.find('stageAttempt', { accountId }, { order: 'createdAt' })
  const best = new Map<string, (typeof attempts)[number]>()
  // Keeps the fastest attempt for each stage. The strict comparison lets the earlier of two equal
  // times stand: of 900, 850 and 850 frames, the second attempt is kept.
  for (const attempt of attempts)
    if (attempt.elapsedFrames < (best.get(attempt.stageId)?.elapsedFrames ?? Number.POSITIVE_INFINITY))
      best.set(attempt.stageId, attempt)
  // Newest first, so that the cut to 8 below keeps the latest personal bests.
  const bests = [...best.values()].sort((a, b) => b.createdAt.localeCompare(a.createdAt))
  return {
    attemptCount: attempts.length,
    personalBestCount: bests.length,
    rainbowCount: bests.filter((attempt) => attempt.isRainbow).length,
    recentPersonalBests: bests.slice(0, 8).map(({ id, setId, stageId, isRainbow, stars, createdAt }) => {
      // A set, challenge or game that is not found does not drop the entry; its titles become
      // empty and its thumb null.
      const set = store.get('challengeSet', setId)
      const challenge = store.first('challenge', { stageId })
      const game = challenge && store.get('game', challenge.gameId)
      return {
        id,
        thumb: game ? addresses.media(`/media/screenshot/${game.id}.1.svg`) : null,
        challengeTitle: set?.title ?? '',
        gameTitle: game?.title ?? '',
        isRainbow,
        stars,
        createdAt,
      }
    }),
  }
}

export function profileRecord(call: ServiceCall, user: StoredAccount): UserProfile {
  const { store, addresses, now } = call
  // Read once, so that rank and progression come from the same standings.
  const standings = standingsGet(store, now)
  // Is -1 for an account that is not in the ranking, which becomes a null rank below; otherwise
  // the index plus one is the rank.
  const place = ranking(standings, 'ALL_TIME').findIndex((standing) => standing.accountId === user.id)
  const recent = recentGames(call, user.id, { limit: RECENT_SHOWN, offset: 0 })
  const collections = profileCollections(call, user.id)
  const favorites = collections.find((collection) => collection.kind === 'FAVORITES')?.collectionGames ?? []
  // Takes the last custom collection in the store's order that has games, since numItems of 0
  // counts as false. If there is none, latestCollection is left out of the record altogether.
  const latest = collections.findLast(({ kind, numItems }) => kind === 'CUSTOM' && numItems)
  const bySystem = new Map<UserGame['systemCode'], number>()
  // Counts all favorites, not only the ones shown. The result is later sorted by count, with equal
  // counts in order of system code.
  for (const { game } of favorites) bySystem.set(game.systemCode, (bySystem.get(game.systemCode) ?? 0) + 1)
  // The descending order makes the first 20 below the most recent unlocks.
  const unlocks = store.find('achievementUnlock', { accountId: user.id }, { order: 'earnedAt', descending: true })
  return {
    user: {
      id: user.id,
      name: user.name,
      thumb: addresses.media(user.thumb),
      banner: addresses.media(user.banner),
      type: user.type,
      createdAt: user.createdAt,
      country: user.country,
      tagline: user.tagline,
      raUsername: user.raUsername,
    },
    progression: progressionOf(standings.get(user.id), addresses),
    rank: place < 0 ? null : place + 1,
    lastActiveAt: lastActiveAt(store, user),
    library: {
      gamesPlayed: measures.gamesPlayed(store, user.id),
      minutesPlayed: measures.minutesPlayed(store, user.id),
      favoritesCount: favorites.length,
      recentlyPlayedCount: recent.total,
      favoritesBySystem: [...bySystem]
        .map(([systemCode, gameCount]) => ({ systemCode, gameCount }))
        .sort((a, b) => b.gameCount - a.gameCount || a.systemCode.localeCompare(b.systemCode)),
    },
    recentlyPlayed: recent.items,
    favorites: { collectionGames: favorites.slice(0, COLLECTION_SHOWN) },
    ...(latest && {
      latestCollection: { ...latest, collectionGames: latest.collectionGames.slice(0, COLLECTION_SHOWN) },
    }),
    collections,
    playlists: playlistRecords(call, store.find('playlist', { accountId: user.id })),
    vantorUnlocks: catalogRecords(store, user.id, addresses).filter((achievement) => achievement.unlocked),
    recentAchievements: unlocks.slice(0, 20).map(({ id, title, description, icon, earnedAt, source, gameTitle }) => ({
      id,
      achievementTitle: title,
      achievementDescription: description,
      iconUrl: addresses.media(icon),
      earnedAt,
      source,
      gameTitle,
    })),
    challenges: challengesOf(call, user.id),
  }
}
