/*
 * Finds candidates for one typed title in up to four catalogues and joins them into one ranked
 * list. Every catalogue goes through the same search, which parts the rows holding all typed words
 * from the rest, scores both groups and sorts by rank, then percent. Our own rows are then reduced
 * to one per game, and the short lists are merged by the same rule and cut again. A title that
 * adjusts to nothing is answered before any search.
 */
import type { GameMatch, GameMatches } from '../../common/channel/vantor/curation'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { MatchCatalogs, MatchOutsideRow } from '../../common/records'
import { logger } from '../protocol/logger'
import type { GamesQueryInput } from '../protocol/WorkerJobs'
import { buildTitleCompareFuzzyIndex, fuzzyMatchesGet, PC_FUZZY_CONFIG } from './pcFuzzyCore'
import { TitleFuzzyIndex } from './TitleFuzzyIndex'
import { TypedWordsRank, type TypedWordsRankGet, typedWordsRankerCreate } from './typedWordsRank'

const MAX_MATCHES_PER_SOURCE = 10
/**
 * The larger of 20 and 24, so 24 as long as a source gives ten.
 */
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

  // The ranker gets the title as typed, since adjusting joins its words: "Star Quest" becomes
  // `starquest`. `wanted` is not empty here, so one of the two texts exists.
  const typed: Typed = { wanted, rankGet: typedWordsRankerCreate(query || catalogs.queryAdjusted!) }
  const vantor = vantorMatchesBuild(typed, catalogs.vantorRows)
  const igdb = genericMatchesBuild(typed, catalogs.igdbRows, { matchCatalog: 'igdb', matchCatalogLabel: 'IGDB' })
  const launchBox = genericMatchesBuild(typed, catalogs.launchBoxRows, {
    matchCatalog: 'launchbox',
    matchCatalogLabel: 'LaunchBox',
  })
  const steam = genericMatchesBuild(typed, catalogs.steamRows, { matchCatalog: 'steam', matchCatalogLabel: 'Steam' })
  const igdbExact = igdb.filter(({ match }) => match.score >= 100)
  // The sort is stable, so among equals our own games come first, then IGDB, LaunchBox and Steam.
  const candidates =
    preferExactIgdbOnly && igdbExact.length
      ? igdbExact
      : [...vantor, ...igdb, ...launchBox, ...steam].sort(candidatesCompare).slice(0, MERGED_CAP)
  const matches = candidates.map(({ match }) => match)

  logger.info(
    `[QueryMatchPcWorker] done query="${query}" queryAdjusted="${wanted}" vantor=${vantor.length} igdb=${igdb.length} ` +
      `launchbox=${launchBox.length} steam=${steam.length} combined=${matches.length} ` +
      `ms=${Math.round(performance.now() - startedAt)}`,
  )
  // `topScore` is the score of the first match, which need not be the highest, because rank goes
  // before score.
  const result = { sourceId: 'query', sourceTitle: query, matches, topScore: matches[0]?.score ?? 0 } as const
  return { ...answer, results: [result], totalWithMatches: matches.length ? 1 : 0 }
}

interface Typed {
  /** The typed title, adjusted. */
  wanted: string
  rankGet: TypedWordsRankGet
}

/**
 * The rank is kept beside the match until the catalogues are merged, and is then left out of the
 * answer.
 */
interface Candidate {
  match: GameMatch
  rank: TypedWordsRank
}

/**
 * Lower ranks stand first, and the score decides only between equal ranks.
 */
const candidatesCompare = (one: Candidate, other: Candidate) =>
  one.rank - other.rank || other.match.score - one.match.score

/** Titles that hold what was typed, however long they are, and after them those that are written nearly like it. */
function queryRowsWithFuzzyIndex<Row extends { titleCompare: string }>(
  { wanted, rankGet }: Typed,
  rows: Row[],
  titleOf: (row: Row) => string,
  cap: number,
) {
  const holding: Row[] = []
  const others: Row[] = []
  // Keyed by the row object, so that the rank can be read back from a hit, which must carry this
  // same object.
  const ranks = new Map(rows.map((row) => [row, rankGet(titleOf(row), row.titleCompare)]))
  for (const [row, rank] of ranks) (rank === TypedWordsRank.NOT_ALL ? others : holding).push(row)
  // With no limit on the score, a row is not dropped for being unlike the wanted text. Should a
  // score pass 1, the percent falls below zero, as 1.2 gives -20; it is raised to 1 so that the
  // row gets through the filter below.
  const allIndex = new TitleFuzzyIndex(holding, { ...PC_FUZZY_CONFIG, threshold: Number.POSITIVE_INFINITY })
  // All of them are fetched, because a cut made before the sort by rank could lose a better row.
  const held = fuzzyMatchesGet(allIndex, wanted, holding.length).map((hit) => ({
    ...hit,
    matchPercent: Math.max(1, hit.matchPercent),
  }))
  const near = fuzzyMatchesGet(buildTitleCompareFuzzyIndex(others), wanted, cap)
  return [...held, ...near]
    .filter(({ matchPercent }) => matchPercent > 0)
    .map(({ item, matchPercent }) => ({ item, matchPercent, rank: ranks.get(item)! }))
    .sort((one, other) => one.rank - other.rank || other.matchPercent - one.matchPercent)
    .slice(0, cap)
}

function vantorMatchesBuild(typed: Typed, rows: MatchCatalogs['vantorRows'] = []): Candidate[] {
  // A map keeps the order of insertion, so the games stay ranked as their best rows were.
  const candidates = new Map<string, Candidate>()
  // The best name of a game comes first, and only that one counts.
  for (const { item, matchPercent, rank } of queryRowsWithFuzzyIndex(
    typed,
    rows,
    (row) => row.matchLabel,
    VANTOR_ROWS_CAP,
  )) {
    const { gameId, canonicalTitle, matchLabel, year } = item
    if (candidates.has(gameId)) continue
    const match: GameMatch = {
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
    }
    candidates.set(gameId, { match, rank })
  }
  return [...candidates.values()].slice(0, MAX_MATCHES_PER_SOURCE)
}

/**
 * Rows are not merged by id here, unlike our own. Empty optional fields are left out, and a linked
 * game is passed on as `existingGameId`.
 */
const genericMatchesBuild = (
  typed: Typed,
  rows: MatchOutsideRow[] = [],
  source: Pick<GameMatch['targetData'], 'matchCatalog' | 'matchCatalogLabel'>,
): Candidate[] =>
  queryRowsWithFuzzyIndex(typed, rows, ({ title }) => title, MAX_MATCHES_PER_SOURCE).map(
    ({ item, matchPercent, rank }) => ({
      rank,
      match: {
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
      },
    }),
  )
