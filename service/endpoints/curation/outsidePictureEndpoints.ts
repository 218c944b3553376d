/*
 * Shows what a linked catalogue offers for a game and imports it, whole, by kind or one at a time.
 * Each request works out the offer afresh through picturesOffered, so previews and imports follow
 * the same list and the same idea of what is new. Imports end in picturesImport, which skips what
 * the game has already; repeating a request therefore adds nothing. A game that is not linked gets
 * empty previews and counts of 0.
 */
import type { AssetPreview } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { gameGet } from '../gameEndpoints'
import {
  isLinked,
  type OfferedPicture,
  type OutsideSource,
  picturesImport,
  picturesOffered,
  previewRecord,
} from './outsidePictures'

type GameCall = ServiceCall<'gameId'>

const isVideo = ({ type }: OfferedPicture) => type === 'VIDEO_TRAILER'
const isScreenshot = ({ type }: OfferedPicture) => type.startsWith('SCREENSHOT')
/**
 * Defined as the rest, so each picture falls into exactly one of the three kinds, and a new asset
 * type counts as an image unless its name starts with SCREENSHOT.
 */
const isImage = (picture: OfferedPicture) => !isVideo(picture) && !isScreenshot(picture)

/**
 * Without isWanted, picturesImport falls back on its default and takes all that is new. The result
 * is the number of records created.
 */
const take = (call: GameCall, source: OutsideSource, isWanted?: (picture: OfferedPicture) => boolean) =>
  picturesImport(call.store, gameGet(call, call.params.gameId), source, call.now, isWanted)

/**
 * Works out the offer once and lets callers cut it into groups with assetsOf. The counts cover the
 * whole offer, whatever groups are asked for.
 */
function preview(call: GameCall, source: OutsideSource) {
  const game = gameGet(call, call.params.gameId)
  const offered = picturesOffered(call.store, game, source)
  const assetsOf = (isWanted: (picture: OfferedPicture) => boolean): AssetPreview[] =>
    offered.filter(isWanted).map((picture) => previewRecord(picture, source, call.addresses))
  const countNew = offered.filter((picture) => picture.isNew).length
  return { game, assetsOf, counts: { total: offered.length, new: countNew } }
}

const previewList = (call: GameCall, source: OutsideSource) => {
  const { assetsOf, counts } = preview(call, source)
  return { ...counts, assets: assetsOf(() => true) }
}

/** Imports pictures that the other catalogue offers. Addresses that a caller sends are only compared, never fetched. */
function takeSingle(call: GameCall, source: OutsideSource) {
  const sourceUrl = call.body.textRequired('sourceUrl')
  const game = gameGet(call, call.params.gameId)
  // Previews hand out addresses made by addresses.media, so the path has to go through it too
  // before the two can be equal.
  const isSent = (picture: OfferedPicture) => call.addresses.media(picture.path) === sourceUrl
  // The offer includes pictures that the game already has. Sending one of those again passes this
  // check, imports nothing and still answers success.
  if (!picturesOffered(call.store, game, source).some(isSent))
    return { success: false, message: 'This asset is not offered any more.' }
  picturesImport(call.store, game, source, call.now, isSent)
  return { success: true, message: 'Asset synced.' }
}

function takeAll(call: GameCall, source: OutsideSource) {
  // Has to come before the import, after which nothing would be new and all would count as
  // skipped. With 7 offered and 2 already there, countNew is 5, so 5 are created and 2 skipped.
  const { total, new: countNew } = preview(call, source).counts
  return { numCreated: take(call, source), numSkipped: total - countNew }
}

/**
 * Gives "1 image synced.", "3 images synced." or, for 0, "No new images."
 */
const counted = (count: number, thing: string) =>
  count ? `${count} ${thing}${count === 1 ? '' : 's'} synced.` : `No new ${thing}s.`

