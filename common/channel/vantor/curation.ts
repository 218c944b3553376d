/*
 * Types the calls that link a game to entries of outside catalogues and bring in its pictures,
 * videos and bezel maps. The usual path is to ask for candidates, confirm one of them, preview the
 * assets of that source, then sync them all or one by one. Failures reach the caller in two ways:
 * most calls resolve to a ServiceAnswer, while the two catalogue searches that answer GameMatches
 * and the uploads of raw bytes resolve to the bare result and throw. Long AI work may come back as
 * a job that has to be asked about again.
 */
import type { AssetType, RegionType, SystemCodeType } from '../../enumerations'
import type {
  AiJob,
  AssetPreview,
  DynamicBezelMap,
  GameAsset,
  Id,
  MatchResults,
  SteamGridImage,
  Url,
  UserGame,
} from '../../records'
import type { ServiceAnswer } from '../../serviceAnswer'

// Finding the right catalogue entry of a game, and its pictures and videos.
export interface VantorCurationCalls {
  /**
   * Needs a try/catch, unlike the RetroAchievements and LaunchBox searches below, whose failures
   * come in the answer.
   */
  matchesFindGamesByQuery(systemCode: SystemCodeType, query: string): Promise<GameMatches>
  gameIgdbMediaMatchesGet(gameId: Id, systemCode: SystemCodeType, query: string): Promise<GameMatches>
  /**
   * The record id is the catalogRecordId of the chosen match. The source has to be converted
   * first, see MediaSource.
   */
  gameIgdbMediaConfirmSync(gameId: Id, source: MediaSource, catalogRecordId: string): Promise<ServiceAnswer<LinkAnswer>>
  gameIgdbMediaConfirmLink(gameId: Id, source: MediaSource, catalogRecordId: string): Promise<ServiceAnswer<LinkAnswer>>
  gameRaMatchesGet(gameId: Id, query: string): Promise<ServiceAnswer<MatchResults>>
  gameRaConfirmLink(gameId: Id, raDbId: string): Promise<ServiceAnswer<{ message: string }>>
  gameLaunchBoxMatchesGet(gameId: Id, query: string): Promise<ServiceAnswer<MatchResults>>
  /**
   * This id is a number, while gameRaConfirmLink takes its id as text.
   */
  gameLaunchBoxConfirmLink(gameId: Id, lbDbId: number): Promise<ServiceAnswer<{ message: string }>>
  gameIgdbMediaSyncScreenshots(gameId: Id): Promise<ServiceAnswer<{ message: string; count: number }>>
  gameIgdbMediaSyncFirstVideo(gameId: Id): Promise<ServiceAnswer<{ count: number }>>
  gameIgdbMediaSyncCurrent(gameId: Id): Promise<ServiceAnswer<{ message: string }>>
  gameIgdbMediaSyncMetadata(
    gameId: Id,
  ): Promise<ServiceAnswer<{ developersSynced: number; publishersSynced: number; message: string }>>

  /**
   * The assets come in four lists by kind, not in the single list of the other previews, so a
   * shared view has to join them first.
   */
  gameMetadataIgdbAssetsPreview(gameId: Id): Promise<ServiceAnswer<IgdbAssetsPreview>>
  gameMetadataIgdbSyncImages(gameId: Id): Promise<ServiceAnswer<{ message: string }>>
  gameMetadataIgdbSyncVideos(gameId: Id): Promise<ServiceAnswer<{ message: string }>>
  /**
   * An entry of the preview can be passed as it is. As the type is partial, the compiler accepts
   * an asset with fields left out, even an empty one.
   */
  gameMetadataIgdbSyncSingle(gameId: Id, asset: Partial<AssetPreview>): Promise<ServiceAnswer<AssetSyncAnswer>>
  gameMetadataLaunchBoxAssetsPreview(
    gameId: Id,
    options?: { forceRefreshAssets?: boolean },
  ): Promise<ServiceAnswer<AssetsPreview>>
  gameMetadataLaunchBoxAssetsCreate(gameId: Id): Promise<ServiceAnswer<AssetsCreated>>
  gameMetadataLaunchBoxSyncSingle(gameId: Id, asset: Partial<AssetPreview>): Promise<ServiceAnswer<AssetSyncAnswer>>
  gameMetadataSteamAssetsPreview(gameId: Id): Promise<ServiceAnswer<AssetsPreview>>
  /**
   * The three Steam syncs each name their count differently, so one handler cannot read them all
   * by the same key.
   */
  gameMetadataSteamSyncImages(gameId: Id): Promise<ServiceAnswer<{ imagesCreated: number }>>
  gameMetadataSteamSyncScreenshots(gameId: Id): Promise<ServiceAnswer<{ screenshotsCreated: number }>>
  gameMetadataSteamSyncVideos(gameId: Id): Promise<ServiceAnswer<{ videosCreated: number }>>
  gameMetadataSteamSyncSingle(gameId: Id, asset: Partial<AssetPreview>): Promise<ServiceAnswer<AssetSyncAnswer>>
  /**
   * Look at unlinked before taking an empty list to mean that there are no pictures.
   */
  gameMetadataRaAssetsPreview(
    gameId: Id,
  ): Promise<ServiceAnswer<AssetsPreview & { existing: number; unlinked?: boolean }>>
  gameMetadataRaAssetsCreate(gameId: Id): Promise<ServiceAnswer<AssetsCreated>>
  gameMetadataRaSyncSingle(gameId: Id, asset: Partial<AssetPreview>): Promise<ServiceAnswer<AssetSyncAnswer>>
  gameMetadataAssetDelete(gameId: Id, assetId: Id): Promise<ServiceAnswer<unknown>>

