// Which of a game's pictures stands for it, on every kind of surface: one game shows the same picture everywhere.
import { AssetType, SystemCodeType } from '../../common/enumerations'
import type { Game, GameAsset, UserGame } from '../../common/records'

type MaybeUrl = string | null
type Missing = null | undefined

const firstGiven = (...urls: (string | Missing)[]): MaybeUrl => urls.find(Boolean) ?? null

const trimmed = (url: string | Missing): string => url?.trim() ?? ''

const once = (urls: string[]): string[] => [...new Set(urls)]

export const assetThumbUrl = (asset: GameAsset | Missing): MaybeUrl => firstGiven(asset?.urlThumb, asset?.url)

export const assetFullUrl = (asset: GameAsset | Missing): MaybeUrl => firstGiven(asset?.url, asset?.urlThumb)

/** An asset of unknown size counts as landscape. */
const isLandscape = ({ width, height }: GameAsset) => !width || !height || width >= height

const primaryOrFirst = (assets: GameAsset[]): GameAsset | null =>
  assets.find(({ primary }) => primary) ?? assets[0] ?? null

/** The main landscape asset of these types. */
export function pickLandscapeAsset(
  assets: readonly GameAsset[] | Missing,
  types: AssetType | readonly AssetType[],
): GameAsset | null {
  const wanted = [types].flat()
  return primaryOrFirst((assets ?? []).filter((asset) => wanted.includes(asset.type) && isLandscape(asset)))
}

/** The main asset of this type, whatever its shape. */
export const pickAsset = (assets: readonly GameAsset[] | Missing, wanted: AssetType): GameAsset | null =>
  primaryOrFirst((assets ?? []).filter(({ type }) => type === wanted))

export const pickLogoAsset = (assets: readonly GameAsset[] | Missing) => pickAsset(assets, AssetType.LOGO)

const BACKGROUNDS = [AssetType.BACKGROUND, AssetType.BACKGROUND_FANART]

const HERO_TYPES = [
  AssetType.HERO,
  BACKGROUNDS,
  AssetType.SCREENSHOT_GAME_TITLE,
  AssetType.SCREENSHOT_GAMEPLAY,
  AssetType.HEADER,
]

const BANNER_TYPES = [
  AssetType.HERO,
  BACKGROUNDS,
  AssetType.FRONT_COVER_BG,
  AssetType.FRONT_COVER,
  AssetType.SCREENSHOT_GAME_TITLE,
  AssetType.SCREENSHOT_GAMEPLAY,
  AssetType.HEADER,
]

function pickLandscapeInOrder(assets: readonly GameAsset[] | Missing, order: (AssetType | AssetType[])[]) {
  for (const types of order) {
    const asset = pickLandscapeAsset(assets, types)
    if (asset) return asset
  }
  return null
}

export const pickHeroAsset = (assets: readonly GameAsset[] | Missing) => pickLandscapeInOrder(assets, HERO_TYPES)

const pickBannerAsset = (game: Game) => pickLandscapeInOrder(game.assets, BANNER_TYPES)

const COVER_TYPES = [AssetType.FRONT_COVER, AssetType.FRONT_COVER_FANART, AssetType.FRONT_COVER_RECONSTRUCTED]

/** The cover asset counts also without an address: the next assets in the order are no covers. */
function coverAsset({ assets, systemCode }: Game): GameAsset | undefined {
  for (const type of COVER_TYPES) {
    const asset = assets?.find((asset) => asset.type === type)
    if (asset) return asset
  }
  if (systemCode !== SystemCodeType.PC) return undefined
  return assets?.find(({ type, sourceAssetType }) => type === AssetType.ARTWORK && sourceAssetType === 'library')
}

const pictureInstead = ({ urlScreenshot, urlTitle, urlLogo }: Game) => firstGiven(urlScreenshot, urlTitle, urlLogo)

/** Of the addresses in the game's own record, the one that shows most of the game. */
export const gamePictureUrl = (game: Game | Missing): MaybeUrl =>
  game ? firstGiven(game.urlFrontCoverPortrait, game.urlFrontCover, game.urlFrontCoverBg, pictureInstead(game)) : null

/** For cards, which need no more than a thumbnail. */
export function gameCoverUrl(game: Game | Missing): MaybeUrl {
  if (!game) return null
  const cover = firstGiven(game.urlFrontCoverPortrait, game.urlFrontCover)
  if (cover) return cover
  const asset = coverAsset(game)
  return asset ? assetThumbUrl(asset) : pictureInstead(game)
}

