/*
 * Sets the cover, logo or background that a player sees for a game in their own records, from an
 * upload or from a picture chosen in a searchable catalogue. That catalogue is served from here as
 * well: a search gives game numbers, a number gives pages of generated picture addresses, and the
 * chosen address comes back to be stored. Both ways end in ownPictureSet, which writes one field
 * of the player's record.
 */
import type { SteamGridImage } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import type { StoredGame } from '../../store/recordKinds'
import { searchTextCreate } from '../titles'
import { uploadStore } from '../uploads'
import { userGameChange, userGameEnsure, userGameRecords } from '../userGames'

/**
 * Maps the kinds that callers name to the fields of the record; kindOf accepts exactly these keys.
 */
const FIELDS = {
  frontCoverPortrait: 'urlFrontCoverPortrait',
  logo: 'urlLogo',
  background: 'urlBackground',
} as const
type AssetKind = keyof typeof FIELDS

const PAGE_SIZE = 12
const PAGES = 2

function kindOf(text: string | undefined): AssetKind {
  if (!text || !Object.hasOwn(FIELDS, text)) throw new Refusal(400, 'assetKind is unknown')
  return text as AssetKind
}

/** Gives the player's own record of a game a picture, and answers the record. */
export function ownPictureSet(call: ServiceCall<'gameId'>, kind: AssetKind, path: string | null) {
  const userGame = userGameEnsure(call.store, call.account.id, call.params.gameId)
  if (!userGame) throw notFound('Game')
  // A null path empties the field. The record goes in as a list of one, hence the first element of
  // the answer.
  return userGameRecords(call, [userGameChange(call.store, userGame, { [FIELDS[kind]]: path })])[0]
}

/** The path of an address in our own media folder. Nothing is ever fetched from anywhere else. */
export function ownMediaPath({ addresses }: ServiceCall, address: string): string | undefined {
  // The URL constructor throws on text that is no address, so canParse is asked first.
  const url = URL.canParse(address) ? new URL(address) : undefined
  // The parser has already resolved ".." segments, so "/media/../x" arrives as "/x" and is turned
  // down. Only the path is kept; a query or fragment is dropped.
  return url?.origin === addresses.origin && url.pathname.startsWith('/media/') ? url.pathname : undefined
}

/** The picture catalogue identifies games by number. Here the number is the game's position in our catalogue. */
function numberedGames({ store }: ServiceCall, condition: string, ...values: (string | number)[]) {
  // The condition becomes part of the SQL text, so it must stay fixed text as in both callers,
  // with outside values passed through the placeholders. It stands before LIMIT and may therefore
  // end in an ORDER BY.
  return store.rows<{ number: number; data: string }>(
    `SELECT number, data FROM game WHERE ${condition} LIMIT 20`,
    ...values,
  )
}

function images(
  call: ServiceCall<'steamGridDbGameId'>,
  kind: 'artwork' | 'scenery' | 'lettering',
  size: Pick<SteamGridImage, 'width' | 'height'>,
): SteamGridImage[] {
  // Text that is no number becomes 0, so NaN never reaches the query.
  const [found] = numberedGames(call, 'number = ?', Number(call.params.steamGridDbGameId) || 0)
  if (!found) throw notFound('Game')
  const page = Math.floor(call.query.number('page') ?? 0)
  if (page < 0 || page >= PAGES) return []
  return Array.from({ length: PAGE_SIZE }, (_, index) => {
    // Page 0 covers 100 to 111 and page 1 covers 112 to 123, well above the numbers used in
    // outsidePictures.
    const place = 100 + page * PAGE_SIZE + index
    const url = call.addresses.media(`/media/${kind}/${(JSON.parse(found.data) as StoredGame).id}.${place}.svg`)
    // With place below 1000, ids of different games cannot meet: game 7 has 7100 to 7123. Artwork,
    // scenery and lettering of one game do share ids.
    return { id: found.number * 1000 + place, url, thumb: url, ...size, tags: [], style: 'alternate' }
  })
}

export const ownPictureEndpoints = [
  endpoint('POST /account/user-games/{gameId}/custom-asset', (call) => {
    // Checked before the upload is stored, so an unknown kind leaves no file.
    const kind = kindOf(call.query.text('assetKind'))
    // The path begins with a slash, which makes the file name the fourth piece.
    const [, , , fileName = ''] = uploadStore(call.store, 'userGame', call.files[0]).split('/')
    const [id, extension] = fileName.split('.')
    // The program knows a player's own pictures by this form of address.
    const name = `${kind}.${extension === 'jpeg' ? 'jpg' : extension}`
    return ownPictureSet(call, kind, `/media/users/${call.account.id}/${id}/${name}`)
  }),

  endpoint('POST /account/user-games/{gameId}/steam-grid-asset', (call) => {
    const kind = kindOf(call.body.text('assetKind'))
    const path = ownMediaPath(call, call.body.textRequired('imageUrl'))
    if (!path) throw new Refusal(400, 'This picture does not come from SteamGridDB.')
    return ownPictureSet(call, kind, path)
  }),

  endpoint('GET /account/steam-grid-db/search', (call) => {
    const text = searchTextCreate(call.query.text('q') ?? '')
    // An empty text would be found in every title, so it is answered before the query.
    if (!text) return []
    // Titles where the text comes earliest go first, then shorter ones; the number settles ties.
    const order = 'ORDER BY instr(searchText, ?), length(searchText), number'
    // The text is bound twice, once for the condition and once for the order.
    return numberedGames(call, `instr(searchText, ?) ${order}`, text, text).map(({ number, data }) => ({
      id: number,
      name: (JSON.parse(data) as StoredGame).title,
    }))
  }),
  endpoint('GET /account/steam-grid-db/games/{steamGridDbGameId}/grids', (call) =>
    call.query.flag('portrait')
      ? images(call, 'artwork', { width: 600, height: 800 })
      : images(call, 'scenery', { width: 1920, height: 1080 }),
  ),
  endpoint('GET /account/steam-grid-db/games/{steamGridDbGameId}/heroes', (call) =>
    images(call, 'scenery', { width: 1920, height: 1080 }),
  ),
  endpoint('GET /account/steam-grid-db/games/{steamGridDbGameId}/logos', (call) =>
    images(call, 'lettering', { width: 800, height: 300 }),
  ),
]
