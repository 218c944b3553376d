import { AssetType } from '../../common/enumerations'
import type { Game } from '../../common/records'
import { assetFullUrl } from '../library/cards/GameAssetSelect'

/** The picture that stands to the left of the game. */
export function bezelArtUrl(game: Game | null): string | null {
  const bezels = game?.assets?.filter(({ type }) => type === AssetType.BEZEL_LEFT) ?? []
  return assetFullUrl(bezels.find(({ primary }) => primary) ?? bezels[0]) ?? (game?.urlBezelLeft || null)
}
