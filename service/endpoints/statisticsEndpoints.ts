/*
 * Counts games, genres, players and catalogue coverage per system, mostly inside SQL. The account
 * routes look at one player's userGame rows, the users route at those of all players, and the
 * compatibility route at the game catalogue. Trailers are the exception: part of the answer comes
 * from trailerOf, which SQL cannot call, so gamesWithTrailer counts them in code and the result is
 * joined by system code.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { endpoint } from '../http/endpoint'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { trailerOf } from '../trailers/trailers'
import { IN_LIBRARY } from './userGames'

interface SystemCount {
  systemCode: SystemCodeType
  count: number
}

/**
 * The player's own figure counts userGame rows, while the one across users counts distinct
 * accounts: a player with three games on a system adds 3 to the first and 1 to the second. The
 * system code comes last in both orders so that ties keep a fixed order.
 */
export const statisticsEndpoints = [
  endpoint('GET /account/stats/games-by-system', ({ store, account }) =>
    store.rows<SystemCount>(
      `SELECT r.systemCode AS systemCode, count(*) AS count FROM userGame r
       WHERE r.accountId = ? AND ${IN_LIBRARY} GROUP BY r.systemCode ORDER BY count DESC, r.systemCode`,
      account.id,
    ),
  ),

  endpoint('GET /account/stats/genres-by-system', ({ store, account, query }) => {
    // The code is bound twice below: a null makes the first condition true and lets every system
    // through, otherwise only the equal ones pass.
    const systemCode = query.text('systemCode')
    const rows = store.rows<{ systemCode: string; slug: string; name: string }>(
      `SELECT DISTINCT r.systemCode AS systemCode, g.genreSlug AS slug, json_extract(g.data, '$.genreName') AS name
       FROM userGame r JOIN game g ON g.id = r.gameId
       WHERE r.accountId = ? AND (? IS NULL OR r.systemCode = ?) AND g.genreSlug IS NOT NULL AND ${IN_LIBRARY}
       ORDER BY name`,
      account.id,
      systemCode ?? null,
      systemCode ?? null,
    )
    // A system that was asked for is present even when it has no genres, as an empty list. Without
    // a filter, only systems with at least one row appear.
    const answer: Record<string, { slug: string; name: string }[]> = systemCode ? { [systemCode]: [] } : {}
    for (const { systemCode: code, slug, name } of rows) {
      answer[code] ??= []
      answer[code].push({ slug, name })
    }
    return answer
  }),

  endpoint('GET /stats/users-with-games-by-system', ({ store }) =>
    store.rows<SystemCount>(
      `SELECT r.systemCode AS systemCode, count(DISTINCT r.accountId) AS count FROM userGame r
       WHERE ${IN_LIBRARY} GROUP BY r.systemCode ORDER BY count DESC, count(*) DESC, r.systemCode`,
    ),
  ),

  endpoint('GET /stats/compatibility', ({ store }) => {
    // The left join keeps systems without games. Their count(g.id) is 0, but a sum over no values
    // is null, hence the coalesce. EXISTS and the comparisons give 0 or 1, so summing them counts
    // the games for which they hold.
    const rows = store.rows<
      Record<'totalGames' | 'released' | 'related' | 'covers' | 'albums', number> & { code: string }
    >(
      `SELECT s.id AS code, count(g.id) AS totalGames,
         coalesce(sum(EXISTS (SELECT 1 FROM album WHERE gameId = g.id)), 0) AS albums,
         coalesce(sum(g.releaseType = 'RELEASED'), 0) AS released,
         coalesce(sum(g.genreSlug IS NOT NULL), 0) AS related,
         coalesce(sum(json_extract(g.data, '$.hasCover')), 0) AS covers
       FROM system s LEFT JOIN game g ON g.systemCode = s.id
       GROUP BY s.id ORDER BY s.sortOrder`,
    )
    const trailers = gamesWithTrailer(store)
    // Builds one entry per system, in the order of the rows, so the five lists line up.
    const list = (data: (row: (typeof rows)[number]) => object) =>
      rows.map((row) => ({ itemKey: row.code, data: data(row) }))
    return {
      gameCountStats: list(({ released, totalGames }) => ({ publicReleasedGames: released, totalGames })),
      embeddingStats: list(({ related, totalGames }) => ({ withEmbedding: related, totalGames })),
      // The real service sends these figures as texts.
      frontCoverStats: list(({ covers, totalGames }) => ({ with_fcp: `${covers}`, total_games: `${totalGames}` })),
      videoTrailerStats: list(({ code, totalGames }) => ({ withTrailer: trailers.get(code) ?? 0, totalGames })),
      albumStats: list(({ albums, totalGames }) => ({ withAlbum: albums, totalGames })),
    }
  }),
]

/** By system. Most games have a trailer by their id alone, without a record of it. */
function gamesWithTrailer(store: Store): Map<string, number> {
  // hasRecord is 0 or 1 for each game, and games without a record still come back so that
  // trailerOf can be asked about them.
  const rows = store.rows<Pick<StoredGame, 'id'> & { code: string; hasRecord: number }>(
    `SELECT g.id, g.systemCode AS code, EXISTS (
       SELECT 1 FROM gameAsset a WHERE a.gameId = g.id AND json_extract(a.data, '$.type') = 'VIDEO_TRAILER'
     ) AS hasRecord FROM game g`,
  )
  // A system without any trailer gets no entry, which is why the caller falls back to 0.
  const counts = new Map<string, number>()
  for (const { id, code, hasRecord } of rows)
    if (hasRecord || trailerOf({ id })) counts.set(code, (counts.get(code) ?? 0) + 1)
  return counts
}
