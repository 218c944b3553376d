import { RegionType } from '../../../common/enumerations'
import type { GameCheat } from '../../../common/records'

type CheatRow = Partial<Pick<GameCheat, 'region' | 'pnachFileName' | 'title'>> & {
  entries?: Pick<GameCheat['entries'][number], 'index' | 'description'>[]
}

const REGION_RANKS: Partial<Record<RegionType, number>> = {
  [RegionType.US]: 1,
  [RegionType.NA]: 1,
  [RegionType.EU]: 2,
  [RegionType.JP]: 3,
  [RegionType.W]: 4,
  [RegionType.UNKNOWN]: 99,
}

/** Where a region's cheats stand; lower comes first. */
export const cheatRegionRank = (region: RegionType): number => REGION_RANKS[region] ?? 10

/** One group for each region, the most common regions first. The rows keep their order. */
export function cheatRowsByRegion<Row extends CheatRow>(rows: readonly Row[]): { region: RegionType; rows: Row[] }[] {
  const groups = new Map<RegionType, Row[]>()
  for (const row of rows) {
    const region = row.region ?? RegionType.UNKNOWN
    groups.set(region, [...(groups.get(region) ?? []), row])
  }
  return [...groups]
    .map(([region, rows]) => ({ region, rows }))
    .sort((a, b) => cheatRegionRank(a.region) - cheatRegionRank(b.region) || (a.region < b.region ? -1 : 1))
}

/** What a row's switches are called: one label for each group of codes, or one for the whole row. */
export function cheatGroupLabels({ entries, pnachFileName, title }: CheatRow, fallbackLabel: string): string[] {
  if (!entries?.length) return [(pnachFileName || title || fallbackLabel).replace(/\.pnach$/i, '')]
  return entries.map(({ index, description }) => description?.trim() || `Group ${index + 1}`)
}