/** For large surfaces: in full size where there is one. */
export function gamePortraitCoverUrl(game: Game | Missing): MaybeUrl {
  if (!game) return null
  const portrait = firstGiven(game.urlFrontCoverPortrait, game.urlFrontCoverBgPortrait)
  if (portrait) return portrait
  const portraitAsset = pickAsset(game.assets, AssetType.FRONT_COVER_PORTRAIT)
  if (portraitAsset) return assetFullUrl(portraitAsset)
  if (game.urlFrontCover) return game.urlFrontCover
  const asset = coverAsset(game)
  return asset ? assetFullUrl(asset) : pictureInstead(game)
}

/** What the player chose, unless it is what the catalogue shows anyway. */
function ownChoice(own: string | Missing, catalog: string | Missing): MaybeUrl {
  const url = trimmed(own)
  return url && url !== trimmed(catalog) ? url : null
}

type GamePictures = Partial<Pick<UserGame, 'urlFrontCoverPortrait' | 'urlBackground' | 'urlLogo'>> & {
  game?: Game | null
}

export function userGameCoverUrl(userGame: GamePictures | Missing): MaybeUrl {
  if (!userGame?.game) return null
  const { game, urlFrontCoverPortrait } = userGame
  return ownChoice(urlFrontCoverPortrait, game.urlFrontCoverPortrait) ?? gameCoverUrl(game)
}

export const gameBackgroundUrl = (game: Game | Missing): MaybeUrl =>
  assetThumbUrl(game?.assets?.find(({ type, primary }) => type === AssetType.BACKGROUND && primary))

export const userGameBackgroundUrl = (userGame: GamePictures | Missing): MaybeUrl =>
  userGame?.game ? trimmed(userGame.urlBackground) || gameBackgroundUrl(userGame.game) : null

export const gameLogoUrl = (game: Game | Missing): MaybeUrl =>
  firstGiven(assetThumbUrl(pickLogoAsset(game?.assets)), game?.urlLogo)

export function userGameLogoUrl(userGame: GamePictures | Missing): MaybeUrl {
  if (!userGame?.game) return null
  return ownChoice(userGame.urlLogo, userGame.game.urlLogo) ?? gameLogoUrl(userGame.game)
}

function bannerFieldUrls(game: Game): string[] {
  const { urlHero, urlBackground, urlFrontCoverBg, urlFrontCover, urlTitle, urlScreenshot, urlHeader } = game
  const urls = [urlHero, urlBackground, urlFrontCoverBg, urlFrontCover, urlTitle, urlScreenshot, urlHeader]
  return once(urls.map(trimmed).filter(Boolean))
}

/** The service stores the full-size picture beside the thumbnail, as JPEG or PNG, without naming the type. */
function fullSizeVariants(url: string): string[] {
  const [address = '', query] = url.replace('/thumb/', '/').split('?')
  const path = address.replace(/\.[^./]*$/, '')
  const end = query === undefined ? '' : `?${query}`
  return once([`${path}.jpg${end}`, `${path}.png${end}`, url])
}

/** Wide pictures of the game, to be tried one after the other. */
export function gameBannerCandidates(game: Game | Missing): string[] {
  if (!game) return []
  const asset = pickBannerAsset(game)
  const assetUrl = trimmed(asset?.url) || trimmed(asset?.urlThumb)
  if (assetUrl) return [assetUrl]
  const [first, ...others] = bannerFieldUrls(game)
  return first ? once([...fullSizeVariants(first), ...others]) : []
}

export const gameBannerUrl = (game: Game | Missing): MaybeUrl => gameBannerCandidates(game)[0] ?? null

/** The logo to lay over the banner; none over a title screen, which shows the title itself. */
export function bannerOverlayLogoUrl(userGame: GamePictures | Missing): MaybeUrl {
  if (!userGame?.game) return null
  const { game } = userGame
  const asset = pickBannerAsset(game)
  const isTitleScreen = asset
    ? asset.type === AssetType.SCREENSHOT_GAME_TITLE
    : Boolean(trimmed(game.urlTitle)) && bannerFieldUrls(game)[0] === trimmed(game.urlTitle)
  return isTitleScreen ? null : userGameLogoUrl(userGame)
}

/** An address that the browser does not take from its cache once the version has changed. */
export function withCacheBust(url: string | Missing, version: string | number | Missing): string {
  const text = trimmed(url)
  if (!text || !version || text.startsWith('data:')) return text
  if (!URL.canParse(text)) return `${text}${text.includes('?') ? '&' : '?'}_v=${version}`
  const address = new URL(text)
  address.searchParams.set('_v', String(version))
  return address.href
}
