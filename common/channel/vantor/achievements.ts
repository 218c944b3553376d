/*
 * Types the calls for achievements, player profiles, RetroAchievements and statistics, together
 * with the records they answer. The payloads come inside a ServiceAnswer, so a caller looks at the
 * answer before it reads any data. Calls that depend on the player's RetroAchievements user name
 * use RaUserAnswer, whose data may be a marker in place of the result. The web delete call is the
 * exception: it resolves to a plain record with its own ok flag.
 */
import type { SystemCodeType } from '../../enumerations'
import type {
  AchievementCatalogItem,
  AchievementProgression,
  AchievementUnlock,
  BannerAsset,
  CollectionGame,
  Id,
  PlayJamHub,
  RaAchievementGrid,
  RaActiveEvents,
  RaCompletionEntry,
  RaImportPage,
  RaLookup,
  RaUserGameProgress,
  Time,
  Url,
  UserCollection,
  UserGame,
  UserProfile,
  XpLeaderboardEntry,
} from '../../records'
import type { ServiceAnswer } from '../../serviceAnswer'

// Achievements, profiles, RetroAchievements and statistics.
export interface VantorAchievementsCalls {
  /**
   * The progression can be null while the catalog is there, so check it on its own.
   */
  accountAchievementsGet(
    options?: { skipStaleEval?: boolean } | null,
  ): Promise<ServiceAnswer<{ catalog: AchievementCatalogItem[]; progression: AchievementProgression | null }>>
  /**
   * The payload is untyped; read the resulting progression through accountAchievementsGet.
   */
  accountAchievementsEvaluate(): Promise<ServiceAnswer<unknown>>
  accountAchievementUnlocksGet(): Promise<ServiceAnswer<{ unlocks: AchievementUnlock[] }>>
  /**
   * An item has points and a source but no id or time, so items can be added up but not matched to
   * single unlocks.
   */
  accountAchievementsRecentGet(query?: {
    days?: number
    limit?: number
  }): Promise<ServiceAnswer<{ items: { points: number; source: string }[] }>>
  accountLeaderboardGet(query?: {
    period?: 'ALL_TIME' | '30D' | '7D'
    limit?: number
  }): Promise<ServiceAnswer<{ results: XpLeaderboardEntry[] }>>

  userProfileGet(userId: Id): Promise<ServiceAnswer<UserProfile>>
  /**
   * Shares its answer type with userProfileCollectionGet, but only this one can be narrowed to a
   * system.
   */
  userProfileFavoritesGet(userId: Id, query?: ProfileGamesQuery): Promise<ServiceAnswer<ProfileGames>>
  userProfileRecentlyPlayedGet(
    userId: Id,
    query?: { page?: number; limit?: number },
  ): Promise<ServiceAnswer<{ items: UserGame[]; total: number }>>
  userProfileCollectionsGet(userId: Id): Promise<ServiceAnswer<UserCollection[]>>
  userProfileCollectionGet(
    userId: Id,
    collectionId: Id,
    query?: { page?: number; limit?: number },
  ): Promise<ServiceAnswer<ProfileGames>>
  profileBannerAssetsGet(text?: string): Promise<ServiceAnswer<BannerAsset[]>>
  profileBannerSet(assetId: Id): Promise<ServiceAnswer<{ banner: Url }>>

  raHashLookup(hash: string): Promise<ServiceAnswer<RaLookup>>
  /**
   * The lookup sits one level deeper here, under payload, than in raHashLookup; the two calls by
   * game id differ in the same way.
   */
  raHashHydrate(hash: string): Promise<ServiceAnswer<{ payload: RaLookup }>>
  raGameLookup(raGameId: number): Promise<ServiceAnswer<RaLookup>>
  raGameHydrate(raGameId: number): Promise<ServiceAnswer<{ payload: RaLookup }>>
  /**
   * Test for noCredentials before reading any progress, as both forms arrive as data of the same
   * answer.
   */
  raUserGameProgress(raGameId: number): Promise<RaUserAnswer<RaUserGameProgress>>
  raUserCompletionProgress(
    offset?: number,
    count?: number,
  ): Promise<RaUserAnswer<{ results: RaCompletionEntry[]; total: number }>>
  raUserRecentAchievements(
    recentMinutes?: number,
  ): Promise<RaUserAnswer<{ points: number; title: string; earnedAt: Time }[]>>
  raUserGameAchievementGrid(raGameId: number): Promise<RaUserAnswer<RaAchievementGrid>>
  raSyncUserAchievements(mode?: string): Promise<RaUserAnswer<unknown>>
  raWeeklyHubGet(): Promise<ServiceAnswer<PlayJamHub>>
  raActiveEventsGet(): Promise<ServiceAnswer<RaActiveEvents>>
  raDesktopImportPagesGet(): Promise<ServiceAnswer<RaImportPage[]>>
  /**
   * The caller hands over the HTML it already holds. The answer has either entryCount or
   * gameCount, so test which key is present.
   */
  raDesktopImportPage(
    pageKey: string,
    page: { sourceUrl: string; html: string },
  ): Promise<ServiceAnswer<{ entryCount: number } | { gameCount: number }>>
  raWebInternalDeleteUserAchievement(achievementId: number): Promise<RaWebDeleteResult>

  // By system code; the slug comes back as a filter.
  userStatsGenresBySystemGet(query?: {
    /**
     * The answer is a partial record: a system may have no key at all, so expect undefined on
     * lookup.
     */
    systemCode?: SystemCodeType
  }): Promise<ServiceAnswer<Partial<Record<SystemCodeType, { slug: string; name: string }[]>>>>
  userStatsGamesBySystemGet(): Promise<ServiceAnswer<SystemCount[]>>
  statsCompatibilityGet(): Promise<ServiceAnswer<CompatibilityStats>>
  statsUsersWithGamesBySystemGet(): Promise<ServiceAnswer<SystemCount[]>>
}

// The player has saved no RetroAchievements user name, so nobody was asked.
export type RaUserAnswer<T> = ServiceAnswer<T | { noCredentials: true }>

export interface RaWebDeleteResult {
  /**
   * Decide by this flag; both error texts are optional, so a failure may come without one.
   */
  ok: boolean
  status: number
  data?: unknown
  error?: string
  loginError?: string
}

export interface ProfileGamesQuery {
  page?: number
  limit?: number
  systemCode?: SystemCodeType
}

export interface ProfileGames {
  collectionGames: CollectionGame[]
  /**
   * The calls that answer this take a page and a limit, so the length of collectionGames need not
   * equal this number.
   */
  gameCount: number
}

export interface SystemCount {
  systemCode: SystemCodeType
  count: number
}

// The key is a system code in upper or lower case, possibly with blanks.
export interface CompatibilityStat {
  itemKey: string
  /**
   * Values may be numbers or texts. Convert before adding, since '3' + 4 gives '34' in JavaScript.
   */
  data: Record<string, number | string>
}

export interface CompatibilityStats {
  /**
   * Join the five lists by itemKey and not by position, as each is a list of its own.
   */
  gameCountStats: CompatibilityStat[]
  embeddingStats: CompatibilityStat[]
  frontCoverStats: CompatibilityStat[]
  videoTrailerStats: CompatibilityStat[]
  albumStats: CompatibilityStat[]
}
