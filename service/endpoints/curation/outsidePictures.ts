/*
 * Holds a fixed list of pictures and films per outside catalogue, and turns it into offers,
 * previews and stored assets for one game. The lists are templates: picturesOffered fills in the
 * game id and screen size and marks what the game lacks. previewRecord shapes an offer for the
 * caller, and picturesImport stores it. The path ties these together, since it is saved as
 * sourceUrl and compared on the next offer.
 */
import type { AssetSourceType, AssetType, RegionType } from '../../../common/enumerations'
import type { AssetPreview, GameAsset } from '../../../common/records'
import type { Addresses } from '../../http/Addresses'
import { screenSizeOf } from '../../pictures/screenSizes'
import { idNew } from '../../store/ids'
import type { StoredGame } from '../../store/recordKinds'
import type { Store } from '../../store/Store'
import { videoAddress, videoThumbPath } from '../../trailers/trailers'

/**
 * LaunchBox is spelled LAUNCH_BOX here but LAUNCHBOX as a link source, so only IGDB and STEAM can
 * be passed from one to the other.
 */
export type OutsideSource = 'IGDB' | 'LAUNCH_BOX' | 'STEAM' | 'RA'

/** A picture or film that another catalogue has of a game. */
interface OutsidePicture {
  type: AssetType
  name: string
  /** Drawn by this service, or an address of the video site. */
  path: string
  /**
   * Left out for screenshots, whose size comes from the game's screen, and for films, which are
   * stored without one.
   */
  width?: number
  height?: number
  region?: RegionType
  /**
   * Its presence is what marks a film in previewRecord and picturesImport.
   */
  videoId?: string
}

/**
 * The {game} in the path is replaced by picturesOffered; the number tells apart pictures of the
 * same media folder.
 */
const cover = (type: AssetType, name: string, number: number, region?: RegionType) => ({
  type,
  name,
  region,
  width: 600,
  height: 800,
  path: `/media/artwork/{game}.${number}.svg`,
})
const wide = (type: AssetType, name: string, number: number) => ({
  type,
  name,
  width: 1920,
  height: 1080,
  path: `/media/scenery/{game}.${number}.svg`,
})
const screenshot = (name: string, number: number, type: AssetType = 'SCREENSHOT_GAMEPLAY') => ({
  type,
  name,
  path: `/media/screenshot/{game}.${number}.svg`,
})
const logo = (number: number) => ({
  type: 'LOGO' as const,
  name: 'Logo',
  width: 800,
  height: 300,
  path: `/media/lettering/{game}.${number}.svg`,
})

// Films that everybody may show: open movies of the Blender Foundation, on the video site.
const film = (name: string, videoId: string) => ({
  type: 'VIDEO_TRAILER' as const,
  name,
  videoId,
  path: videoAddress(videoId),
})

/**
 * Numbers must not repeat within a media folder, across sources too. Two entries with one path
 * would count as the same picture, and importing either would make the other look known.
 */
const pictures: Record<OutsideSource, OutsidePicture[]> = {
  IGDB: [
    film('Trailer', 'aqz-KE-bpKQ'),
    film('Gameplay', 'eRsGyueVLvQ'),
    cover('FRONT_COVER_FANART', 'Cover', 1),
    wide('ARTWORK', 'Artwork', 1),
    wide('ARTWORK', 'Concept art', 2),
    screenshot('Screenshot', 11),
    screenshot('Screenshot', 12),
    screenshot('Screenshot', 13),
  ],
  LAUNCH_BOX: [
    cover('FRONT_COVER_RECONSTRUCTED', 'Box - Front - Reconstructed', 2, 'US'),
    cover('FLYER_FRONT', 'Advertisement Flyer - Front', 3, 'US'),
    cover('BACK_COVER_FANART', 'Fanart - Box - Back', 4, 'EU'),
    wide('BACKGROUND_FANART', 'Fanart - Background', 3),
    logo(1),
    screenshot('Screenshot - Gameplay', 21),
    screenshot('Screenshot - Gameplay', 22),
  ],
  STEAM: [
    cover('ARTWORK', 'Library capsule', 5),
    wide('ARTWORK', 'Library hero', 4),
    screenshot('Screenshot', 31),
    screenshot('Screenshot', 32),
    screenshot('Screenshot', 33),
    film('Launch trailer', 'R6MlUcmOul8'),
  ],
  RA: [
    cover('OTHER', 'Box art', 6),
    screenshot('Title screen', 41, 'SCREENSHOT_GAME_TITLE'),
    screenshot('In game', 42),
  ],
}

/**
 * Written to imported pictures as sourceType. Films do not use it and get YOUTUBE whatever their
 * source.
 */
const assetSources: Record<OutsideSource, AssetSourceType> = {
  IGDB: 'VANTOR',
  LAUNCH_BOX: 'LAUNCH_BOX',
  STEAM: 'STEAM',
  RA: 'RA',
}

