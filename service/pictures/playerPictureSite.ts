/*
 * Answers requests for pictures by the parts of the path. The first part is skipped and the second
 * names the kind: `users` leads to a generated cover or to stored bytes, any other kind to a
 * function in `drawn` that makes SVG text. Undefined passes through each step and means that there
 * is no such picture.
 */
import { CACHE, type Content } from '../http/contentSend'
import type { SiteAnswer, SiteRequest } from '../http/ServiceServer'
import type { StoredGame } from '../store/recordKinds'
import { backgroundDraw, bezelDraw, coverDraw, logoDraw, svg } from './gamePictures'
import { mapDraw } from './mapDraw'
import { palettePick } from './palettes'
import { randomCreate } from './random'
import { sceneDraw } from './scenes'

/** The same game seen by another artist: the number after its id chooses the colours and the scene. */
function variantDraw({ store }: SiteRequest, name: string, make: (game: StoredGame) => string) {
  // The name 'abc.3' loads the game 'abc'; the copy below then carries the full name as its id,
  // and the stored record stays as it is.
  const game = store.get('game', name.split('.')[0]!)
  return game && make({ ...game, id: name })
}

const THEMES = ['Platformer', 'RPG', 'Adventure', 'Puzzle', 'Shooter', 'Racing', 'Music']

function imaginedDraw(seed: string): string {
  const random = randomCreate(seed)
  const [width, height] = [768, 1024]
  // The palette is drawn before the theme; swapping the two would change the picture of every
  // seed.
  const colors = palettePick('ANDROID', random)
  return svg(width, height, sceneDraw(random.pick(THEMES), { width, height, colors, random, id: 'a' }))
}

const drawn: Record<string, (request: SiteRequest, name: string) => string | undefined> = {
  artwork: (request, name) => variantDraw(request, name, coverDraw),
  bezel: (request, name) => variantDraw(request, name, bezelDraw),
  plainBezel: (request, name) => variantDraw(request, name, (game) => bezelDraw(game, false)),
  scenery: (request, name) => variantDraw(request, name, backgroundDraw),
  lettering: (request, name) => variantDraw(request, name, logoDraw),
  imagined: (_, name) => imaginedDraw(name),
  map: ({ store }, id) => {
    const map = store.get('trackerMap', id)
    return map && mapDraw(map)
  },
}

const picture = (text: string | undefined): Content | undefined =>
  text === undefined ? undefined : { bytes: Buffer.from(text), mime: 'image/svg+xml', headers: CACHE }

/** Pictures that players have chosen, made or generated, and those that other catalogues offer. */
export const playerPictureSite: SiteAnswer = (request) => {
  // Decoded after splitting, so an encoded slash stays inside its part.
  const [kind = '', ...rest] = request.url.pathname.split('/').slice(2).map(decodeURIComponent)
  // Only the last ending goes: 'abc.3.svg' becomes 'abc.3', but a bare 'abc.3' would lose its
  // variant.
  const name = (rest.at(-1) ?? '').replace(/\.\w+$/, '')
  // `hasOwn` keeps inherited names such as 'toString' from being taken for a kind.
  if (kind !== 'users') return Object.hasOwn(drawn, kind) ? picture(drawn[kind]!(request, name)) : undefined
  const [, place = ''] = rest
  if (place === 'generated') return picture(variantDraw(request, name, coverDraw))
  const upload = request.store.get('upload', place)
  // Uploads of another kind are answered as if they did not exist.
  const bytes = upload?.kind === 'userGame' ? request.store.contentGet(place) : undefined
  return bytes && { bytes, mime: upload!.mime, headers: CACHE }
}
