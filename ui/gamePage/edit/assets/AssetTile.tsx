/*
 * Draws a picture or film of a game as a tile: the art, a name, and a line with source and size.
 * `AssetTile` settles on an address, by default through `assetImageUrl`, and `AssetTileImage`
 * draws it or falls back to a placeholder. The helpers for name and address are exported, so other
 * views can name and picture an asset the same way.
 */
import { Play } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { AssetType } from '../../../../common/enumerations'
import type { GameAsset } from '../../../../common/records'
import { getYouTubeThumbnail } from '../../../game/media/videoSite'
import { NoPreviewPlaceholder } from '../../../kit/covers/NoPreviewPlaceholder'
import './assets.css'

const isAddress = (text: string) => /^https?:\/\//i.test(text)

/** What an asset is called. Addresses are no names. */
export const assetTileName = ({ fileOrg, gameTitle, type }: GameAsset, label?: string | null): string =>
  [label, fileOrg, gameTitle].find((name) => name && !isAddress(name)) ?? type

/**
 * A thumbnail wins for every type. Without one, a picture uses its own address, while a trailer
 * needs a YouTube still made from its address, as the page of a film cannot be drawn as an image.
 */
export function assetImageUrl({ type, url, urlThumb }: GameAsset): string | null {
  if (urlThumb) return urlThumb
  if (type !== AssetType.VIDEO_TRAILER) return url || null
  return getYouTubeThumbnail(url ?? '') ?? null
}

interface AssetTileProps {
  asset: GameAsset
  width?: CSSProperties['width']
  height?: CSSProperties['height']
  /** In place of the asset's own picture; null for none. */
  imageUrl?: string | null
  label?: string | null
  onClick?: (asset: GameAsset) => void
}

/** A picture or film of a game, with its name and where it comes from. */
export function AssetTile({ asset, width = 210, height = 158, imageUrl, label, onClick }: AssetTileProps) {
  const name = assetTileName(asset, label)
  const size = asset.width && asset.height ? `${asset.width}x${asset.height}` : null
  // Missing parts drop out together with the dot: `USER` with 4 by 3 gives `USER · 4x3`, without a
  // size just `USER`. If both are missing, a no-break space below keeps the line from collapsing.
  const source = [asset.sourceType, size].filter(Boolean).join(' · ')
  const Tile = onClick ? 'button' : 'div'
  return (
    <Tile
      {...(onClick && { type: 'button', onClick: () => onClick(asset) })}
      className="asset-tile"
      style={{ width, height }}
    >
      <span className="asset-tile-art">
        <AssetTileImage
          asset={asset}
          imageUrl={imageUrl === undefined ? assetImageUrl(asset) : imageUrl}
          label={label}
        />
        {asset.type === AssetType.VIDEO_TRAILER && (
          <span className="asset-tile-play" aria-hidden>
            <Play size={15} className="fill-current" />
          </span>
        )}
      </span>
      <span className="asset-tile-name" title={name}>
        {name}
      </span>
      <span className="asset-tile-source">{source || '\u00a0'}</span>
    </Tile>
  )
}

interface AssetTileImageProps {
  asset: GameAsset
  imageUrl: string | null
  label?: string | null
}

/** The whole picture, over a blurred copy of itself that fills the rest of the frame. */
function AssetTileImage({ asset, imageUrl, label }: AssetTileImageProps) {
  // Holds the address that failed and not a mere flag, so a new `imageUrl` is tried without any
  // reset.
  const [urlFailed, setUrlFailed] = useState<string | null>(null)
  if (!imageUrl || urlFailed === imageUrl) return <NoPreviewPlaceholder aspectRatio="4/3" height="auto" />
  const { width, height } = asset
  // Missing or non-positive sizes count as 4 to 3. 1920 by 1080 gives about 1.78 and is marked
  // wide; 10 by 400 gives 0.025 and is laid out at the floor of 0.1.
  const aspect = width && height && width > 0 && height > 0 ? width / height : 4 / 3
  // Shared by both images, so a failure of either one brings the placeholder for both.
  const picture = { src: imageUrl, draggable: false, loading: 'lazy', onError: () => setUrlFailed(imageUrl) } as const
  return (
    <>
      <img {...picture} alt="" aria-hidden className="asset-tile-blur" />
      <img
        {...picture}
        alt={label || asset.fileOrg || asset.gameTitle || 'Asset'}
        className="asset-tile-picture"
        data-wide={aspect > 1 || undefined}
        style={{ aspectRatio: Math.max(0.1, aspect) }}
      />
    </>
  )
}
