/*
 * Lets players add pictures and video trailers to a game, and delete what they added. Both ways of
 * adding look up the game, check the input and then insert a record built on the defaults of
 * assetCreate, which leave it disabled. Deleting works on the same records and is bound to the
 * account that submitted them.
 */
import { AssetType, type RegionType } from '../../../common/enumerations'
import { endpoint } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import { videoAddress, videoThumbPath } from '../../trailers/trailers'
import { gameGet } from '../gameEndpoints'
import { uploadRemove, uploadStore } from '../uploads'
import { assetCreate } from './outsidePictures'

/** The id of a film on the video site, from any of the addresses that people copy. */
function videoIdOf(text: string): string | undefined {
  let url: URL
  try {
    url = new URL(text)
  } catch {
    return undefined
  }
  const host = url.hostname.replace(/^(www|m|music)\./, '')
  // The path starts with a slash, so the empty piece before it is cut off: "/embed/ID" gives first
  // "embed" and second "ID".
  const [first, second] = url.pathname.split('/').slice(1)
  const id =
    host === 'youtu.be'
      ? first
      : host === 'youtube.com' || host === 'youtube-nocookie.com'
        ? (url.searchParams.get('v') ?? (['embed', 'shorts', 'live', 'v'].includes(first ?? '') ? second : undefined))
        : undefined
  // An id has exactly 11 letters, digits, underscores or hyphens; anything else, an empty id
  // included, counts as no video.
  return id && /^[\w-]{11}$/.test(id) ? id : undefined
}

/** What players hand in for a game. Everybody sees it once it has been reviewed. */
export const gameAssetEndpoints = [
  endpoint('POST /account/games/{gameId}/assets/upload', (call) => {
    const { store, account, body, files, addresses } = call
    const game = gameGet(call, call.params.gameId)
    const type = body.textRequired('type')
    // Checked before uploadStore, so that a refused type leaves no file behind. Object.hasOwn
    // keeps out inherited names such as "toString".
    if (!Object.hasOwn(AssetType, type)) throw new Refusal(400, `There is no asset type ${type}`)
    const url = uploadStore(store, 'asset', files[0])
    const asset = store.insert('gameAsset', {
      ...assetCreate(game, call.now),
      type: type as AssetType,
      region: (body.text('region') ?? 'UNKNOWN') as RegionType,
      userId: account.id,
      url,
      urlThumb: url,
      label: body.text('label') ?? '',
      fileOrg: files[0]!.fileName,
      mime: `image/${url.split('.').at(-1)}`,
      size: files[0]!.bytes.length,
    })
    // The record keeps the path, and only the answer carries full addresses.
    return { ...asset, url: addresses.media(url), urlThumb: addresses.media(url) }
  }),

  endpoint('DELETE /account/games/{gameId}/assets/{assetId}', (call) => {
    const { store, account, params } = call
    const asset = store.get('gameAsset', params.assetId)
    const isOurs = params.assetId.startsWith(`${params.gameId}.`)
    if (isOurs || (asset && asset.userId !== account.id))
      throw new Refusal(403, 'You can only delete assets that you have submitted.')
    // This also catches an asset that does not exist, because undefined differs from the game id.
    if (asset?.gameId !== params.gameId) throw notFound('Asset')
    store.remove('gameAsset', asset.id)
    uploadRemove(store, asset.url)
    return { id: asset.id }
  }),

  endpoint('POST /account/user-games/{gameId}/youtube-trailer', (call) => {
    const { store, account, body } = call
    const game = gameGet(call, call.params.gameId)
    const videoId = videoIdOf(body.textRequired('url').trim())
    if (!videoId) throw new Refusal(400, 'This is no address of a YouTube video.')
    const url = videoAddress(videoId)
    // Addresses are compared after being rebuilt from the id, so a short and a long form of one
    // video count as the same trailer. Films that picturesImport took over are found too, since
    // they store the same form.
    const known = store.find('gameAsset', { gameId: game.id }).find((asset) => asset.url === url)
    if (known) throw new Refusal(400, 'The game has this trailer already.')
    // With sourceUrl set, picturesOffered no longer reports this film as new for the game.
    return store.insert('gameAsset', {
      ...assetCreate(game, call.now),
      type: 'VIDEO_TRAILER',
      userId: account.id,
      url,
      urlThumb: videoThumbPath(videoId),
      label: 'Trailer',
      fileOrg: 'Trailer',
      sourceType: 'YOUTUBE',
      sourceUrl: url,
    })
  }),
]