/**
 * Only null means unlinked; an empty string or 0 would count as a link.
 */
export const isLinked: Record<OutsideSource, (game: StoredGame) => boolean> = {
  IGDB: (game) => game.idIgdb !== null,
  LAUNCH_BOX: (game) => game.idLaunchBox !== null,
  STEAM: (game) => game.idSteam !== null,
  RA: (game) => game.idRa !== null,
}

export interface OfferedPicture extends OutsidePicture {
  isNew: boolean
}

/** What the other catalogue has of the game; nothing before the two are linked. */
export function picturesOffered(store: Store, game: StoredGame, source: OutsideSource): OfferedPicture[] {
  if (!isLinked[source](game)) return []
  // Compares with the sourceUrl that picturesImport writes. Once such an asset is deleted, its
  // picture is offered as new again.
  const known = new Set(store.find('gameAsset', { gameId: game.id }).map((asset) => asset.sourceUrl))
  const [width, height] = screenSizeOf(game)
  return pictures[source].map((picture) => {
    const path = picture.path.replace('{game}', game.id)
    // False for anything but a screenshot, and spreading false adds nothing, so other pictures
    // keep their own size.
    const size = picture.type.startsWith('SCREENSHOT') && { width, height }
    return { ...picture, ...size, path, isNew: !known.has(path) }
  })
}

/**
 * Builds the fields common to all sources, then adds those that callers expect for the given one.
 * Each conditional spread adds nothing when its condition fails, so absent fields are missing
 * rather than null.
 */
export function previewRecord(picture: OfferedPicture, source: OutsideSource, addresses: Addresses): AssetPreview {
  const { type, name, path, videoId, width, height, region } = picture
  const url = addresses.media(path)
  // For "/media/screenshot/g1.41.svg" this is "g1.41.svg". RetroAchievements takes the piece after
  // the first dot, "41", as its asset type, which relies on game ids having no dot.
  const fileName = path.split('/').at(-1)!
  return {
    assetType: videoId ? 'video' : type,
    sourceUrl: url,
    thumbUrl: videoId ? addresses.media(videoThumbPath(videoId)) : url,
    isNew: picture.isNew,
    ...(width && { width, height }),
    ...(source === 'IGDB' && { assetTypeName: name, ...(videoId && { videoId }) }),
    ...(source === 'STEAM' && { assetTypeName: name, title: name, ...(videoId && { videoUrl: url }) }),
    ...(source === 'RA' && { sourceAssetType: fileName.split('.')[1], label: name }),
    ...(source === 'LAUNCH_BOX' && {
      imageTypeName: name,
      regionName: region === 'EU' ? 'Europe' : region === 'US' ? 'North America' : '',
      imageFileName: fileName,
      fullGameImageFileName: fileName,
    }),
  }
}

/** Takes new pictures over and says how many there were. */
export function picturesImport(
  store: Store,
  game: StoredGame,
  source: OutsideSource,
  now: Date,
  isWanted: (picture: OfferedPicture) => boolean = () => true,
): number {
  // Novelty is checked here, so the isWanted of a caller need not look at it.
  const wanted = picturesOffered(store, game, source).filter((picture) => picture.isNew && isWanted(picture))
  // Unlike what players hand in, these records are enabled at once. The ratio is set only when
  // both sides are known: a cover of 600 by 800 gets 0.75, a film gets null.
  for (const { type, name, path, region, videoId, width, height } of wanted)
    store.insert('gameAsset', {
      ...assetCreate(game, now),
      type,
      region: region ?? 'UNKNOWN',
      enabled: true,
      url: path,
      urlThumb: videoId ? videoThumbPath(videoId) : path,
      label: name,
      fileOrg: videoId ? name : `${name}.svg`,
      width: width ?? null,
      height: height ?? null,
      ratio: width && height ? width / height : null,
      mime: videoId ? 'application/octet-stream' : 'image/svg+xml',
      sourceType: videoId ? 'YOUTUBE' : assetSources[source],
      sourceAssetType: name,
      sourceUrl: path,
    })
  return wanted.length
}

/** Makes an asset record of the game: default values, replaced by those given. */
export const assetCreate = (game: StoredGame, now: Date): GameAsset => ({
  id: idNew(),
  gameId: game.id,
  pageId: null,
  gameTitle: game.title,
  systemCode: game.systemCode,
  region: 'UNKNOWN',
  type: 'OTHER',
  userId: null,
  primary: false,
  enabled: false,
  url: '',
  urlThumb: null,
  label: '',
  fileOrg: '',
  width: null,
  height: null,
  ratio: null,
  mime: 'application/octet-stream',
  size: 0,
  fps: null,
  bitrate: null,
  duration: null,
  sourceType: 'USER',
  sourceAssetType: '',
  sourceUrl: null,
  createdAt: now.toISOString(),
})
