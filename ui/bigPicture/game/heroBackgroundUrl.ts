/*
 * Picks the background address for a game from the player's own choice, the background assets, the
 * hero picture of a PC game and the catalog, in that order.
 */
import { AssetType, SystemCodeType } from '../../../common/enumerations'
import type { Game, UserGame } from '../../../common/records'
import { assetFullUrl } from '../../game/GameAssetSelect'

const BACKGROUNDS: readonly AssetType[] = [AssetType.BACKGROUND, AssetType.BACKGROUND_FANART]

/**
 * Blank text becomes null, so that ?? moves on to the next source.
 */
const trimmed = (url: string | null | undefined) => url?.trim() || null

/** What fills the upper half of the game's page: the player's own choice first. */
export function heroBackgroundUrl(
  game: Pick<Game, 'urlBackground' | 'urlHero' | 'assets' | 'systemCode'>,
  userGame: Pick<UserGame, 'urlBackground'> | null,
): string | null {
  const own = trimmed(userGame?.urlBackground)
  const ofCatalog = trimmed(game.urlBackground)
  // An address equal to the catalog's does not count as a choice, so the assets still go before
  // it.
  if (own && own !== ofCatalog) return own
  const assets = (game.assets ?? []).filter(({ type }) => BACKGROUNDS.includes(type))
  const asset = assetFullUrl(assets.find(({ primary }) => primary) ?? assets[0])
  return asset ?? (game.systemCode === SystemCodeType.PC ? trimmed(game.urlHero) : null) ?? ofCatalog
}
