import type {
  BezelAutomap,
  GameAssetUpload,
  UserAssetKind,
  VantorCurationCalls,
} from '../../common/channel/vantor/curation'
import type { Id } from '../../common/records'
import { throwIfApiError } from '../../common/serviceAnswer'
import { automapUpload, customAssetUpload, gameAssetUpload } from './artworkUploads'
import { achievementsTable } from './table/achievementsTable'
import { catalogueTable } from './table/catalogueTable'
import { curationTable } from './table/curationTable'
import { libraryTable } from './table/libraryTable'
import { musicTable } from './table/musicTable'
import { serviceClientOf, servicePath } from './table/ServiceClient'

const PORTRAIT_LIMIT_MS = 90_000
const IMAGES_LIMIT_MS = 300_000

type Answer<Name extends keyof VantorCurationCalls> = ReturnType<VantorCurationCalls[Name]>

const VantorTablesApi = serviceClientOf(catalogueTable, libraryTable, curationTable, musicTable, achievementsTable)

/** The part of `VantorApi` that makes and stores pictures and videos of a game. */
export class VantorArtworkApi extends VantorTablesApi {
  userGamePortraitGeneratedDelete(gameId: Id): Answer<'userGamePortraitGeneratedDelete'> {
    return this.apiBase._apiCall({
      path: servicePath`/account/user-games/${gameId}/portrait-generated`,
      verb: 'DELETE',
      query: this.apiBase.identityFor(),
    }) as Answer<'userGamePortraitGeneratedDelete'>
  }

  userGamePortraitAiGenerate(gameId: Id, options: Record<string, unknown>): Answer<'userGamePortraitAiGenerate'> {
    const query = this.apiBase.identityFor(options)
    return this.apiBase._apiCall({
      path: servicePath`/account/user-games/${gameId}/portrait-ai/generate`,
      verb: 'POST',
      query,
      body: { ...options, os: query.os },
      timeoutMs: PORTRAIT_LIMIT_MS,
    }) as Answer<'userGamePortraitAiGenerate'>
  }

  comfyUiImagesPost(request: Record<string, unknown>): Answer<'comfyUiImagesPost'> {
    return this.apiBase._apiCall({
      path: '/comfyui/images',
      verb: 'POST',
      body: { ...request, ...this.apiBase.identityFor(request) },
      timeoutMs: IMAGES_LIMIT_MS,
    }) as Answer<'comfyUiImagesPost'>
  }

  userGameSteamGridAssetUpload(
    gameId: Id,
    assetKind: UserAssetKind,
    imageUrl: string,
  ): Answer<'userGameSteamGridAssetUpload'> {
    return this.apiBase._apiCall({
      path: servicePath`/account/user-games/${gameId}/steam-grid-asset`,
      verb: 'POST',
      query: this.apiBase.identityFor(),
      body: { imageUrl: imageUrl.trim(), assetKind },
    }) as Answer<'userGameSteamGridAssetUpload'>
  }

  async userGameYouTubeTrailerCreate(gameId: Id, url: string): Promise<unknown> {
    const path = servicePath`/account/user-games/${gameId}/youtube-trailer`
    const answer = await this.apiBase._apiPost(path, { url: url.trim() })
    throwIfApiError(answer, 'Could not add YouTube trailer')
    return answer
  }

  userGameCustomAssetUpload(
    gameId: Id,
    assetKind: UserAssetKind,
    bytes: Uint8Array | ArrayBuffer,
    fileName: string,
    mimeType?: string,
  ): Answer<'userGameCustomAssetUpload'> {
    return customAssetUpload(this.apiBase, gameId, assetKind, bytes, fileName, mimeType)
  }

  gameAssetUserImageUpload(gameId: Id, upload: GameAssetUpload): Answer<'gameAssetUserImageUpload'> {
    return gameAssetUpload(this.apiBase, gameId, upload)
  }

  dynamicBezelMapAutomapSave(automap: BezelAutomap): Answer<'dynamicBezelMapAutomapSave'> {
    return automapUpload(this.apiBase, automap)
  }
}
