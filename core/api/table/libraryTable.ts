// Collections, emulators, files, folders and games of the player.
import type { VantorLibraryCalls } from '../../../common/channel/vantor/library'
import type { SystemCodeType } from '../../../common/enumerations'
import type { Id, Page, UserFile } from '../../../common/records'
import type { ServiceAnswer } from '../../../common/serviceAnswer'
import { userCollectionsTrim, userGamesTrim } from './listTrims'
import { serviceTable } from './ServiceRow'

/** Operations that only the core uses: the UI's channel does not offer them. */
interface CoreCalls {
  /**
   * Takes a query object because its row sends a record. The type requires `systemCode`, so one
   * call covers one system and a caller with several has to ask for each. The answer is a `Page`,
   * not a plain array: the files are in its `data`. The row has no `trims`, so the files are not
   * shortened the way the list of games is.
   */
  userFilesForSyncGet(query: { systemCode: SystemCodeType }): Promise<ServiceAnswer<Page<UserFile>>>
  /**
   * Has the same signature as `userFilesForSyncGet` but an endpoint of its own, so mixing up the
   * two compiles without an error. The similar `userFilesForCatalogMatchingGet` is not declared
   * here, since it comes from the UI's channel type.
   */
  userFilesForSaveMatchingGet(query: { systemCode: SystemCodeType }): Promise<ServiceAnswer<Page<UserFile>>>
  /**
   * The id fills the path, and the optional query travels beside it as a record. `prev` and `next`
   * are ids, not files, so a further call such as `userFileGet` is needed to show one. Each can be
   * null without the other: `{ prev: null, next: null }` is a valid answer and means that there is
   * no neighbour on either side.
   */
  userFileNavigationGet(userFileId: Id, query?: object): Promise<ServiceAnswer<{ prev: Id | null; next: Id | null }>>
}

/**
 * In the five rows with `packs`, it names the list that is also the last field in `sends`; rename
 * both together. Rows with `trims` return less than the service sent: `userGamesTrim` drops rows
 * that fail `isRecord`, removes the game from each file, and empties the assets of games with a
 * cover, so `data` can be shorter than the page says. `/account/files` serves four rows that
 * differ only in their verb. Updating a core uses `/account/cores/…` but deleting one uses
 * `/account/emulators/cores/…`. The `silenceMs` of 900,000 is 15 minutes.
 */
