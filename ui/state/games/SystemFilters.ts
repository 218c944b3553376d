import type { UserGamesQuery } from '../../../common/channel'
import { CardType, ThumbType } from '../../../common/enumerations'
import { DEFAULT_CARD_ASPECT_RATIO } from '../systems/cardLayouts'
import { pageLimitForCardSize } from './cardSizes'

export type PresenceFilter = 'all' | 'with' | 'without'
export type GamesSort = 'title' | 'title_desc' | 'rating' | 'rating_desc'

/** How the player looks at the games of one system. Stored on this computer, apart from the aspect ratio. */
export interface SystemFilters {
  cardType: CardType
  /** A row of `CARD_WIDTHS`. */
  cardSize: number
  thumbType: ThumbType
  cardWidth: number
  cardAspectRatio: string
  showUnknowns: boolean
  showPreviews: boolean
  /** A slug; empty for all genres. */
  genre: string
  retroAchievements: PresenceFilter
  cheats: PresenceFilter
  /** 0 for all games. */
  ratingMin: number
  /** "#", a capital letter, or empty for all games. */
  startingLetter: string
  sortBy: GamesSort
  page: number
  /** Games that are loaded at once. */
  limit: number
  infiniteScrollOffset: number
  infiniteLoadedPages: number
  bigPictureInfiniteScrollOffset: number
  bigPictureInfiniteLoadedPages: number
  bigPictureSelectedGameIndex: number
}

const CARD_SIZE = 15

export const SYSTEM_FILTERS_DEFAULTS: Readonly<SystemFilters> = {
  cardType: CardType.VANTOR,
  cardSize: CARD_SIZE,
  thumbType: ThumbType.FRONT_COVER,
  cardWidth: 210,
  cardAspectRatio: DEFAULT_CARD_ASPECT_RATIO,
  showUnknowns: true,
  showPreviews: true,
  genre: '',
  retroAchievements: 'all',
  cheats: 'all',
  ratingMin: 0,
  startingLetter: '',
  sortBy: 'title',
  page: 1,
  limit: pageLimitForCardSize(CARD_SIZE),
  infiniteScrollOffset: 0,
  infiniteLoadedPages: 1,
  bigPictureInfiniteScrollOffset: 0,
  bigPictureInfiniteLoadedPages: 1,
  bigPictureSelectedGameIndex: 0,
}

/** Everything that keeps games out of the list. */
const narrowing = ['genre', 'retroAchievements', 'cheats', 'ratingMin', 'startingLetter'] as const

export const FILTERS_NONE: Partial<SystemFilters> = Object.fromEntries(
  narrowing.map((field) => [field, SYSTEM_FILTERS_DEFAULTS[field]]),
)
export const FILTERS_UNMATCHED = 'None of your games passes these filters.'

export const isNarrowed = (filters: SystemFilters): boolean =>
  narrowing.some((field) => filters[field] !== SYSTEM_FILTERS_DEFAULTS[field])

export const RATING_FILTER_OPTIONS = [
  { value: 0, label: 'All ratings' },
  { value: 9, label: '9+' },
  { value: 8, label: '8+' },
  { value: 7, label: '7+' },
  { value: 6, label: '6+' },
  { value: 5, label: '5+' },
] as const

const presenceFlags: Record<PresenceFilter, boolean | undefined> = { all: undefined, with: true, without: false }

/** Which games of the system the player sees, as the service is asked for them. */
export const libraryQueryOf = (systemCode: string, filters: SystemFilters): UserGamesQuery => ({
  systemCode: systemCode as UserGamesQuery['systemCode'],
  genre: filters.genre || undefined,
  idRa: presenceFlags[filters.retroAchievements],
  hasCheats: presenceFlags[filters.cheats],
  ratingMin: filters.ratingMin > 0 ? filters.ratingMin : undefined,
  startingLetter: filters.startingLetter || undefined,
})
