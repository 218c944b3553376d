import type { AssetsPreview, IgdbAssetsPreview } from '../../../../common/channel'
import {
  AssetMimeType,
  type AssetSourceType,
  AssetType,
  RegionType,
  SystemCodeType,
} from '../../../../common/enumerations'
import type { AssetPreview, Game, GameAsset } from '../../../../common/records'

export type AssetSource = 'IGDB' | 'LAUNCH_BOX' | 'STEAM' | 'RA'

/** A picture or film that another catalogue has of a game. */
export interface SourceAssetItem {
  /** Unique among the items of one source. */
  key: string
  title: string
  subtitle?: string | null
  source: AssetSource
  assetType: string
  sourceUrl: string
  thumbUrl: string
  width?: number | null
  height?: number | null
  /** The game does not have it yet. */
  isNew: boolean
  isVideo: boolean
  videoUrl?: string | null
  /** Sent back as it came when this one is taken over. */
  payload: Partial<AssetPreview>
}

type Previewed = Partial<AssetsPreview> | null | undefined

const itemOf = (
  source: AssetSource,
  { assetType, sourceUrl, thumbUrl, isNew }: AssetPreview,
  fields: Pick<SourceAssetItem, 'key' | 'title' | 'payload'> & Partial<SourceAssetItem>,
): SourceAssetItem => ({ source, assetType, sourceUrl, thumbUrl, isNew, isVideo: false, ...fields })

export const igdbPreviewItems = (preview: Partial<IgdbAssetsPreview> | null | undefined): SourceAssetItem[] =>
  [preview?.videos, preview?.cover, preview?.artworks, preview?.screenshots]
    .flatMap((assets) => assets ?? [])
    .map((asset, index) => {
      const { assetType, sourceUrl, videoId, assetTypeName } = asset
      return itemOf('IGDB', asset, {
        key: `igdb-${assetType}-${sourceUrl}-${index}`,
        title: assetTypeName || assetType,
        isVideo: assetType === 'video',
        payload: { assetType, sourceUrl, videoId, assetTypeName },
      })
    })

export const launchBoxPreviewItems = (preview: Previewed): SourceAssetItem[] =>
  (preview?.assets ?? []).map((asset, index) => {
    const { imageTypeName, assetType, regionName, imageFileName, fullGameImageFileName, sourceUrl } = asset
    return itemOf('LAUNCH_BOX', asset, {
      key: `launchbox-${imageFileName}-${index}`,
      title: imageTypeName || assetType,
      subtitle: regionName,
      width: asset.width,
      height: asset.height,
      payload: { imageTypeName, assetType, regionName, imageFileName, fullGameImageFileName, sourceUrl },
    })
  })

export const steamPreviewItems = (preview: Previewed): SourceAssetItem[] =>
  (preview?.assets ?? []).map((asset, index) => {
    const { assetType, assetTypeName, sourceUrl, videoUrl, title } = asset
    return itemOf('STEAM', asset, {
      key: `steam-${assetType}-${sourceUrl}-${index}`,
      title: assetTypeName || assetType,
      subtitle: title,
      width: asset.width,
      height: asset.height,
      isVideo: assetType === 'video',
      videoUrl,
      payload: { assetType, sourceUrl, videoUrl, title },
    })
  })

export const raPreviewItems = (preview: Previewed): SourceAssetItem[] =>
  (preview?.assets ?? []).map((asset, index) => {
    const { sourceAssetType, sourceUrl, label, assetType } = asset
    return itemOf('RA', asset, {
      key: `ra-${sourceAssetType}-${index}`,
      title: label || assetType,
      payload: { sourceAssetType, sourceUrl },
    })
  })

const isAssetType = (type: string): type is AssetType => Object.hasOwn(AssetType, type)

/** An item in the shape of the game's own assets, for tiles and carousel. */
export const sourceItemToAsset = (item: SourceAssetItem, game: Game): GameAsset => ({
  id: item.key,
  gameId: game.id,
  userId: null,
  pageId: null,
  type: item.isVideo ? AssetType.VIDEO_TRAILER : isAssetType(item.assetType) ? item.assetType : AssetType.OTHER,
  systemCode: game.systemCode ?? SystemCodeType.PC,
  region: RegionType.UNKNOWN,
  gameTitle: game.title,
  primary: false,
  enabled: true,
  url: (item.isVideo && item.videoUrl) || item.sourceUrl || item.thumbUrl,
  urlThumb: item.thumbUrl || item.sourceUrl || null,
  fileOrg: item.subtitle ? `${item.title} · ${item.subtitle}` : item.title,
  width: item.width ?? null,
  height: item.height ?? null,
  ratio: null,
  fps: null,
  label: '',
  size: 0,
  bitrate: null,
  duration: null,
  mime: AssetMimeType.OTHER,
  // Says where the picture would come from, which is more than the types of stored assets tell.
  sourceType: item.source as AssetSourceType,
  sourceAssetType: item.assetType,
  sourceUrl: item.sourceUrl || null,
  createdAt: new Date().toISOString(),
})
