import type { CompatibilityStat, CompatibilityStats } from '../../../common/channel/vantor/achievements'

export interface Coverage {
  value: number
  total: number
}

/** How many of a system's games the service can enrich, and with what. */
export interface AssetCoverageRow {
  id: string
  systemCode: string
  games: number
  embeddings: Coverage
  covers: Coverage
  trailers: Coverage
  albums: Coverage
}

const numberOf = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0)

/** One row for each system code, in their order. What the service does not know of a system counts as 0. */
export function assetCoverageRows(codes: readonly string[], stats: CompatibilityStats): AssetCoverageRow[] {
  const byCode = (list: CompatibilityStat[] | undefined) => {
    const entries = new Map((list ?? []).map(({ itemKey, data }) => [String(itemKey).trim().toUpperCase(), data]))
    return (code: string): Record<string, unknown> => entries.get(code.toUpperCase()) ?? {}
  }
  const games = byCode(stats.gameCountStats)
  const embeddings = byCode(stats.embeddingStats)
  const covers = byCode(stats.frontCoverStats)
  const trailers = byCode(stats.videoTrailerStats)
  const albums = byCode(stats.albumStats)
  const coverage = ({ totalGames, total_games }: Record<string, unknown>, value: unknown): Coverage => ({
    value: numberOf(value),
    total: numberOf(totalGames ?? total_games),
  })
  return codes.map((code) => ({
    id: code,
    systemCode: code,
    games: numberOf(games(code).publicReleasedGames ?? games(code).totalGames),
    embeddings: coverage(embeddings(code), embeddings(code).withEmbedding),
    covers: coverage(covers(code), covers(code).withFCP ?? covers(code).with_fcp),
    trailers: coverage(trailers(code), trailers(code).withTrailer),
    albums: coverage(albums(code), albums(code).withAlbum),
  }))
}

/** With one decimal at most; null where there is nothing to cover. */
export const coveragePercent = ({ value, total }: Coverage): number | null =>
  total === 0 ? null : Math.round((value / total) * 1000) / 10