  /**
   * An empty object is truthy, so a plain truth test does not tell NoBezelMap from a map; look for
   * a field of the map instead.
   */
  dynamicBezelMapResolveGet(query: BezelMapQuery): Promise<ServiceAnswer<DynamicBezelMap | NoBezelMap>>
  dynamicBezelMapAutomapGet(query: BezelMapQuery): Promise<ServiceAnswer<DynamicBezelMap | NoBezelMap>>

  // The uploads throw when the service refuses.
  gameAssetUserImageUpload(gameId: Id, upload: GameAssetUpload): Promise<GameAsset>
  dynamicBezelMapAutomapSave(automap: BezelAutomap): Promise<DynamicBezelMap>
  userGameCustomAssetUpload(
    gameId: Id,
    assetKind: UserAssetKind,
    bytes: Uint8Array | ArrayBuffer,
    fileName: string,
    mimeType?: string,
  ): Promise<UserGame>
  /**
   * Outside ServiceAnswer as well, and the resolved value is untyped, so load the user game again
   * to see the result.
   */
  userGameYouTubeTrailerCreate(gameId: Id, url: string): Promise<unknown>

  steamGridDbSearch(text: string): Promise<ServiceAnswer<{ id: number; name: string }[]>>
  /**
   * The id is the number found by steamGridDbSearch, not the id of the game in this program. To
   * set portrait without a page, pass undefined for the page.
   */
  steamGridDbGameGrids(gameId: number, page?: number, portrait?: boolean): Promise<ServiceAnswer<SteamGridImage[]>>
  steamGridDbGameLogos(gameId: number, page?: number): Promise<ServiceAnswer<SteamGridImage[]>>
  steamGridDbGameHeroes(gameId: number, page?: number): Promise<ServiceAnswer<SteamGridImage[]>>
  /**
   * Takes the address of a picture where userGameCustomAssetUpload takes its bytes, and reports a
   * refusal in the answer instead of throwing.
   */
  userGameSteamGridAssetUpload(gameId: Id, assetKind: UserAssetKind, imageUrl: Url): Promise<ServiceAnswer<UserGame>>

  /**
   * Either the finished user game or a pending job. Check for jobId, and if it is there, follow
   * the job through userAiGenerationJobGet.
   */
  userGamePortraitAiGenerate(
    gameId: Id,
    options: Record<string, unknown>,
  ): Promise<ServiceAnswer<UserGame | { jobId: Id; status: 'pending' }>>
  userGamePortraitGeneratedDelete(gameId: Id): Promise<ServiceAnswer<UserGame>>
  userAiGenerationJobsGet(): Promise<ServiceAnswer<AiJob[]>>
  userAiGenerationJobGet(jobId: Id): Promise<ServiceAnswer<AiJob>>
  comfyUiImagesPost(request: Record<string, unknown>): Promise<ServiceAnswer<{ images: Url[] }>>
}

/**
 * Upper case, while matchCatalog in a match is lower case: a match from 'igdb' is confirmed as
 * 'IGDB'. Matches from 'vantor' and 'launchbox' have no counterpart here, so they cannot go to the
 * two IGDB media confirm calls.
 */
export type MediaSource = 'IGDB' | 'STEAM'
export type UserAssetKind = 'frontCoverPortrait' | 'logo' | 'background'

// Candidates for a typed title, ranked by the matching job. A question that the service does not answer throws.
export interface GameMatches {
  sourceType: 'GAME'
  targetType: 'GAME'
  systemCode: SystemCodeType
  results: { sourceId: string; sourceTitle: string; matches: GameMatch[]; topScore: number }[]
  totalProcessed: number
  totalWithMatches: number
}

export interface GameMatch {
  targetId: string
  targetTitle: string
  // Percent.
  score: number
  targetData: {
    matchCatalog: 'vantor' | 'igdb' | 'launchbox' | 'steam'
    matchCatalogLabel: 'Vantor' | 'IGDB' | 'LaunchBox' | 'Steam'
    catalogRecordId: string
    year?: number
    matchedAlias?: string
    /**
     * May be absent, so do not assume that a candidate has a game already; catalogRecordId is
     * there in every match.
     */
    existingGameId?: Id
    systemCode?: SystemCodeType
    steamAppId?: string
  }
}

export interface LinkAnswer {
  /**
   * The message is nested, so it is read as link.message, unlike in the other confirm calls.
   */
  link: { message: string }
}

export interface AssetsPreview {
  total: number
  new: number
  assets: AssetPreview[]
}

export interface IgdbAssetsPreview {
  /**
   * One figure for all four lists; the count of a single kind is the length of its list.
   */
  total: number
  new: number
  videos: AssetPreview[]
  cover: AssetPreview[]
  artworks: AssetPreview[]
  screenshots: AssetPreview[]
}

export interface AssetsCreated {
  numCreated: number
  numSkipped: number
}

export interface AssetSyncAnswer {
  success: boolean
  message: string
}

export interface GameAssetUpload {
  fileData: Uint8Array | ArrayBuffer
  fileName: string
  mimeTypeHint?: string
  type: AssetType
  region: RegionType
  label?: string
}

export interface BezelMapQuery {
  gameId: Id
  /**
   * Optional when asking for a map, but required when saving one through BezelAutomap.
   */
  regionKey?: string
}

// The service answers the empty record when it has no map.
export type NoBezelMap = Record<string, never>

export interface BezelAutomap {
  image: Uint8Array | ArrayBuffer
  fileName?: string
  gameId: Id
  systemCode: SystemCodeType
  regionKey: string
  label: string
  gridCols: number
  gridRows: number
  cellWidth: number
  cellHeight: number
  sourceImageWidth: number
  sourceImageHeight: number
  /**
   * The cells travel as JSON text, so the caller serialises them and the compiler checks nothing
   * of their shape.
   */
  cellsJson: string
}
