/*
 * Answers addresses of the form /media/kind/name.ending. mediaSite takes the path apart and looks
 * for the kind among stored content first, then among drawn pictures, which need the ending .svg.
 * Drawn pictures are strings that pictureContent wraps as SVG. An unknown kind or a missing record
 * gives undefined.
 */
import { startingPointGet } from '../endpoints/challenges/startingPoints'
import { CACHE, type Content } from '../http/contentSend'
import type { SiteAnswer, SiteRequest } from '../http/ServiceServer'
import { trackSound } from '../sounds/trackSound'
import { trailerContent } from '../trailers/trailers'
import { achievementDraw, keyArtDraw, levelDraw, posterDraw } from './communityPictures'
import { backgroundDraw, coverDraw, logoDraw, screenshotDraw } from './gamePictures'
import { grantDraw } from './grantDraw'
import { avatarDraw, collectionDraw, emulatorDraw } from './otherPictures'
import { trackerItemDraw } from './trackerItems'

/** Pictures that are drawn when they are asked for, by the kind in their address. */
const drawn: Record<string, (request: SiteRequest, id: string) => string | undefined> = {
  cover: ({ store }, id) => draw(store.get('game', id), coverDraw),
  background: ({ store }, id) => draw(store.get('game', id), backgroundDraw),
  logo: ({ store }, id) => draw(store.get('game', id), logoDraw),
  screenshot: ({ store }, id) => {
    // The id game7.2 means screen 2 of game7; without a readable number it is the title screen.
    const [gameId = '', number] = id.split('.')
    return draw(store.get('game', gameId), (game) => screenshotDraw(game, Number(number) || 0))
  },
  // The cut to three comes before the look-up, so no fourth game takes the place of a missing one.
  collection: ({ store }, id) =>
    draw(store.get('curatedCollection', id), (collection) =>
      collectionDraw(
        collection,
        collection.gameIds.slice(0, 3).flatMap((gameId) => store.get('game', gameId) ?? []),
      ),
    ),
  avatar: (_, id) => avatarDraw(id),
  emulator: (_, id) => emulatorDraw(id),
  achievement: (_, code) => achievementDraw(code),
  level: (_, number) => levelDraw(number),
  poster: (_, name) => posterDraw(name),
  'key-art': (_, name) => keyArtDraw(name),
  tracker: (_, path) => {
    const [game = '', item = ''] = path.split('/')
    return trackerItemDraw(game, item)
  },
}

const draw = <Subject>(subject: Subject | undefined, make: (subject: Subject) => string) => subject && make(subject)

/** What is not drawn: pictures that players have sent, sounds and films. */
const stored: Record<string, (request: SiteRequest, id: string) => Content | undefined> = {
  upload: ({ store }, id) => {
    const upload = store.get('upload', id)
    // Logs are uploads too, but their content is not given out here.
    const bytes = upload && upload.kind !== 'log' ? store.contentGet(id) : undefined
    return bytes && { bytes, mime: upload!.mime, headers: CACHE }
  },
  track: ({ store }, id) => {
    const track = store.get('track', id)
    return track && trackSound(track)
  },
  trailer: ({ url }) => trailerContent(url.pathname),
  'state-thumb': ({ store }, id) => {
    // The first byte decides the type: 0x3c is "<", with which SVG text begins.
    const bytes = startingPointGet(store, id, 'thumb')
    return bytes && { bytes, mime: bytes[0] === 0x3c ? 'image/svg+xml' : 'image/png', headers: CACHE }
  },
}

/** The program asks for this address, which no answer of the service names. In spite of its ending the picture is drawn as SVG. */
const GRANT_PATH = '/media/achievements/progression-levels/grants/SUMMIT_RAINBOW_RUNNER.jpg'

export const mediaSite: SiteAnswer = (request) => {
  // The path /media/cover/abc.svg becomes cover and abc.svg. Decoding comes after the split, so an
  // encoded slash starts no new part.
  const [kind = '', ...names] = request.url.pathname.split('/').slice(2).map(decodeURIComponent)
  const fileName = names.join('/')
  // This path ends in .jpg and would fail the test for .svg below, so it is matched first.
  if (request.url.pathname === GRANT_PATH) return pictureContent(grantDraw())
  // Only the last ending goes, so game7.2.svg keeps its number.
  const id = fileName.replace(/\.\w+$/, '')
  // hasOwn keeps inherited names such as constructor from passing as a kind.
  if (Object.hasOwn(stored, kind)) return stored[kind]!(request, id)
  const picture = Object.hasOwn(drawn, kind) && fileName.endsWith('.svg') ? drawn[kind]!(request, id) : undefined
  return picture ? pictureContent(picture) : undefined
}

const pictureContent = (picture: string): Content => ({
  bytes: Buffer.from(picture),
  mime: 'image/svg+xml',
  headers: CACHE,
})
