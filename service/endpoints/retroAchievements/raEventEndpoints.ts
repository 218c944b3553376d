/*
 * Serves the events and the weekly hub of the achievement site, and takes in pages of that site
 * that a player sends. Events and the hub store only game numbers; gamesWithLibrary turns these
 * into games with the caller's files and unlocks, and both views build on it. An import checks
 * that the address belongs to the stored page before pageImport reads the HTML, and the views show
 * the result on their next call.
 */
import type { PlayJamHub, RaActiveEvents, RaEventAchievement, RaImportPage } from '../../../common/records'
import { HUB_PAGE_ID, RA_HOST } from '../../data/raPages'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import type { StoredRaEventEntry, StoredRaGame, StoredRaPage } from '../../store/curationKinds'
import { gamesByIds } from '../games'
import { pageImport } from './pageImport'
import { countsOf, earnedTime, imageIconOf, unlocksGet } from './raGames'

const DAY_MS = 86_400_000
/**
 * Compared with the length of the string, so it counts characters in UTF-16 units, not bytes.
 */
const HTML_MAX = 5_000_000

/** Days end at midnight UTC, weeks with Sunday. */
function expiryOf(expiresAt: StoredRaEventEntry['expiresAt'], now: Date): string | undefined {
  // Any other value is passed on as it stands, and null becomes undefined, so that the reply has
  // no expiry at all.
  if (expiresAt !== 'DAY' && expiresAt !== 'WEEK') return expiresAt ?? undefined
  const today = Math.floor(now.getTime() / DAY_MS)
  // Gives the days up to the next Monday, 00:00 UTC. getUTCDay is 3 on Wednesday: (3 + 6) % 7 = 2,
  // and 7 - 2 = 5 days. Sunday is 0 and gives 1, Monday gives 7.
  const days = expiresAt === 'DAY' ? 1 : 7 - ((now.getUTCDay() + 6) % 7)
  return new Date((today + days) * DAY_MS).toISOString()
}

/** Each game with what the caller has of it. */
function gamesWithLibrary(call: ServiceCall, raGameIds: number[]) {
  const { store, account, computerName } = call
  // Games are stored under their number as text. The set is needed because several achievements of
  // an event can belong to one game.
  const raGames = store.find('raGame', { id: [...new Set(raGameIds)].map(String) })
  const gameIds = raGames.flatMap((game) => game.gameId ?? [])
  const games = gamesByIds(call, gameIds, true)
  // Counts the caller's files for each game on the current computer; a game without files has no
  // entry here.
  const counts = new Map<string, number>()
  for (const { gameId } of store.find('userFile', { accountId: account.id, computerName, gameId: gameIds }))
    counts.set(gameId!, (counts.get(gameId!) ?? 0) + 1)
  return new Map(
    raGames.map((raGame) => {
      // A site game that has no counterpart in our catalogue ends with 0 files and, below, with no
      // cover.
      const userFileCount = counts.get(raGame.gameId ?? '') ?? 0
      const shared = {
        appGameId: raGame.gameId,
        systemCode: raGame.systemCode,
        coverImageUrl: games.get(raGame.gameId ?? '')?.urlFrontCoverPortrait ?? null,
        inLibrary: userFileCount > 0,
        userFileCount,
      }
      // Keyed by the site's number, since event entries and pages refer to games by it.
      return [
        raGame.raGameId,
        { raGame, shared, unlocks: unlocksGet(store, account.raUsername ?? '', raGame.raGameId) },
      ]
    }),
  )
}

const badge = (call: ServiceCall, game: StoredRaGame, achievementId: number, end = '') => {
  // A game created by a page import starts without achievements. The achievement id then stands in
  // for the badge name, so the address can still be built.
  const name = game.achievements.find(({ id }) => id === achievementId)?.badgeName ?? String(achievementId)
  return call.addresses.media(`/Badge/${name}${end}.png`)
}

/**
 * An event page has its items on the event record, other pages on themselves.
 */
const itemCount = ({ store }: ServiceCall, page: StoredRaPage) =>
  page.eventId ? (store.get('raEvent', page.eventId)?.entries.length ?? 0) : page.raGameIds.length

