import { AssetType } from '../../common/enumerations'
import type { Game } from '../../common/records'
import { assetFullUrl, pickAsset } from '../game/GameAssetSelect'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'

/** The picture that stands to the left of the game, which is often upright. */
export const bezelArtUrl = (game: Game | null): string | null =>
  assetFullUrl(pickAsset(game?.assets, AssetType.BEZEL_LEFT)) ?? (game?.urlBezelLeft || null)

/** The given address, or else the current game's own picture. */
export const useBezelArtUrl = (given?: string | null): string | null => {
  const art = useGameDetailsStore(({ game }) => bezelArtUrl(game))
  return given || art
}
