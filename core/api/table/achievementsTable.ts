// Achievements, profiles, RetroAchievements and statistics.
import type { VantorAchievementsCalls } from '../../../common/channel/vantor/achievements'
import { serviceTable } from './ServiceRow'

/**
 * The channel type goes into an empty first call because TypeScript cannot infer some type
 * arguments while others are written out; the second call then infers the rows from the literal. A
 * key here is the operation's name in `VantorAchievementsCalls`, so rename both together.
 */
export const achievementsTable = serviceTable<VantorAchievementsCalls>()({
  userStatsGenresBySystemGet: { call: 'GET /account/stats/genres-by-system', sends: 'record' },
  userStatsGamesBySystemGet: { call: 'GET /account/stats/games-by-system' },
  statsCompatibilityGet: { call: 'GET /stats/compatibility' },
  statsUsersWithGamesBySystemGet: { call: 'GET /stats/users-with-games-by-system' },

  raHashHydrate: { call: 'GET /retro-achievements/hash-hydrate', sends: ['hash'] },
  raGameHydrate: { call: 'GET /retro-achievements/game-hydrate', sends: ['raGameId'] },
  raActiveEventsGet: { call: 'GET /retro-achievements/active-events' },
  raDesktopImportPagesGet: { call: 'GET /retro-achievements/desktop-import/pages' },
  raDesktopImportPage: { call: 'POST /retro-achievements/desktop-import/pages/{pageKey}', sends: 'record' },

  accountAchievementsGet: {
    call: 'GET /account/achievements',
    // The flag is sent as the text '1' or not at all: `{ skipStaleEval: true }` gives `{
    // skipStaleEval: '1' }`, while false, null and no options give `{}`, never a '0'.
    sends: (options?: { skipStaleEval?: boolean } | null) => (options?.skipStaleEval ? { skipStaleEval: '1' } : {}),
  },
  accountAchievementsEvaluate: { call: 'POST /account/achievements/evaluate' },
  accountAchievementUnlocksGet: { call: 'GET /account/achievements/unlocks' },
  accountAchievementsRecentGet: { call: 'GET /account/achievements/recent', sends: 'record' },
  accountLeaderboardGet: { call: 'GET /account/leaderboard', sends: 'record' },

  userProfileGet: { call: 'GET /account/users/{userId}/profile' },
  userProfileFavoritesGet: { call: 'GET /account/users/{userId}/favorites', sends: 'record' },
  userProfileRecentlyPlayedGet: { call: 'GET /account/users/{userId}/recently-played', sends: 'record' },
  userProfileCollectionsGet: { call: 'GET /account/users/{userId}/collections' },
  userProfileCollectionGet: { call: 'GET /account/users/{userId}/collections/{collectionId}', sends: 'record' },
  profileBannerAssetsGet: {
    call: 'GET /account/profile/banner-assets',
    // Blank text counts as no search: ' mario ' gives q 'mario', but '   ' trims to '' and `||`
    // turns that into undefined. With `??` the empty string would stay.
    sends: (text?: string | null) => ({ q: text?.trim() || undefined }),
  },
  profileBannerSet: { call: 'PATCH /account/profile/banner', sends: ['assetId'] },
})
