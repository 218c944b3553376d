/*
 * Types the calls that keep the player's library: collections and favourites, emulators with their
 * cores and file overrides, files, saves, cheats, folders and games. Each resolves to a
 * ServiceAnswer, except that the two calls that create saves may resolve to null. Bulk calls take
 * the system code once for the whole batch, so a mixed batch has to be split by system. Several
 * queries are shared between calls, and the neighbour calls rely on getting the same query as the
 * list they belong to.
 */
import type {
  CollectionType,
  OsType,
  RegionType,
  SystemCodeType,
  UserFileMatchModeType,
  UserFileSourceType,
} from '../../enumerations'
import type {
  Collection,
  CollectionGamesPage,
  Game,
  GameCheat,
  GameCheatSetting,
  Id,
  Page,
  ScannedUserFile,
  UserCollection,
  UserEmulator,
  UserEmulatorCore,
  UserEmulatorFileOverride,
  UserEmulatorSave,
  UserEmulatorsResponse,
  UserFile,
  UserFileSave,
  UserFolder,
  UserGame,
} from '../../records'
import type { ServiceAnswer } from '../../serviceAnswer'
import type { UserEmulatorSaveInput, UserEmulatorSavesQuery, UserFileSaveInput, UserFileSavesQuery } from '../saves'

// Folders, files, games, collections and emulators of the player.
export interface VantorLibraryCalls {
  collectionsGet(query: CollectionsQuery): Promise<ServiceAnswer<Collection[]>>
  collectionGet(collectionId: Id): Promise<ServiceAnswer<Collection>>
  /**
   * Comes wrapped in a Page, while collectionsGet answers a bare array.
   */
  userCollectionsGet(): Promise<ServiceAnswer<Page<UserCollection>>>
  userCollectionGet(collectionId: Id): Promise<ServiceAnswer<UserCollection>>
  userCollectionGamesGet(
    collectionId: Id,
    query?: { page?: number; limit?: number; systemCode?: SystemCodeType },
  ): Promise<ServiceAnswer<CollectionGamesPage>>
  /**
   * Gives the system codes found in the collection with their counts, which suit the systemCode
   * filter of userCollectionGamesGet.
   */
  userCollectionSystemsGet(
    collectionId: Id,
  ): Promise<ServiceAnswer<{ systems: { systemCode: SystemCodeType; gameCount: number }[] }>>
  userCollectionCreate(body: { title: string }): Promise<ServiceAnswer<UserCollection>>
  userCollectionUpdate(collectionId: Id, body: { title: string }): Promise<ServiceAnswer<UserCollection>>
  userCollectionDelete(collectionId: Id): Promise<ServiceAnswer<unknown>>
  /**
   * Adding and removing both answer numItems, so a shown count can be updated without loading the
   * collection again.
   */
  collectionGameAdd(collectionId: Id, gameId: Id): Promise<ServiceAnswer<{ numItems: number }>>
  collectionGameRemove(collectionId: Id, gameId: Id): Promise<ServiceAnswer<{ numItems: number }>>
  /**
   * All three favourite calls answer the state, so the caller can show what the service holds
   * rather than what it asked for.
   */
  gameFavoriteGet(gameId: Id): Promise<ServiceAnswer<{ isFavorite: boolean }>>
  gameFavoriteAdd(gameId: Id): Promise<ServiceAnswer<{ isFavorite: boolean }>>
  gameFavoriteRemove(gameId: Id): Promise<ServiceAnswer<{ isFavorite: boolean }>>

  userEmulatorsGet(query?: {
    systemCode?: SystemCodeType
    primary?: boolean
  }): Promise<ServiceAnswer<UserEmulatorsResponse>>
  /**
   * The partial type lets a record with missing fields compile, so the caller has to see to it
   * that the needed ones are set.
   */
  userEmulatorCreate(userEmulator: Partial<UserEmulator>): Promise<ServiceAnswer<UserEmulator>>
  userEmulatorUpdate(userEmulatorId: Id, changes: Partial<UserEmulator>): Promise<ServiceAnswer<UserEmulator>>
  userEmulatorDelete(userEmulatorId: Id): Promise<ServiceAnswer<unknown>>
  userEmulatorCoreCreate(userEmulatorCore: Partial<UserEmulatorCore>): Promise<ServiceAnswer<UserEmulatorCore>>
  userEmulatorCoreUpdate(
    userEmulatorCoreId: Id,
    changes: Partial<UserEmulatorCore>,
  ): Promise<ServiceAnswer<UserEmulatorCore>>
  userEmulatorCoreDelete(userEmulatorCoreId: Id): Promise<ServiceAnswer<{ id: Id }>>
  userEmulatorFileOverridesGet(query: FileOverridesQuery): Promise<ServiceAnswer<Page<UserEmulatorFileOverride>>>
  /**
   * Creates the override or changes the present one, so there is no need to look for it first.
   */
  userEmulatorFileOverrideUpsert(
    override: Partial<UserEmulatorFileOverride>,
  ): Promise<ServiceAnswer<UserEmulatorFileOverride>>
  userEmulatorFileOverrideDelete(overrideId: Id): Promise<ServiceAnswer<unknown>>