export const raEventEndpoints = [
  endpoint('GET /retro-achievements/active-events', (call): RaActiveEvents => {
    const events = call.store.find('raEvent')
    const games = gamesWithLibrary(
      call,
      events.flatMap(({ entries }) => entries.map(({ raGameId }) => raGameId)),
    )
    const groups = events.map(({ id, title, kind, entries }) => ({
      slug: id,
      ...(title && { title }),
      kind,
      achievements: entries.flatMap(({ achievementId, raGameId, expiresAt, ...entry }): RaEventAchievement[] => {
        const found = games.get(raGameId)
        // Only the entry is dropped when its game is unknown; the group stays, even if it ends up
        // empty.
        if (!found) return []
        const expiry = expiryOf(expiresAt, call.now)
        return [
          {
            entryId: `${id}.${achievementId}`,
            raSourceAchievementId: achievementId,
            raGameId,
            ...entry,
            gameTitle: found.raGame.title,
            ...found.shared,
            unlocked: earnedTime(found.unlocks[achievementId]) !== null,
            ...(expiry && { expiresAt: expiry }),
            eventBadgeUnlockedUrl: badge(call, found.raGame, achievementId),
            eventBadgeLockedUrl: badge(call, found.raGame, achievementId, '_lock'),
          },
        ]
      }),
    }))
    return { groups, hasRaCredentials: call.account.raUsername !== null }
  }),

  endpoint('GET /retro-achievements/weekly-hub', (call): PlayJamHub => {
    // Without a stored hub page the reply is an empty list marked as stale, not an error.
    const page = call.store.get('raPage', HUB_PAGE_ID)
    const found = gamesWithLibrary(call, page?.raGameIds ?? [])
    // Goes through the page's own list rather than the map, which keeps the order of the page.
    const games = (page?.raGameIds ?? []).flatMap((raGameId) => {
      const game = found.get(raGameId)
      if (!game) return []
      const counts = countsOf(game.raGame, game.unlocks)
      return {
        raGameId,
        title: game.raGame.title,
        ...game.shared,
        imageIconUrl: call.addresses.media(imageIconOf(game.raGame)),
        numAwarded: counts.numAwardedToUser,
        maxPossible: counts.numAchievements,
      }
    })
    return {
      games,
      summary: { hubGameCount: games.length, inLibraryCount: games.filter((game) => game.inLibrary).length },
      hub: { isStale: page?.isStale ?? true },
      hasRaCredentials: call.account.raUsername !== null,
    }
  }),

  endpoint('GET /retro-achievements/desktop-import/pages', (call): RaImportPage[] =>
    call.store.find('raPage').map((page) => ({
      key: page.id,
      url: `https://${RA_HOST}${page.path}`,
      title: page.title,
      type: page.type,
      itemCount: itemCount(call, page),
      isStale: page.isStale,
    })),
  ),

  endpoint('POST /retro-achievements/desktop-import/pages/{pageKey}', (call) => {
    const page = call.store.get('raPage', call.params.pageKey)
    if (!page) throw notFound('Page')
    const sourceUrl = call.body.textRequired('sourceUrl')
    const html = call.body.textRequired('html')
    if (html.length > HTML_MAX) throw new Refusal(400, 'The page is too large')
    // Imported pages are shown to all players, so only the event's own page is accepted.
    const source = URL.canParse(sourceUrl) ? new URL(sourceUrl) : undefined
    const path = source?.pathname.replace(/\/+$/, '') ?? ''
    // The path may be followed by a hyphen and more text. For a stored path /event/12, both
    // /event/12 and /event/12-name fit, but /event/123 does not. Slashes at the end were cut off
    // before.
    const isPage = path === page.path || path.startsWith(`${page.path}-`)
    if (source?.protocol !== 'https:' || source.hostname !== RA_HOST || !isPage)
      throw new Refusal(400, `This is not the page "${page.title}"`)
    const count = pageImport(call.store, page, html)
    // A count of 0 means that neither the page nor its event was updated, so the earlier content
    // stays in place.
    if (!count) throw new Refusal(400, 'Nothing was found on this page. Sign in there and try again.')
    return page.type === 'PLAYJAM' ? { gameCount: count } : { entryCount: count }
  }),
]
