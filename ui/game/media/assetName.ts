import { AssetType } from '../../../common/enumerations'

const kindTexts: Partial<Record<AssetType, string>> = {
  [AssetType.SCREENSHOT_GAMEPLAY]: 'screenshot',
  [AssetType.SCREENSHOT_GAME_TITLE]: 'title screen',
  [AssetType.VIDEO_TRAILER]: 'trailer',
}

/** One of several pictures and films in words, such as "screenshot 3". */
export function assetName({ type }: { type?: AssetType | null }, index: number): string {
  const kind = type ? (kindTexts[type] ?? type.toLowerCase().replaceAll('_', ' ')) : 'media'
  return `${kind} ${index + 1}`
}
