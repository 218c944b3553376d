import { AssetType } from '../../common/enumerations'
import type { Game } from '../../common/records'
import { assetFullUrl, pickAsset } from '../game/GameAssetSelect'

/** The picture that stands to the left of the game. */
export const bezelArtUrl = (game: Game | null): string | null =>
  assetFullUrl(pickAsset(game?.assets, AssetType.BEZEL_LEFT)) ?? (game?.urlBezelLeft || null)
