/*
 * Turns stored games into the records that clients get, with their pictures, trailers, addresses
 * and counts worked out. Callers come in through gamesByIds, or through gameRecords when they hold
 * stored games already. Games not yet in the cache are read together with their stored assets,
 * given drawn ones by assetsOf, shaped by gameRecord and kept. The cache belongs to one store and
 * is replaced as a whole once the revision of games or of assets moves on, so a record must not
 * depend on other kinds of stored data or on the account.
 */
import type { AssetType } from '../../common/enumerations'
import type { Game, GameAsset } from '../../common/records'
import type { Addresses } from '../http/Addresses'
import { screenSizeOf } from '../pictures/screenSizes'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { trailerOf } from '../trailers/trailers'

/**
 * The part of a call that records are made from; a whole ServiceCall can be passed as it is.
 */
export interface GameContext {
  store: Store
  addresses: Addresses
}

/**
 * Used where a game has no number of its own. The title screen is included, so 3 means one title
 * screen and two pictures of play.
 */
const SCREENSHOTS = 3

interface DrawnAsset {
  type: AssetType
  label: string
  path: (id: string) => string
  width: number
  height: number
}

/**
 * The order matters twice: an asset's id ends in its place in the list, and the screenshots are
 * numbered on after these.
 */
const drawnAssets: DrawnAsset[] = [
  { type: 'FRONT_COVER_PORTRAIT', label: 'Cover', path: (id) => `/media/cover/${id}.svg`, width: 600, height: 800 },
  { type: 'LOGO', label: 'Logo', path: (id) => `/media/logo/${id}.svg`, width: 800, height: 300 },
  { type: 'BACKGROUND', label: 'Background', path: (id) => `/media/background/${id}.svg`, width: 1920, height: 1080 },
]

function screenshotsOf(game: StoredGame): DrawnAsset[] {
  const [width, height] = screenSizeOf(game)
  // Picture 0 is the title screen and the others show play: 3 gives "Title screen", "Screenshot 1"
  // and "Screenshot 2". A stored 0 gives no pictures, as only a missing number falls back to the
  // default.
  return Array.from({ length: game.screenshots ?? SCREENSHOTS }, (_, index) => ({
    type: index ? 'SCREENSHOT_GAMEPLAY' : 'SCREENSHOT_GAME_TITLE',
    label: index ? `Screenshot ${index}` : 'Title screen',
    // The number in the path is what gameRecord relies on when it names picture 0 as the title and
    // picture 1 as the screenshot.
    path: (id) => `/media/screenshot/${id}.${index}.svg`,
    width,
    height,
  }))
}

/**
 * Decides what enters filteredAssets. Covers, logos and backgrounds stay out; the order here has
 * no effect on the result.
 */
const STRIP_TYPES: AssetType[] = ['VIDEO_TRAILER', 'SCREENSHOT_GAME_TITLE', 'SCREENSHOT_GAMEPLAY', 'ARTWORK']

type AssetRest = Pick<GameAsset, 'type' | 'label' | 'url' | 'urlThumb' | 'mime' | 'primary'>

/** Every game has pictures that are drawn from its title, and most a trailer; stored assets come on top of them. */
function assetsOf(game: StoredGame, stored: GameAsset[], addresses: Addresses): GameAsset[] {
  // The rest is spread last, so what it holds wins over the defaults above it.
  const asset = (id: string, width: number, height: number, rest: AssetRest): GameAsset => ({
    id: `${game.id}.${id}`,
    gameId: game.id,
    pageId: null,
    gameTitle: game.title,
    systemCode: game.systemCode,
    region: 'W',
    userId: null,
    enabled: true,
    fileOrg: `${rest.label}.${rest.type === 'VIDEO_TRAILER' ? 'mp4' : 'svg'}`,
    width,
    height,
    ratio: width / height,
    size: 0,
    fps: null,
    bitrate: null,
    duration: null,
    sourceType: 'VANTOR',
    sourceAssetType: '',
    sourceUrl: null,
    createdAt: '2024-01-01T00:00:00.000Z',
    ...rest,
  })
  // The index counts after the filter: with a cover the logo's id ends in 1, without one in 0.
  const drawn = [...drawnAssets, ...screenshotsOf(game)]
    .filter(({ type }) => game.hasCover || type !== 'FRONT_COVER_PORTRAIT')
    .map(({ type, label, path, width, height }, index) => {
      const url = addresses.media(path(game.id))
      return asset(String(index), width, height, {
        type,
        label,
        url,
        urlThumb: url,
        mime: 'image/svg+xml',
        primary: true,
      })
    })
  const trailer = trailerOf(game)
  if (trailer) {
    const urls = { url: addresses.media(trailer.url), urlThumb: addresses.media(trailer.urlThumb) }
    // The addresses come after the trailer's own fields, so they replace its bare paths.
    drawn.push(asset('trailer', 854, 480, { ...trailer, ...urls, type: 'VIDEO_TRAILER', label: 'Trailer' }))
  }
  const added = stored.map((asset) => ({
    ...asset,
    url: addresses.media(asset.url),
    urlThumb: addresses.media(asset.urlThumb),
    sourceUrl: addresses.media(asset.sourceUrl),
  }))
  // Stored assets must come first, because gameRecord takes the first enabled one of a type: a
  // stored cover beats the drawn one, and a disabled one lets the drawn one through.
  return [...added, ...drawn]
}

