// What a found game shows, and the order in which found games stand. Covers, regions and shapes serve other screens, too.
import type { SystemCodeType } from '../../common/enumerations'
import type { Game, Id, UserGame } from '../../common/records'
import { cardAspectRatioForSystem } from '../state/systems/cardLayouts'

/** Only what is shown of a found game: its whole record is many times larger. */
export type SearchGame = Pick<Game, 'id' | 'systemCode' | 'title' | 'year' | 'rating' | 'rom' | 'versions'> &
  CoveredGame &
  PublishedGame

type CoveredGame = Pick<Game, 'urlFrontCoverPortrait' | 'urlFrontCover'>
type PublishedGame = Partial<Pick<Game, 'gamePublishers'>>

export interface SearchResultRow {
  game: SearchGame
  userGame?: Pick<UserGame, 'timesPlayedCount'>
}

export interface SearchResultGroup {
  systemCode: SystemCodeType
  systemTitle: string
  sortOrder: number
  results: SearchResultRow[]
}

/** "match" is the order of the service, the best match first. */
export type SearchSortKey = 'match' | 'title'

/** How many games of a system are shown until the player asks for all. */
export const SEARCH_GROUP_PREVIEW_COUNT = 6
/** Rows on a page of the list. */
export const SEARCH_PAGE_SIZE = 25

export const searchCoverUrl = ({ urlFrontCoverPortrait, urlFrontCover }: CoveredGame): string | null =>
  urlFrontCoverPortrait?.trim() || urlFrontCover?.trim() || null

/** To be tried when the first cover cannot be loaded. */
export function searchAlternateCoverUrl(game: CoveredGame): string | null {
  const url = game.urlFrontCover?.trim()
  return url && url !== searchCoverUrl(game) ? url : null
}

/** The shape of a system's covers. */
export function systemAspectInfo(systemCode: string): { ar: string; isWide: boolean } {
  const [, width, height] = /^aspect-(\d+)\/(\d+)$/.exec(cardAspectRatioForSystem(systemCode)) ?? [null, '5', '7']
  return { ar: `${width}/${height}`, isWide: Number(width) > Number(height) }
}

const UNKNOWN_REGION = '—'

const regionLabels: Record<string, string> = { UNKNOWN: UNKNOWN_REGION, US: 'USA', NA: 'USA', JP: 'JPN', W: 'WW' }

export const regionLabel = (region: string | null | undefined): string =>
  region ? (regionLabels[region] ?? region) : UNKNOWN_REGION

export const gameRegion = ({ rom, versions }: Partial<Pick<Game, 'rom' | 'versions'>>): string =>
  rom?.region || versions?.[0]?.region || 'UNKNOWN'

export const firstPublisherName = ({ gamePublishers }: PublishedGame): string | null =>
  gamePublishers?.[0]?.publisher?.name || null

export const systemCodeLabel = (systemCode: string): string => systemCode

/** When and where the game came out: "1991 · USA". */
export function yearAndRegion(game: Pick<SearchGame, 'year' | 'rom' | 'versions'>): string {
  const region = regionLabel(gameRegion(game))
  return [game.year, region !== UNKNOWN_REGION && region].filter(Boolean).join(' · ')
}

export function sortSearchResults(
  rows: readonly SearchResultRow[],
  key: SearchSortKey,
  isDescending: boolean,
  matchOrder: ReadonlyMap<Id, number>,
): SearchResultRow[] {
  if (key === 'match') {
    const place = ({ game }: SearchResultRow) => matchOrder.get(game.id) ?? 0
    return rows.toSorted((a, b) => place(a) - place(b))
  }
  const title = ({ game }: SearchResultRow) => (game.title ?? '').toLowerCase()
  const direction = isDescending ? -1 : 1
  return rows.toSorted((a, b) => direction * title(a).localeCompare(title(b)))
}

/** The rows by system. Systems of the same sort order stay in the order in which the rows name them. */
export function groupSearchResultsBySystem(
  rows: readonly SearchResultRow[],
  titleOf: (systemCode: SystemCodeType) => string,
  sortOrderOf: (systemCode: SystemCodeType) => number,
): SearchResultGroup[] {
  const groups = new Map<SystemCodeType, SearchResultGroup>()
  for (const row of rows) {
    const { systemCode } = row.game
    const group = groups.get(systemCode)
    if (group) group.results.push(row)
    else {
      const [systemTitle, sortOrder] = [titleOf(systemCode), sortOrderOf(systemCode)]
      groups.set(systemCode, { systemCode, systemTitle, sortOrder, results: [row] })
    }
  }
  return [...groups.values()].sort((a, b) => a.sortOrder - b.sortOrder)
}
