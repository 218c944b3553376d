/*
 * Answers requests about the shared catalogue of games: lists for matching files, paged lists,
 * search, related games and a written description. A handler takes the call, reads stored games
 * from its store, and where a client needs full records passes them through gameRecords or
 * gamesByIds. The lists for matching are built straight from stored games and come whole, while
 * the paged list and the search apply the account's adult filter. Two handlers write: one keeps a
 * list of related games, the other a research text, and both leave an existing one as it is.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { CatalogDbRow, CatalogMameRow, CatalogPcRow, CatalogTitleRow, MatchCatalogs } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound, Refusal } from '../http/Refusal'
import type { StoredGame } from '../store/recordKinds'
import { gameRecords, gamesByIds } from './games'
import { outsideRows } from './outsideGames'
import { relatedGamesFind, relatedGamesGet } from './relatedGames'
import { searchTextCreate } from './titles'
import { userGameGet, userGameRecords } from './userGames'

/**
 * Throws instead of returning undefined, so handlers can use the result without a check. Those
 * that write call it first, so an unknown id ends the request before anything is stored.
 */
export function gameGet({ store }: ServiceCall, id: string): StoredGame {
  const game = store.get('game', id)
  if (!game) throw notFound('Game')
  return game
}

const systemGames = ({ store }: ServiceCall, systemCode: string) =>
  store.find('game', { systemCode }, { order: 'titleSort' })

/** What files of a game can be called, each with the text that it is found by. Few file names carry accents. */
function namesOf({ title, titleCompare, aliases = [] }: StoredGame): { name: string; titleCompare: string }[] {
  // Keyed by compare text and begun with the main title, so an alias that adjusts to the same text
  // can't replace it.
  const names = new Map([[titleCompare, title]])
  // NFD splits an accented letter into the letter and its mark, and the marks are then dropped:
  // "Pokémon" also becomes findable as "Pokemon".
  for (const name of [...aliases, title.normalize('NFD').replace(/\p{M}/gu, '')]) {
    const compare = titleAdjust(name)
    if (!names.has(compare)) names.set(compare, name)
  }
  return [...names].map(([compare, name]) => ({ name, titleCompare: compare }))
}

/** Lists leave adult games out for players who want it so; what files are matched against always holds all games. */
const adultFilter = ({ account }: ServiceCall) => (account.nsfwEnabled === false ? false : undefined)

/** What a typed title could mean: our own games and those of the other catalogues, not ranked. */
export function matchCatalogsGet(call: ServiceCall): MatchCatalogs {
  const { store, body } = call
  const systemCode = body.textRequired('systemCode') as SystemCodeType
  return {
    queryAdjusted: titleAdjust(body.text('query') ?? ''),
    vantorRows: systemGames(call, systemCode).flatMap((game) =>
      namesOf(game).map(({ name, titleCompare }) => ({
        gameId: game.id,
        canonicalTitle: game.title,
        matchLabel: name,
        titleCompare,
        ...(game.year && { year: game.year }),
      })),
    ),
    igdbRows: outsideRows(store, 'IGDB', systemCode),
    launchBoxRows: outsideRows(store, 'LAUNCHBOX', systemCode),
    steamRows: outsideRows(store, 'STEAM', systemCode),
  }
}

/**
 * A game takes one row for each of its names in the first list, so ids repeat there. The lists
 * that are keyed by code leave out games without one, and the PC list has one row for each game.
 */