export const libraryTable = serviceTable<VantorLibraryCalls & CoreCalls>()({
  userCollectionsGet: { call: 'GET /account/collections', isBare: true, trims: userCollectionsTrim },
  userCollectionGet: { call: 'GET /account/collections/{collectionId}', isBare: true },
  userCollectionGamesGet: { call: 'GET /account/collections/{collectionId}/games', sends: 'record' },
  userCollectionSystemsGet: { call: 'GET /account/collections/{collectionId}/systems' },
  userCollectionCreate: { call: 'POST /account/collections', sends: 'record' },
  userCollectionUpdate: { call: 'PUT /account/collections/{collectionId}', sends: 'record' },
  userCollectionDelete: { call: 'DELETE /account/collections/{collectionId}' },
  collectionGameAdd: { call: 'PUT /account/collections/{collectionId}/games/{gameId}', isBare: true },
  collectionGameRemove: { call: 'DELETE /account/collections/{collectionId}/games/{gameId}' },
  gameFavoriteGet: { call: 'GET /account/games/{gameId}/favorite', isBare: true },
  gameFavoriteAdd: { call: 'PUT /account/games/{gameId}/favorite', isBare: true },
  gameFavoriteRemove: { call: 'DELETE /account/games/{gameId}/favorite', isBare: true },
  collectionsGet: { call: 'GET /account/discover/collections', sends: 'record' },
  collectionGet: { call: 'GET /account/discover/collections/{collectionId}' },

  userEmulatorsGet: { call: 'GET /account/emulators', sends: 'record', holds: 'installCatalog' },
  userEmulatorCreate: { call: 'POST /account/emulators', sends: 'record', isUpsert: true },
  userEmulatorUpdate: { call: 'PUT /account/emulators/{userEmulatorId}', sends: 'record' },
  userEmulatorDelete: { call: 'DELETE /account/emulators/{userEmulatorId}' },
  userEmulatorCoreCreate: { call: 'POST /account/cores', sends: 'record', isUpsert: true },
  userEmulatorCoreUpdate: { call: 'PUT /account/cores/{userEmulatorCoreId}', sends: 'record' },
  userEmulatorCoreDelete: { call: 'DELETE /account/emulators/cores/{userEmulatorCoreId}' },
  userEmulatorFileOverridesGet: { call: 'GET /account/user-emulator-files', sends: 'record' },
  userEmulatorFileOverrideUpsert: { call: 'PUT /account/user-emulator-files/upsert', sends: 'record' },
  userEmulatorFileOverrideDelete: { call: 'DELETE /account/user-emulator-files/{overrideId}' },

  userFileGet: { call: 'GET /account/files/{userFileId}' },
  userFilesGet: { call: 'GET /account/files', sends: 'record' },
  userFilesForSyncGet: { call: 'GET /account/files-for-sync', sends: 'record' },
  userFilesForCatalogMatchingGet: { call: 'GET /account/files-for-catalog-matching', sends: 'record' },
  userFilesForSaveMatchingGet: { call: 'GET /account/files-for-save-matching', sends: 'record' },
  userFilesCreate: {
    call: 'POST /account/files',
    sends: ['systemCode', 'source', 'userFiles'],
    packs: 'userFiles',
  },
  userFilesUpdate: { call: 'PUT /account/files', sends: ['systemCode', 'userFiles'], packs: 'userFiles' },
  userFileUpdate: { call: 'PUT /account/files/{userFileId}', sends: 'record' },
  userFileNavigationGet: { call: 'GET /account/files/{userFileId}/navigation', sends: 'record' },
  userFileTracksGet: { call: 'GET /account/tracks/{userFileId}' },
  userFilesDelete: { call: 'DELETE /account/files', sends: ['systemCode', 'files'], packs: 'files' },
  gameCheatForLaunchGet: { call: 'GET /account/game-cheats/launch', sends: 'record' },
  gameCheatSettingsGet: { call: 'GET /account/game-cheats/settings/{gameId}' },
  gameCheatSettingUpsert: { call: 'PUT /account/game-cheats/settings/{gameId}', sends: 'record' },

  userFolderGet: { call: 'GET /account/folders/{folderId}', holds: 'path' },
  userFoldersGet: { call: 'GET /account/folders', sends: 'record', holds: 'data' },
  userFolderDelete: { call: 'DELETE /account/folders/{folderId}' },
  userGameEnsure: { call: 'POST /account/games/ensure', sends: ['gameId', 'systemCode'], isUpsert: true },
  userGamesCreate: { call: 'POST /account/games', sends: ['systemCode', 'userGames'], packs: 'userGames' },
  userGamesUpdate: { call: 'PUT /account/user-games', sends: ['systemCode', 'userGames'], packs: 'userGames' },
  userGameGet: { call: 'GET /account/user-games/{gameId}' },
  userGamePreferencesPatch: { call: 'PATCH /account/user-games/{gameId}/preferences', sends: 'record' },
  userGamesGet: { call: 'GET /account/user-games', sends: 'record', trims: userGamesTrim },
  userGamesHide: { call: 'PUT /account/user-games/hide', sends: 'record', isToggle: true },
  userGamePrevGet: { call: 'GET /account/user-games/{gameId}/prev', sends: 'record' },
  userGameNextGet: { call: 'GET /account/user-games/{gameId}/next', sends: 'record' },
  userGamesRelatedGet: { call: 'GET /account/games/{gameId}/related', sends: 'record' },
  userGamesRelatedGenerateEnsure: {
    call: 'POST /account/games/{gameId}/related/generate/ensure',
    sends: 'record',
    // The service researches on the web, game after game.
    silenceMs: 900_000,
  },
  userGameRecommendationGet: { call: 'GET /account/games/{gameId}/recommendations', sends: ['type'] },
})
