// Links to outside catalogues, pictures, videos and tracker maps.
import type { VantorCurationCalls } from '../../../common/channel/vantor/curation'
import type { Id } from '../../../common/records'
import { serviceTable } from './ServiceRow'

/**
 * Two patterns meet here. Rows that search or link a game name their few fields in `sends`, while
 * most `sync-single` rows pass a whole record on. Several previews and match searches are POST
 * calls although their names end in `Get` or `Preview`, so go by the verb in `call`, not by the
 * name, when changing how a row is sent.
 */
export const curationTable = serviceTable<VantorCurationCalls>()({
  gameIgdbMediaConfirmSync: {
    call: 'POST /account/games/{gameId}/igdb-media/confirm-sync',
    sends: ['source', 'catalogRecordId'],
  },
  gameIgdbMediaConfirmLink: {
    call: 'POST /account/games/{gameId}/igdb-media/confirm-link',
    sends: ['source', 'catalogRecordId'],
  },
  gameRaMatchesGet: { call: 'POST /account/games/{gameId}/retroachievements/matches', sends: ['query'] },
  gameRaConfirmLink: { call: 'POST /account/games/{gameId}/retroachievements/confirm-link', sends: ['raDbId'] },
  gameLaunchBoxMatchesGet: { call: 'POST /account/games/{gameId}/launchbox/matches', sends: ['query'] },
  gameLaunchBoxConfirmLink: { call: 'POST /account/games/{gameId}/launchbox/confirm-link', sends: ['lbDbId'] },

  gameIgdbMediaSyncScreenshots: { call: 'POST /account/games/{gameId}/igdb-media/sync-screenshots' },
  gameIgdbMediaSyncFirstVideo: { call: 'POST /account/games/{gameId}/igdb-media/sync-first-video' },
  gameIgdbMediaSyncCurrent: { call: 'POST /account/games/{gameId}/igdb-media/sync-current' },
  gameIgdbMediaSyncMetadata: { call: 'POST /account/games/{gameId}/igdb-media/sync-metadata' },

  gameMetadataIgdbAssetsPreview: { call: 'POST /account/games/{gameId}/metadata-assets/igdb/preview' },
  gameMetadataIgdbSyncImages: { call: 'POST /account/games/{gameId}/metadata-assets/igdb/sync-images' },
  gameMetadataIgdbSyncVideos: { call: 'POST /account/games/{gameId}/metadata-assets/igdb/sync-videos' },
  gameMetadataIgdbSyncSingle: {
    call: 'POST /account/games/{gameId}/metadata-assets/igdb/sync-single',
    sends: 'record',
  },
  gameMetadataLaunchBoxAssetsPreview: {
    call: 'POST /account/games/{gameId}/metadata-assets/launchbox/preview',
    sends: 'record',
  },
  gameMetadataLaunchBoxAssetsCreate: {
    call: 'POST /account/games/{gameId}/metadata-assets/launchbox/create',
    // Takes no parameters, so the game's id stays out of the body and a caller has no say in
    // `deleteStale`: it is true in each create call for LaunchBox.
    sends: () => ({ deleteStale: true }),
  },
  gameMetadataLaunchBoxSyncSingle: {
    call: 'POST /account/games/{gameId}/metadata-assets/launchbox/sync-single',
    sends: 'record',
  },
  gameMetadataSteamAssetsPreview: { call: 'POST /account/games/{gameId}/metadata-assets/steam/preview' },
  gameMetadataSteamSyncImages: { call: 'POST /account/games/{gameId}/metadata-assets/steam/sync-images' },
  gameMetadataSteamSyncScreenshots: { call: 'POST /account/games/{gameId}/metadata-assets/steam/sync-screenshots' },
  gameMetadataSteamSyncVideos: { call: 'POST /account/games/{gameId}/metadata-assets/steam/sync-videos' },
  gameMetadataSteamSyncSingle: {
    call: 'POST /account/games/{gameId}/metadata-assets/steam/sync-single',
    sends: 'record',
  },
  // The service expects the game's id of these three also in the body.
  gameMetadataRaAssetsPreview: {
    call: 'POST /account/games/{gameId}/metadata-assets/retroachievements/preview',
    // The function gets the same values as the path, so the one `gameId` fills the placeholder and
    // is repeated in the body.
    sends: (gameId: Id) => ({ gameId }),
  },
  gameMetadataRaAssetsCreate: {
    call: 'POST /account/games/{gameId}/metadata-assets/retroachievements/create',
    // Like the LaunchBox create call, it fixes `deleteStale` to true, but here the id goes along
    // with it.
    sends: (gameId: Id) => ({ gameId, deleteStale: true }),
  },
  gameMetadataRaSyncSingle: {
    call: 'POST /account/games/{gameId}/metadata-assets/retroachievements/sync-single',
    // The fields of `asset` are laid flat beside the id, not nested: `{ kind: 'a' }` for game 5
    // gives `{ gameId: 5, kind: 'a' }`. The spread comes last, so a `gameId` inside `asset` would
    // take the place of the first one.
    sends: (gameId: Id, asset: object) => ({ gameId, ...asset }),
  },
  gameMetadataAssetDelete: { call: 'DELETE /account/games/{gameId}/assets/{assetId}' },

  dynamicBezelMapResolveGet: { call: 'GET /account/dynamic-bezel-maps/resolve', sends: 'record' },
  dynamicBezelMapAutomapGet: { call: 'GET /account/dynamic-bezel-maps/automap', sends: 'record' },

  userAiGenerationJobsGet: { call: 'GET /account/user-ai-generation/jobs' },
  userAiGenerationJobGet: { call: 'GET /account/user-ai-generation/jobs/{jobId}' },
  steamGridDbSearch: {
    call: 'GET /account/steam-grid-db/search',
    // Here q is a string in each case: ' zelda ' gives 'zelda', and null, undefined or blanks give
    // ''. This differs from the banner search in `achievementsTable`, where blank text becomes
    // undefined.
    sends: (text?: string | null) => ({ q: text?.trim() ?? '' }),
  },
  steamGridDbGameGrids: {
    call: 'GET /account/steam-grid-db/games/{steamGridDbGameId}/grids',
    // The id is used by the path only. `portrait` is either true or undefined: false becomes
    // undefined through `||`, so the query never says `portrait: false`. For example, (7, 2,
    // false) gives page 2 and no portrait value, and (7, 2, true) gives page 2 with portrait true.
    sends: (_id: number, page?: number, portrait?: boolean) => ({ page, portrait: portrait === true || undefined }),
  },
  steamGridDbGameLogos: { call: 'GET /account/steam-grid-db/games/{steamGridDbGameId}/logos', sends: ['page'] },
  steamGridDbGameHeroes: { call: 'GET /account/steam-grid-db/games/{steamGridDbGameId}/heroes', sends: ['page'] },
})
