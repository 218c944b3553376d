import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { contentTypeOf } from '../../common/http/contentTypeOf'
import type { GameAsset } from '../../common/records'
import { CACHE, type Content } from '../http/contentSend'
import type { SiteAnswer } from '../http/ServiceServer'
import { randomCreate } from '../pictures/random'
import type { StoredGame } from '../store/recordKinds'

// One short film stands for the trailers of all games. Where it is kept is the same from here and from the built service.
const FILM_FOLDER = fileURLToPath(new URL('../../service/data/trailer/', import.meta.url))

/** Of a film on the video site. */
export const videoAddress = (videoId: string) => `https://www.youtube.com/watch?v=${videoId}`
/** Its small picture, which `videoSite` answers. */
export const videoThumbPath = (videoId: string) => `/video/vi/${videoId}/mqdefault.jpg`

type Trailer = Pick<GameAsset, 'url' | 'urlThumb' | 'mime' | 'primary'>

type GameKey = Pick<StoredGame, 'id'>

const file = ({ id }: GameKey): Trailer => ({
  url: `/media/trailer/${id}.mp4`,
  urlThumb: `/media/screenshot/${id}.1.svg`,
  mime: 'video/mp4',
  primary: true,
})

/** How games have their trailers, and how many of a hundred do so. The rest has none. */
const kinds: { share: number; make: (game: GameKey) => Trailer }[] = [
  { share: 55, make: file },
  { share: 15, make: (game) => ({ ...file(game), url: `/media/trailer/${game.id}.m3u8`, mime: 'OTHER' }) },
  {
    share: 15,
    make: ({ id }) => ({ url: videoAddress(id), urlThumb: null, mime: 'OTHER', primary: true }),
  },
  // Of another version of the game, as it may be, and therefore not shown.
  { share: 5, make: (game) => ({ ...file(game), primary: false }) },
]

export function trailerOf(game: GameKey): Trailer | undefined {
  let place = randomCreate(`${game.id} trailer`).next() * 100
  for (const { share, make } of kinds) {
    if (place < share) return make(game)
    place -= share
  }
  return undefined
}

/** The film itself, or the playlist by which it is a stream. */
export function trailerContent(path: string): Content {
  const file = `${FILM_FOLDER}film.${path.endsWith('.m3u8') ? 'm3u8' : 'mp4'}`
  return { file, mime: contentTypeOf(file), headers: CACHE }
}

/** Plays the part of the video site: the player of its frames, which obeys posted commands, and small pictures. */
export const videoSite: SiteAnswer = ({ url, store, addresses }) => {
  const [kind, id = ''] = url.pathname.split('/').slice(2).map(decodeURIComponent)
  const picture = store.get('game', id) ? `screenshot/${id}.1` : `poster/${id}`
  if (kind === 'vi') return { redirectTo: addresses.media(`/media/${picture}.svg`) }
  if (kind !== 'embed') return undefined
  // The id comes from the address, and must not become a part of the page.
  const film = `/media/trailer/${encodeURIComponent(id)}.mp4`
  const page = readFileSync(`${FILM_FOLDER}player.html`, 'utf8').replace('FILM', film)
  return { mime: 'text/html; charset=utf-8', bytes: Buffer.from(page) }
}
