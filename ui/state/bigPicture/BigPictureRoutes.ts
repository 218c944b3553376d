// The addresses of the TV mode, and what they tell its screens: which zone, row and card the player left.
import type { Id } from '../../../common/records'

export const BIG_PICTURE_DASHBOARD_ROUTE = '/bigPicture?view=dashboard'
export const BIG_PICTURE_MUSIC_ROUTE = '/bigPicture/music'
export const BIG_PICTURE_MUSIC_QUIZ_ROUTE = `${BIG_PICTURE_MUSIC_ROUTE}?tab=quiz`
export const BIG_PICTURE_PLAYJAM_ROUTE = '/bigPicture/playjam'
export const BIG_PICTURE_CHALLENGES_ROUTE = '/bigPicture/challenges'
export const BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE = '/bigPicture/discover-collections'
export const BIG_PICTURE_REWARDS_ROUTE = '/bigPicture/rewards'

/** These stand below the strip of systems. */
export const BIG_PICTURE_SUB_ROUTES: readonly string[] = [
  '/bigPicture/recently-played',
  '/bigPicture/popular-games',
  BIG_PICTURE_MUSIC_ROUTE,
  BIG_PICTURE_PLAYJAM_ROUTE,
  BIG_PICTURE_CHALLENGES_ROUTE,
  BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE,
  '/bigPicture/collections',
  '/bigPicture/favorites',
  '/bigPicture/discovery',
  '/bigPicture/quizes',
  '/bigPicture/search',
  BIG_PICTURE_REWARDS_ROUTE,
]

/** The rows of the dashboard, and the page behind the "View all" tile of each. */
export const DASHBOARD_SECTION_ROUTES = {
  recentlyPlayed: '/bigPicture/recently-played',
  discoveryCollection: '/bigPicture/discovery',
  favoritesCollection: '/bigPicture/favorites',
  vantorDailyAchievements: BIG_PICTURE_PLAYJAM_ROUTE,
  vantorWeeklyAchievements: BIG_PICTURE_PLAYJAM_ROUTE,
  challenges: BIG_PICTURE_CHALLENGES_ROUTE,
  playJamAchievements: BIG_PICTURE_PLAYJAM_ROUTE,
  popularGamesBySystem: '/bigPicture/popular-games',
  musicRadioStations: BIG_PICTURE_MUSIC_ROUTE,
  musicFeaturedQuizzes: '/bigPicture/quizes',
  collections: BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE,
  franchises: `${BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE}?tab=franchises`,
} as const

export type DashboardSectionId = keyof typeof DASHBOARD_SECTION_ROUTES

/** The path without slashes at its end, as which every screen is known. */
export const pathTrimmed = (path: string): string => path.replace(/\/+$/, '') || '/'

export const isBigPictureSubPage = (path: string): boolean => BIG_PICTURE_SUB_ROUTES.includes(pathTrimmed(path))

/** Whether the TV mode stays on there: on its own screens, and in a game or a show that it has started. */
export const isBigPicturePath = (path: string): boolean => /^\/(bigPicture|webEmulator|fullscreen)(\/|$)/.test(path)

export const isDashboardSectionId = (value: string | null): value is DashboardSectionId =>
  value !== null && Object.hasOwn(DASHBOARD_SECTION_ROUTES, value)

/** A place in a list, from an address that anybody can have written. */
export function indexFromQuery(value: string | null): number {
  const index = Number(value)
  return Number.isFinite(index) && index > 0 ? index : 0
}

/** Leads back to a card of the dashboard. */
export const dashboardSectionHref = (section: DashboardSectionId, index: number): string =>
  `/bigPicture?${new URLSearchParams({ view: 'dashboard', zone: 'dashboard', ds: section, dsi: String(Math.max(0, index)) })}`

/** Tells the page of a game which card of the dashboard it was opened from. */
export const dashboardCardQuery = (section: DashboardSectionId, index: number): URLSearchParams =>
  new URLSearchParams({ from: 'dashboard', ds: section, dsi: String(index) })

export function parseDashboardSectionParams(query: URLSearchParams) {
  const section = query.get('ds')
  return {
    section: isDashboardSectionId(section) ? section : null,
    sectionIndex: indexFromQuery(query.get('dsi')),
    zoneDashboard: query.get('zone') === 'dashboard',
  }
}

/** Leads back to a card in the games of a system. */
export const systemGridHref = (systemCode: string, index: number | string): string =>
  `/bigPicture?${new URLSearchParams({ code: systemCode, zone: 'games', gi: String(index) })}`

interface BigPictureGame {
  id: Id
  code: string
  /** Its place in the grid that it was opened from. */
  gi?: number | string | null
}

export const bigPictureGameHref = ({ id, code, gi }: BigPictureGame): string =>
  `/bigPicture/game?${new URLSearchParams({ id, code, ...((gi ?? '') !== '' && { gi: String(gi) }) })}`

interface WebEmulatorPlay {
  gameId: Id
  userFileId: Id
  code?: string | null
  gi?: number | string | null
  /** Where the player goes when he leaves the game. */
  returnHref?: string | null
}

/** Plays a file in the window, with a way back to where it was started. */
export function webEmulatorPlayHref({ gameId, userFileId, code, gi, returnHref }: WebEmulatorPlay): string {
  const query = new URLSearchParams({ id: gameId, userFileId })
  if (code) query.set('code', code)
  if ((gi ?? '') !== '') query.set('gi', String(gi))
  if (returnHref) query.set('return', returnHref)
  return `/webEmulator/play?${query}`
}

/** The way back from a game, unless it leads out of the TV mode. */
export function sanitizeBigPictureReturnHref(value: string | null | undefined): string | null {
  if (!value) return null
  try {
    const href = decodeURIComponent(value)
    return /^\/bigPicture(?![^/?])/.test(href) ? href : null
  } catch {
    // A broken escape.
    return null
  }
}