export function gameRecord(game: StoredGame, assets: GameAsset[], { addresses }: GameContext): Game {
  const { id } = game
  const media = (kind: string, name = `${id}.svg`) => addresses.media(`/media/${kind}/${name}`)
  // Without a cover this is null, so the cover addresses stay null unless a stored asset supplies
  // one.
  const cover = game.hasCover ? media('cover') : null
  const ofType = (type: AssetType) => assets.find((asset) => asset.type === type && asset.enabled)?.url
  // The prefix takes in title screens too: three drawn pictures and one stored screenshot count as
  // 4.
  const screenshots = assets.filter((asset) => asset.type.startsWith('SCREENSHOT') && asset.enabled)
  const trailers = assets.filter((asset) => asset.type === 'VIDEO_TRAILER' && asset.enabled)
  return {
    id,
    title: game.title,
    titleSort: game.titleSort,
    systemCode: game.systemCode,
    year: game.year,
    rating: game.rating,
    description: game.description,
    releaseType: game.releaseType as Game['releaseType'],
    hasResearch: !!game.research,
    hasRetroachievements: game.idRa !== null,
    inputProfile: game.inputProfile as Game['inputProfile'],
    idRa: game.idRa,
    matchRa: game.idRa === null ? null : { raGameId: game.idRa, title: game.title },
    idIgdb: game.idIgdb,
    idLaunchBox: game.idLaunchBox,
    idSteam: game.idSteam,
    ...(game.region && { rom: { region: game.region as 'US' } }),
    ...(game.regionVersions && { versions: game.regionVersions.map((region) => ({ region: region as 'US' })) }),
    assets,
    filteredAssets: assets.filter((asset) => asset.enabled && STRIP_TYPES.includes(asset.type)),
    numVideoTrailers: trailers.length,
    numScreenshots: screenshots.length || SCREENSHOTS,
    urlFrontCoverPortrait: ofType('FRONT_COVER_PORTRAIT') ?? cover,
    urlFrontCover: ofType('FRONT_COVER') ?? cover,
    urlFrontCoverBgPortrait: null,
    urlFrontCoverBg: null,
    urlScreenshot: media('screenshot', `${id}.1.svg`),
    urlTitle: media('screenshot', `${id}.0.svg`),
    urlLogo: ofType('LOGO') ?? media('logo'),
    urlHeader: ofType('HEADER') ?? media('background'),
    urlBackground: ofType('BACKGROUND') ?? media('background'),
    urlHero: ofType('HERO') ?? media('background'),
    urlTrailer: trailers[0]?.url ?? null,
    urlBezelLeft: ofType('BEZEL_LEFT') ?? null,
    numDevelopers: game.developers.length,
    gameDevelopers: game.developers.map((name) => ({ developer: { name } })),
    numPublishers: game.publishers.length,
    gamePublishers: game.publishers.map((name) => ({ publisher: { name } })),
    gameComposers: game.composers.map((name) => ({ composer: { name } })),
    tags: game.genreName ? [{ id: `genre-${game.genreSlug}`, type: 'GENRE', name: game.genreName }] : [],
    collections: game.collections,
  }
}

interface GameCache {
  revision: string
  games: Map<string, Game>
}

/** The records of each running service. Making them took most of the time of long lists. */
const caches = new WeakMap<Store, GameCache>()

function gameCacheGet(store: Store): Map<string, Game> {
  // Both revisions are in the key because a record holds data of both kinds. The space keeps pairs
  // apart: 1 and 12 would otherwise read the same as 11 and 2.
  const revision = `${store.revision('game')} ${store.revision('gameAsset')}`
  const known = caches.get(store)
  if (known?.revision === revision) return known.games
  // A new map is set instead of emptying the old one, and it starts empty: records are made again
  // only when they are asked for.
  const games = new Map<string, Game>()
  caches.set(store, { revision, games })
  return games
}

/**
 * The records of many games by id, in the order of the ids. `isBrief` leaves the asset lists empty: whole libraries are
 * sent that way. The records are shared between calls and must not be changed.
 */
export function gamesByIds(context: GameContext, ids: Iterable<string>, isBrief = false): Map<string, Game> {
  const { store, addresses } = context
  const cache = gameCacheGet(store)
  const unique = [...new Set(ids)]
  // Only ids without a record reach the store, in one query for the assets and one for the games.
  // Ids without a game are not remembered and are looked up again next time.
  const missing = unique.filter((id) => !cache.has(id))
  if (missing.length) {
    // Assets are grouped by game first, so that each game finds its own without a query.
    const stored = new Map<string, GameAsset[]>()
    for (const asset of store.find('gameAsset', { gameId: missing }))
      stored.set(asset.gameId, [...(stored.get(asset.gameId) ?? []), asset])
    for (const game of store.find('game', { id: missing }))
      cache.set(game.id, gameRecord(game, assetsOf(game, stored.get(game.id) ?? [], addresses), context))
  }
  // Built from the ids, not from the query's rows, so the asked order holds. A repeated id appears
  // once and an unknown one is absent.
  return new Map(
    unique.flatMap((id) => {
      const game = cache.get(id)
      // The brief form is a copy, so the cached record keeps its assets for later full requests.
      return game ? [[id, isBrief ? { ...game, assets: [], filteredAssets: [] } : game]] : []
    }),
  )
}

/** The records of stored games, in their order. */
export function gameRecords(context: GameContext, games: StoredGame[]): Game[] {
  // Only the ids of the given games count; the contents come from the store or the cache. A game
  // given twice comes back twice, as the same record object.
  const records = gamesByIds(
    context,
    games.map((game) => game.id),
  )
  return games.flatMap((game) => records.get(game.id) ?? [])
}