  userFileGet(userFileId: Id): Promise<ServiceAnswer<UserFile>>
  userFilesGet(query?: UserFilesQuery): Promise<ServiceAnswer<Page<UserFile>>>
  userFilesForCatalogMatchingGet(query: {
    systemCode: SystemCodeType
    gameId?: Id
  }): Promise<ServiceAnswer<Page<UserFile>>>
  /**
   * The source holds for every file in the call; files from different sources need separate calls.
   */
  userFilesCreate(
    systemCode: SystemCodeType,
    source: UserFileSourceType,
    userFiles: ScannedUserFile[],
  ): Promise<ServiceAnswer<unknown>>
  /**
   * Every entry must carry its id, as that alone says which file the other, optional fields belong
   * to.
   */
  userFilesUpdate(
    systemCode: SystemCodeType,
    userFiles: (Partial<UserFile> & { id: Id })[],
  ): Promise<ServiceAnswer<unknown>>
  userFileUpdate(userFileId: Id, changes: UserFileChanges): Promise<ServiceAnswer<UserFile>>
  /**
   * Only the id is required, so whole UserFile records can be passed as well.
   */
  userFilesDelete(systemCode: SystemCodeType, files: { id: Id }[]): Promise<ServiceAnswer<unknown>>
  userFileTracksGet(userFileId: Id): Promise<ServiceAnswer<unknown[]>>
  userFileSavesGet(query: UserFileSavesQuery): Promise<ServiceAnswer<Page<UserFileSave>>>
  /**
   * Check for null before opening the answer; null is a third outcome beside data and refusal.
   * userEmulatorSaveCreate does the same.
   */
  userFileSaveCreate(save: UserFileSaveInput): Promise<ServiceAnswer<UserFileSave> | null>
  userEmulatorSavesGet(query: UserEmulatorSavesQuery): Promise<ServiceAnswer<Page<UserEmulatorSave>>>
  userEmulatorSaveCreate(save: UserEmulatorSaveInput): Promise<ServiceAnswer<UserEmulatorSave> | null>
  gameCheatForLaunchGet(query: {
    gameId: Id
    systemCode: SystemCodeType
    region: RegionType
  }): Promise<ServiceAnswer<GameCheat[]>>
  gameCheatSettingsGet(gameId: Id): Promise<ServiceAnswer<GameCheatSetting[]>>
  gameCheatSettingUpsert(gameId: Id, setting: GameCheatSetting): Promise<ServiceAnswer<GameCheatSetting>>

  userFolderGet(folderId: Id): Promise<ServiceAnswer<UserFolder>>
  userFoldersGet(query?: { systemCode?: SystemCodeType }): Promise<ServiceAnswer<Page<UserFolder>>>
  userFolderCreate(body: { systemCode: SystemCodeType; path: string }): Promise<ServiceAnswer<UserFolder>>
  userFolderDelete(folderId: Id): Promise<ServiceAnswer<unknown>>

