import { AssetType } from '../../../common/enumerations'
import type { Game, GameAsset } from '../../../common/records'
import { assetFullUrl } from '../../game/GameAssetSelect'
import { SCENES } from '../../game/media/mediaSlides'

const SCREENSHOTS_LIMIT = 4

/** Scenes of the game before its title screen, and of each the main one first. */
export function previewScreenshotUrls({ assets, urlScreenshot }: Game): string[] {
  const rank = ({ type, primary }: GameAsset) => SCENES.indexOf(type) * 2 + (primary ? 0 : 1)
  const shots = (assets ?? []).filter(({ type }) => SCENES.includes(type)).sort((a, b) => rank(a) - rank(b))
  const urls = [...shots.map(assetFullUrl), urlScreenshot].filter((url): url is string => Boolean(url))
  return [...new Set(urls)].slice(0, SCREENSHOTS_LIMIT)
}

export type PreviewTrailer = Pick<GameAsset, 'type' | 'url' | 'urlThumb' | 'gameTitle'>

export function previewTrailerAsset({ assets, urlTrailer, urlScreenshot, title }: Game): PreviewTrailer | null {
  const trailer = assets?.find(({ type }) => type === AssetType.VIDEO_TRAILER)
  if (trailer?.url || trailer?.urlThumb) return trailer
  return urlTrailer
    ? { type: AssetType.VIDEO_TRAILER, url: urlTrailer, urlThumb: urlScreenshot, gameTitle: title }
    : null
}