export const gameEndpoints = [
  endpoint('GET /account/catalogs/SYSTEM_WITH_GAMES', (call): CatalogTitleRow[] =>
    systemGames(call, call.query.textRequired('systemCode')).flatMap((game) =>
      namesOf(game).map(({ titleCompare }) => ({
        id: game.id,
        gameId: game.id,
        title: game.title,
        titleCompare,
        releaseType: game.releaseType as CatalogTitleRow['releaseType'],
        ...(game.titleParent && { titleParent: game.titleParent }),
      })),
    ),
  ),

  endpoint('GET /account/catalogs/SYSTEM_WITH_DB', (call): CatalogDbRow[] =>
    systemGames(call, call.query.textRequired('systemCode'))
      .filter((game) => game.code)
      .map((game) => ({
        code: game.code!,
        gameId: game.id,
        title: game.title,
        ...(game.parentCode && { parentCode: game.parentCode }),
      })),
  ),

  endpoint('GET /account/catalogs/MAME', (call): CatalogMameRow[] =>
    systemGames(call, 'MAME')
      .filter((game) => game.code)
      .map((game) => ({ code: game.code!, id: game.id, gameId: game.id, title: game.title })),
  ),

  endpoint('GET /account/catalogs/PC', (call): CatalogPcRow[] =>
    systemGames(call, 'PC').map((game) => ({
      gameId: game.id,
      title: game.title,
      titleCompare: game.titleCompare,
      ...(game.idSteam && { steamAppId: game.idSteam }),
    })),
  ),

  endpoint('GET /account/steam/owned-games', ({ store, query }) => {
    const profile = store.get('steamProfile', query.text('steamId') ?? '')
    // A missing profile is an ordinary answer with success false, not a thrown refusal, so the
    // client must look at that field.
    if (!profile) return { success: false, games: [], error: 'This Steam profile is private or does not exist' }
    return { success: true, games: profile.games }
  }),

  endpoint('GET /account/games', (call) => {
    const { limit, offset } = call.query.page()
    const where = { systemCode: call.query.text('systemCode'), isAdult: adultFilter(call) }
    const games = call.store.find('game', where, { order: 'titleSort', limit, offset })
    // The count uses the same conditions as the page but no limit, so the total covers the pages
    // together.
    return { data: gameRecords(call, games), total: call.store.count('game', where) }
  }),

  endpoint('GET /account/games/{gameId}', (call) => gameRecords(call, [gameGet(call, call.params.gameId)])[0]),

  endpoint('GET /account/games-catalog', (call) => {
    const { store, query } = call
    const text = searchTextCreate(query.text('title') ?? '')
    const words = text.split(' ')
    const systemCode = query.text('systemCode')
    // Placeholders must stay in the order of the values bound below. Without a system, "? IS NULL"
    // still takes up the null, so the words don't shift. For "super metroid" the values are null,
    // "super", "metroid", "super metroid" and the limit. The words are bound, not written into the
    // SQL, so quotes in them stay plain text.
    const conditions = [
      systemCode ? 'r.systemCode = ?' : '? IS NULL',
      ...(adultFilter(call) === false ? ['NOT r.isAdult'] : []),
      ...words.map(() => 'instr(r.searchText, ?)'),
    ]
    // The first sort key is 0 where the search text begins with the whole query and 1 elsewhere,
    // so those games lead.
    const games = store.rows<{ id: string }>(
      `SELECT r.id AS id FROM game r WHERE ${conditions.join(' AND ')}
       ORDER BY instr(r.searchText, ?) <> 1, r.titleSort, r.number LIMIT ?`,
      systemCode ?? null,
      ...words,
      text,
      query.page(12).limit,
    )
    // The map keeps the order of the ids, and with it the ranking of the query.
    return [
      ...gamesByIds(
        call,
        games.map(({ id }) => id),
      ).values(),
    ]
  }),

  endpoint('POST /matches/find-games-by-query', (call) => matchCatalogsGet(call)),

  endpoint('GET /account/games/{gameId}/related', (call) => {
    const { store, account, query, params } = call
    const ids = relatedGamesGet(store, gameGet(call, params.gameId), query.number('numRelatedGames') ?? 48)
    // The cards of related games need no more than a cover.
    const games = gamesByIds(call, ids, true)
    // Goes through the ids, not the map, to keep the order of relatedness; an id whose game no
    // longer exists drops out.
    return ids.flatMap((id) => {
      const game = games.get(id)
      if (!game) return []
      const stored = userGameGet(store, account.id, id)
      const userGame = stored && userGameRecords(call, [stored])[0]
      // Only a game that the player has files for carries the player's record. It goes into a new
      // object, as records from gamesByIds must not be changed.
      return userGame?.userFiles.length ? { ...game, userGame } : game
    })
  }),

  endpoint('POST /account/games/{gameId}/related/generate/ensure', (call) => {
    const { store, body, params } = call
    const game = gameGet(call, params.gameId)
    const known = store.get('relatedGames', game.id)
    // A kept list wins whatever number is asked for; the number counts only when the list is first
    // made.
    const gameIds = known?.gameIds ?? relatedGamesFind(store, game, body.number('numRelatedGames') ?? 48)
    // An empty result is not kept, so the next request tries again. A first call that finds 48
    // games answers cached 48 and embeddingCreated 1, a second one 48 and 0.
    if (!known && gameIds.length) store.insert('relatedGames', { id: game.id, gameIds })
    return {
      cached: gameIds.length,
      errors: 0,
      skippedNoVector: gameIds.length ? 0 : 1,
      embeddingCreated: known || !gameIds.length ? 0 : 1,
      researchAttempted: gameIds.length ? 0 : 1,
      researchRecognized: 0,
    }
  }),

  endpoint('GET /account/games/{gameId}/recommendations', (call) => {
    const ids = relatedGamesFind(call.store, gameGet(call, call.params.gameId), 12)
    return [...gamesByIds(call, ids).values()]
  }),

  endpoint('GET /account/games/{gameId}/research/description', (call) => ({
    research: gameGet(call, call.params.gameId).research,
  })),

  endpoint('POST /account/games/{gameId}/research/description', (call) => {
    const game = gameGet(call, call.params.gameId)
    // The text is written once; later requests leave it alone and say so.
    if (game.research) return { skipped: true, message: 'This game has been researched before.' }
    // The description is the first part of what researchWrite joins, so without it the request is
    // refused and nothing is stored.
    if (!game.description) throw new Refusal(502, 'Nothing could be found out about this game.')
    call.store.change('game', game, { research: researchWrite(game) })
    return { skipped: false, message: 'The game has been researched.' }
  }),
]

/**
 * Joins up to three paragraphs with blank lines. No developers give an empty string, which the
 * filter drops together with a missing genre. Developers A and B with the year 1994 give "A and B
 * made it and finished it in 1994."
 */
function researchWrite(game: StoredGame): string {
  const makers = game.developers.join(' and ')
  return [
    game.description,
    makers && `${makers} made it${game.year ? ` and finished it in ${game.year}` : ''}.`,
    game.genreName && `Players who like ${game.genreName.toLowerCase()} games will feel at home.`,
  ]
    .filter(Boolean)
    .join('\n\n')
}
