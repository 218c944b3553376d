import { AssetType, SystemCodeType } from '../../common/enumerations'
import type { Game, UserGame } from '../../common/records'
import {
  assetThumbUrl,
  gameBackgroundUrl,
  gameLogoUrl,
  pickLandscapeAsset,
  userGameBackgroundUrl,
  userGameLogoUrl,
} from './GameAssetSelect'

export interface HeroBanner {
  picture: string
  /** Stands over the picture. */
  logo?: string
  /** The top of a picture says more than its middle, except on screenshots. */
  align: 'top' | 'center'
}

type Url = string | null | undefined

const firstUsableUrl = (...urls: Url[]): string | undefined => urls.find((url) => url?.trim()) ?? undefined

const logoOver = (logo: Url, picture: Url, align: HeroBanner['align']): HeroBanner | null =>
  logo && picture ? { logo, picture, align } : null

const alone = (picture: Url): HeroBanner | null => (picture ? { picture, align: 'top' } : null)

/** What stands above the play button; null for a game without any picture. */
export function heroBannerPick(game: Game, userGame: UserGame | null): HeroBanner | null {
  const asset = (...types: AssetType[]) => assetThumbUrl(pickLandscapeAsset(game.assets, types))
  const logo = userGame ? userGameLogoUrl(userGame) : gameLogoUrl(game)
  const title = firstUsableUrl(game.urlTitle, asset(AssetType.SCREENSHOT_GAME_TITLE))
  const screenshot = firstUsableUrl(game.urlScreenshot, asset(AssetType.SCREENSHOT_GAMEPLAY))
  const header = firstUsableUrl(game.urlHeader, asset(AssetType.HEADER))
  const background = firstUsableUrl(
    userGame ? userGameBackgroundUrl(userGame) : gameBackgroundUrl(game),
    game.urlBackground,
    asset(AssetType.BACKGROUND, AssetType.BACKGROUND_FANART),
  )
  const heroOfCatalog = firstUsableUrl(game.urlHero, asset(AssetType.HERO))
  const hero = userGame ? firstUsableUrl(background, heroOfCatalog) : firstUsableUrl(heroOfCatalog, background)
  const any = firstUsableUrl(heroOfCatalog, background, title, screenshot, header, logo)

  const logoOverHero = logoOver(logo, hero, 'top')
  if (game.systemCode === SystemCodeType.GENESIS)
    return logoOverHero ?? logoOver(logo, screenshot, 'center') ?? logoOver(logo, title, 'center') ?? alone(logo)
  if (game.systemCode === SystemCodeType.PC) return logoOverHero ?? alone(header) ?? alone(any)
  return logoOverHero ?? alone(any)
}
