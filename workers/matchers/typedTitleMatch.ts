import type { GameMatch, GameMatches } from '../../common/channel/vantor/curation'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { MatchCatalogs, MatchOutsideRow } from '../../common/records'
import { logger } from '../protocol/logger'
import type { GamesQueryInput } from '../protocol/WorkerJobs'
import { buildTitleCompareFuzzyIndex, fuzzyMatchesGet } from './pcFuzzyCore'

const MAX_MATCHES_PER_SOURCE = 10
const MERGED_CAP = Math.max(2 * MAX_MATCHES_PER_SOURCE, 24)
/** A game has a row for each of its names, and only the best of them counts. */
const VANTOR_ROWS_CAP = 4 * MAX_MATCHES_PER_SOURCE

/** Ranks what the service offers for a title that the player typed: our own games and those of other catalogues. */
export function typedTitleMatch(input: GamesQueryInput): GameMatches {
  const startedAt = performance.now()
  const { systemCode, query, catalogs, preferExactIgdbOnly } = input
  const answer = { sourceType: 'GAME', targetType: 'GAME', systemCode, totalProcessed: 1 } as const
  const wanted = titleAdjust(query || catalogs.queryAdjusted)
  if (!wanted) return { ...answer, results: [], totalWithMatches: 0 }

  const vantor = vantorMatchesBuild(wanted, catalogs.vantorRows)
  const igdb = genericMatchesBuild(wanted, catalogs.igdbRows, { matchCatalog: 'igdb', matchCatalogLabel: 'IGDB' })
  const launchBox = genericMatchesBuild(wanted, catalogs.launchBoxRows, {
    matchCatalog: 'launchbox',
    matchCatalogLabel: 'LaunchBox',
  })
  const steam = genericMatchesBuild(wanted, catalogs.steamRows, { matchCatalog: 'steam', matchCatalogLabel: 'Steam' })
  const igdbExact = igdb.filter(({ score }) => score >= 100)
  const matches =
    preferExactIgdbOnly && igdbExact.length
      ? igdbExact
      : [...vantor, ...igdb, ...launchBox, ...steam].sort(byScore).slice(0, MERGED_CAP)

  logger.info(
    `[QueryMatchPcWorker] done query="${query}" queryAdjusted="${wanted}" vantor=${vantor.length} igdb=${igdb.length} ` +
      `launchbox=${launchBox.length} steam=${steam.length} combined=${matches.length} ` +
      `ms=${Math.round(performance.now() - startedAt)}`,
  )
  const result = { sourceId: 'query', sourceTitle: query, matches, topScore: matches[0]?.score ?? 0 } as const
  return { ...answer, results: [result], totalWithMatches: matches.length ? 1 : 0 }
}

const byScore = (one: GameMatch, other: GameMatch) => other.score - one.score

const queryRowsWithFuzzyIndex = <Row extends { titleCompare: string }>(wanted: string, rows: Row[], cap: number) =>
  fuzzyMatchesGet(buildTitleCompareFuzzyIndex(rows), wanted, cap).filter(({ matchPercent }) => matchPercent > 0)

function vantorMatchesBuild(wanted: string, rows: MatchCatalogs['vantorRows'] = []): GameMatch[] {
  const candidates = new Map<string, GameMatch>()
  for (const { item, matchPercent } of queryRowsWithFuzzyIndex(wanted, rows, VANTOR_ROWS_CAP)) {
    const { gameId, canonicalTitle, matchLabel, year } = item
    const known = candidates.get(gameId)
    if (known && known.score >= matchPercent) continue
    candidates.set(gameId, {
      targetId: gameId,
      targetTitle: canonicalTitle,
      score: matchPercent,
      targetData: {
        matchCatalog: 'vantor',
        matchCatalogLabel: 'Vantor',
        catalogRecordId: gameId,
        ...(year && { year }),
        ...(matchLabel !== canonicalTitle && { matchedAlias: matchLabel }),
      },
    })
  }
  return [...candidates.values()].sort(byScore).slice(0, MAX_MATCHES_PER_SOURCE)
}

const genericMatchesBuild = (
  wanted: string,
  rows: MatchOutsideRow[] = [],
  source: Pick<GameMatch['targetData'], 'matchCatalog' | 'matchCatalogLabel'>,
): GameMatch[] =>
  queryRowsWithFuzzyIndex(wanted, rows, MAX_MATCHES_PER_SOURCE).map(({ item, matchPercent }) => ({
    targetId: item.id,
    targetTitle: item.title,
    score: matchPercent,
    targetData: {
      ...source,
      catalogRecordId: item.id,
      ...(item.releaseYear && { year: item.releaseYear }),
      ...(item.linkedGameId && { existingGameId: item.linkedGameId }),
      ...(item.systemCode && { systemCode: item.systemCode }),
      ...(item.steamAppId && { steamAppId: item.steamAppId }),
    },
  }))
