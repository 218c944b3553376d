import type { AssetType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import { assetCreate } from '../endpoints/curation/outsidePictures'
import { LINK_FIELDS } from '../endpoints/outsideGames'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { outsideGames } from './seedExtras'
import { chance } from './seedGames'

const libraryGames = (store: Store, accountId: string): StoredGame[] => {
  const gameIds = store.find('userFile', { accountId }).flatMap(({ gameId }) => gameId ?? [])
  return store.find('game', { id: [...new Set(gameIds)] })
}

/** How much of the player's library the other catalogues know, and how much of that is linked already. */
const KNOWN = { IGDB: 0.9, LAUNCHBOX: 0.8 }
const LINKED = 0.5
/** Far from the records that stand in the other catalogues by name. */
const FIRST_RECORD = 100_000

/** The other catalogues have most of the player's games, too: half of them linked, half for him to find. */
export function libraryOutsideGamesSeed(store: Store, accountId: string) {
  const named = new Set(outsideGames.map(([title, , systemCode]) => `${systemCode} ${titleAdjust(title)}`))
  for (const [index, game] of libraryGames(store, accountId).entries()) {
    const { id: gameId, title, titleCompare, year, systemCode, developers, publishers } = game
    if (systemCode === 'PC' || named.has(`${systemCode} ${titleCompare}`)) continue
    const links: Partial<StoredGame> = {}
    for (const source of ['IGDB', 'LAUNCHBOX'] as const) {
      if (chance(gameId, `known to ${source}`) > KNOWN[source]) continue
      const recordId = String(FIRST_RECORD + index)
      const isLinked = !game[LINK_FIELDS[source]] && chance(gameId, `linked to ${source}`) < LINKED
      if (isLinked) links[LINK_FIELDS[source]] = recordId
      store.put('outsideGame', {
        id: idOf('outsideGame', `${source} ${gameId}`),
        source,
        recordId,
        title,
        titleCompare,
        year,
        systemCode,
        developer: developers[0] ?? null,
        publisher: publishers[0] ?? null,
        linkedGameId: isLinked ? gameId : null,
      })
    }
    if (Object.keys(links).length) store.change('game', game, links)
  }
}

const SHAPES = {
  artwork: { width: 600, height: 800 },
  bezel: { width: 480, height: 1080 },
  /** Without a title, for games whose logo is shown on it. */
  plainBezel: { width: 480, height: 1080 },
  scenery: { width: 1920, height: 1080 },
  lettering: { width: 800, height: 300 },
}

/** Every kind of picture that a game can have besides those that each game has. */
const kinds: [type: AssetType, label: string, shape: keyof typeof SHAPES][] = [
  ['ARTWORK', 'Artwork', 'scenery'],
  ['BACK_COVER', 'Back cover', 'artwork'],
  ['BACK_COVER_FANART', 'Back cover by a fan', 'artwork'],
  ['BACKGROUND_FANART', 'Background by a fan', 'scenery'],
  ['BEZEL_LEFT', 'Left bezel', 'bezel'],
  ['BEZEL_RIGHT', 'Right bezel', 'bezel'],
  ['FLYER', 'Flyer', 'artwork'],
  ['FLYER_BACK', 'Back of the flyer', 'artwork'],
  ['FLYER_FRONT', 'Front of the flyer', 'artwork'],
  ['FLYER_FANART', 'Flyer by a fan', 'artwork'],
  ['FRONT_COVER', 'Front cover', 'artwork'],
  ['FRONT_COVER_BG', 'Front cover without title', 'scenery'],
  ['FRONT_COVER_FANART', 'Front cover by a fan', 'artwork'],
  ['FRONT_COVER_RECONSTRUCTED', 'Restored front cover', 'artwork'],
  ['HEADER', 'Header', 'scenery'],
  ['HERO', 'Hero', 'scenery'],
  ['LOGO', 'Second logo', 'lettering'],
  ['MANUAL', 'Manual', 'artwork'],
  ['OTHER', 'Sticker', 'artwork'],
]
const GAMES = 40
/** Lower numbers are those of the pictures that other catalogues offer. */
const FIRST_NUMBER = 60

/** The best-known games of the library have pictures of all kinds. */
export function gameAssetsSeed(store: Store, accountId: string, now: Date) {
  const games = libraryGames(store, accountId).sort((a, b) => b.collections.length - a.collections.length)
  for (const game of games.slice(0, GAMES)) for (const [type] of kinds) gameAssetPut(store, game, type, now)
}

export function gameAssetPut(
  store: Store,
  game: StoredGame,
  wanted: AssetType,
  now: Date,
  otherShape?: keyof typeof SHAPES,
) {
  const index = kinds.findIndex(([type]) => type === wanted)
  const [type, label, usualShape] = kinds[index]!
  const shape = otherShape ?? usualShape
  const url = `/media/${shape}/${game.id}.${FIRST_NUMBER + index}.svg`
  const { width, height } = SHAPES[shape]
  store.put('gameAsset', {
    ...assetCreate(game, now),
    id: idOf('gameAsset', `${game.id} ${type}`),
    type,
    label,
    url,
    urlThumb: url,
    width,
    height,
    ratio: width / height,
    fileOrg: `${label}.svg`,
    mime: 'image/svg+xml',
    sourceType: 'VANTOR',
    region: 'W',
    enabled: true,
  })
}