export const outsidePictureEndpoints = [
  endpoint('POST /account/games/{gameId}/igdb-media/sync-screenshots', (call) => {
    const count = take(call, 'IGDB', isScreenshot)
    return { message: counted(count, 'screenshot'), count }
  }),

  endpoint('POST /account/games/{gameId}/igdb-media/sync-first-video', (call) => {
    const game = gameGet(call, call.params.gameId)
    // The first film is chosen whether it is new or not. A second call therefore finds the same
    // one and creates 0, rather than moving on to the next film.
    const first = picturesOffered(call.store, game, 'IGDB').find(isVideo)
    return { count: take(call, 'IGDB', (picture) => picture.path === first?.path) }
  }),

  endpoint('POST /account/games/{gameId}/igdb-media/sync-current', (call) => ({
    message: counted(take(call, 'IGDB'), 'asset'),
  })),

  endpoint('POST /account/games/{gameId}/igdb-media/sync-metadata', (call) => {
    const { store } = call
    const game = gameGet(call, call.params.gameId)
    // The IGDB record goes first; Steam is used when the game has no IGDB id or no record is found
    // for it. The last operand turns null and other empty results into undefined.
    const record =
      (game.idIgdb && store.first('outsideGame', { source: 'IGDB', recordId: game.idIgdb })) ||
      (game.idSteam && store.first('outsideGame', { source: 'STEAM', recordId: game.idSteam })) ||
      undefined
    // Only an empty list is filled. A game that names a developer keeps its list even if the
    // record names another, and publishers are judged separately.
    const developers = game.developers.length || !record?.developer ? [] : [record.developer]
    const publishers = game.publishers.length || !record?.publisher ? [] : [record.publisher]
    store.change('game', game, {
      developers: [...game.developers, ...developers],
      publishers: [...game.publishers, ...publishers],
    })
    const isNew = developers.length + publishers.length > 0
    return {
      developersSynced: developers.length,
      publishersSynced: publishers.length,
      message: isNew ? 'IGDB metadata synced.' : 'IGDB knows nothing new about this game.',
    }
  }),

  endpoint('POST /account/games/{gameId}/metadata-assets/igdb/preview', (call) => {
    const { assetsOf, counts } = preview(call, 'IGDB')
    // The cover gets a group of its own, so artworks has to exclude it, or it would appear twice.
    const isCover = (picture: OfferedPicture) => picture.type === 'FRONT_COVER_FANART'
    return {
      ...counts,
      videos: assetsOf(isVideo),
      cover: assetsOf(isCover),
      artworks: assetsOf((picture) => isImage(picture) && !isCover(picture)),
      screenshots: assetsOf(isScreenshot),
    }
  }),
  endpoint('POST /account/games/{gameId}/metadata-assets/igdb/sync-images', (call) => ({
    message: counted(take(call, 'IGDB', isImage), 'image'),
  })),
  endpoint('POST /account/games/{gameId}/metadata-assets/igdb/sync-videos', (call) => ({
    message: counted(take(call, 'IGDB', isVideo), 'video'),
  })),
  endpoint('POST /account/games/{gameId}/metadata-assets/igdb/sync-single', (call) => takeSingle(call, 'IGDB')),

  endpoint('POST /account/games/{gameId}/metadata-assets/launchbox/preview', (call) => previewList(call, 'LAUNCH_BOX')),
  endpoint('POST /account/games/{gameId}/metadata-assets/launchbox/create', (call) => takeAll(call, 'LAUNCH_BOX')),
  endpoint('POST /account/games/{gameId}/metadata-assets/launchbox/sync-single', (call) =>
    takeSingle(call, 'LAUNCH_BOX'),
  ),

  endpoint('POST /account/games/{gameId}/metadata-assets/steam/preview', (call) => previewList(call, 'STEAM')),
  endpoint('POST /account/games/{gameId}/metadata-assets/steam/sync-images', (call) => ({
    imagesCreated: take(call, 'STEAM', isImage),
  })),
  endpoint('POST /account/games/{gameId}/metadata-assets/steam/sync-screenshots', (call) => ({
    screenshotsCreated: take(call, 'STEAM', isScreenshot),
  })),
  endpoint('POST /account/games/{gameId}/metadata-assets/steam/sync-videos', (call) => ({
    videosCreated: take(call, 'STEAM', isVideo),
  })),
  endpoint('POST /account/games/{gameId}/metadata-assets/steam/sync-single', (call) => takeSingle(call, 'STEAM')),

  endpoint('POST /account/games/{gameId}/metadata-assets/retroachievements/preview', (call) => {
    const { total, new: countNew, assets } = previewList(call, 'RA')
    // Tells a game without a link from one whose pictures are all imported: both have 0 new, but
    // only the first also has a total of 0.
    const unlinked = !isLinked.RA(gameGet(call, call.params.gameId))
    return { total, new: countNew, existing: total - countNew, unlinked, assets }
  }),
  endpoint('POST /account/games/{gameId}/metadata-assets/retroachievements/create', (call) => takeAll(call, 'RA')),
  endpoint('POST /account/games/{gameId}/metadata-assets/retroachievements/sync-single', (call) =>
    takeSingle(call, 'RA'),
  ),
]