  userGameGet(gameId: Id): Promise<ServiceAnswer<UserGame>>
  /**
   * The answer has no typed content, so fetch the record with userGameGet afterwards.
   */
  userGameEnsure(gameId: Id, systemCode: SystemCodeType): Promise<ServiceAnswer<unknown>>
  // As much of each game as a list shows: no assets when it has a cover, and its files without their game.
  userGamesGet(query?: UserGamesQuery): Promise<ServiceAnswer<Page<UserGame>>>
  /**
   * Here the source belongs to each game, not to the batch as in userFilesCreate.
   */
  userGamesCreate(systemCode: SystemCodeType, userGames: UserGameInput[]): Promise<ServiceAnswer<unknown>>
  /**
   * Entries are identified by gameId, not by the id of the user game.
   */
  userGamesUpdate(
    systemCode: SystemCodeType,
    userGames: (Partial<UserGame> & { gameId: Id })[],
  ): Promise<ServiceAnswer<unknown>>
  // Hides the shown ones and shows the hidden ones.
  userGamesHide(body: { gameIds: Id[] }): Promise<ServiceAnswer<{ updated: number }>>
  userGamePreferencesPatch(gameId: Id, preferences: UserGamePreferences): Promise<ServiceAnswer<UserGame>>
  // The neighbour's game id, or null at the end of the list.
  userGamePrevGet(gameId: Id, query?: UserGamesQuery): Promise<ServiceAnswer<Id | null>>
  /**
   * Pass the query of the list on show, as its filters and sorting decide who the neighbour is. In
   * a list A, B, C by title, the next of B is C; with the direction DESC it is A.
   */
  userGameNextGet(gameId: Id, query?: UserGamesQuery): Promise<ServiceAnswer<Id | null>>
  userGamesRelatedGet(
    gameId: Id,
    query?: { numRelatedGames?: number },
  ): Promise<ServiceAnswer<(Game & { userGame?: UserGame })[]>>
  /**
   * Answers counts of the work done, not the games; those come from userGamesRelatedGet.
   */
  userGamesRelatedGenerateEnsure(
    gameId: Id,
    body?: { numRelatedGames?: number },
  ): Promise<ServiceAnswer<RelatedGamesGenerated>>
  userGameRecommendationGet(gameId: Id, type: string): Promise<ServiceAnswer<Game[]>>
}

export interface CollectionsQuery {
  type?: CollectionType
  limit?: number
  random?: boolean
  sourceType?: string
  page?: number
  name?: string
  startingLetter?: string
}

export interface FileOverridesQuery {
  /**
   * Always needed, even when userEmulatorCoreId narrows the search to one core.
   */
  userEmulatorId: Id
  userEmulatorCoreId?: Id
  fileKey?: string
  os?: OsType
}

export interface UserFilesQuery {
  page?: number
  limit?: number
  systemCode?: SystemCodeType
  // A part of the title or of the path.
  title?: string
  // True: only files without a match, false: only those with one.
  showUnknowns?: boolean
  /**
   * An upper bound: 60 asks for weak matches and leaves out a file matched at 95.
   */
  matchPercentMax?: number
  // Upper and lower case count as the same.
  matchMode?: string
  gameId?: Id
}

// A match by hand names either the game or a record of an outside catalogue.
export type UserFileChanges = Partial<UserFile> & {
  matchMode?: UserFileMatchModeType
  /**
   * Send it together with catalogMatchRecordId, since a record id means nothing without its
   * catalogue.
   */
  catalogMatchSource?: 'IGDB' | 'LAUNCHBOX' | 'STEAM' | 'VANTOR'
  catalogMatchRecordId?: string
}

export interface UserGamesQuery {
  page?: number
  limit?: number
  systemCode?: SystemCodeType
  title?: string
  genre?: string
  // "#" for digits and signs.
  startingLetter?: string
  ratingMin?: number
  /**
   * Takes a flag or a number, so tell them apart by typeof; a truth test would treat false and 0
   * like a missing filter.
   */
  idRa?: boolean | number
  hasCheats?: boolean
  sortBy?: 'title' | 'rating'
  sortDirection?: 'ASC' | 'DESC'
  includeUnsupported?: boolean
}

export interface UserGameInput {
  gameId: Id
  /**
   * Must be given even when there is no catalogue record; null says so explicitly.
   */
  catalogId: string | null
  systemCode: SystemCodeType
  source: UserFileSourceType
}

/**
 * The list of fields a player may override. A new one has to be added here before
 * userGamePreferencesPatch accepts it, and renaming one in UserGame breaks the build here. Fields
 * left out are simply not part of the patch.
 */
export type UserGamePreferences = Partial<
  Pick<
    UserGame,
    | 'title'
    | 'titleSort'
    | 'defaultUserFileId'
    | 'inputProfileOverride'
    | 'urlFrontCoverPortrait'
    | 'urlLogo'
    | 'urlBackground'
  >
>

export interface RelatedGamesGenerated {
  cached: number
  errors: number
  skippedNoVector: number
  embeddingCreated: number
  researchAttempted: number
  researchRecognized: number
}
