import { AssetType } from '../../../common/enumerations'
import type { GameAsset } from '../../../common/records'
import { dropLoneSecondaryTrailer, isStreamUrl, isVideoSiteUrl } from '../../state/gameDetails/trailerPrefetch'
import { getYouTubeThumbnail } from './videoSite'

export type SlideKind = 'file' | 'stream' | 'videoSite' | 'image'

/** Which component can show an asset. */
export function slideKindOf({ type, url }: Pick<GameAsset, 'type' | 'url'>): SlideKind {
  if (type !== AssetType.VIDEO_TRAILER) return 'image'
  if (isVideoSiteUrl(url)) return 'videoSite'
  return isStreamUrl(url) ? 'stream' : 'file'
}

/** The small picture of a slide. A trailer may have none, and its own address is no picture. */
export const slideThumbUrl = ({ type, url, urlThumb }: GameAsset): string | undefined =>
  urlThumb || (type === AssetType.VIDEO_TRAILER ? getYouTubeThumbnail(url) : url)

/** The game as it is played, then its title screen. */
export const SCENES: readonly AssetType[] = [AssetType.SCREENSHOT_GAMEPLAY, AssetType.SCREENSHOT_GAME_TITLE]
/** In this order, for a game without trailer and screenshots. */
const INSTEAD = [AssetType.HERO, AssetType.BACKGROUND, AssetType.HEADER, AssetType.FRONT_COVER]

/** What the player sees of a game: trailers, then scenes of it, else its artwork. */
export function slidesChoose(assets: readonly GameAsset[]): readonly GameAsset[] {
  const shown = dropLoneSecondaryTrailer(assets)
  const slides = [
    ...shown.filter(({ type }) => type === AssetType.VIDEO_TRAILER),
    ...shown.filter(({ type }) => SCENES.includes(type)),
  ]
  return slides.length > 0 ? slides : INSTEAD.flatMap((wanted) => shown.filter(({ type }) => type === wanted))
}
