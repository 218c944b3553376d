import type { SystemCodeType } from '../../common/enumerations'
import type { StoredPlaylist, StoredTrack } from '../store/communityKinds'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { chance } from './seedGames'

/** Systems with soundtracks, and therefore with a quiz. */
const systems: SystemCodeType[] = ['NES', 'SNES', 'GENESIS', 'PS1']
const ALBUMS_PER_SYSTEM = 10

const moods = ['First', 'Quiet', 'Golden', 'Restless', 'Hidden', 'Distant', 'Broken', 'Silver', 'Endless', 'Paper']
const places = ['Light', 'Harbour', 'Rooftops', 'Machinery', 'Garden', 'Descent', 'Parade', 'Cavern', 'Skyline', 'Tide']

/** Titles and tunes are made up here; only the games are real. */
export function musicSeed(store: Store, demoPlayerId: string) {
  const tracks = systems.flatMap((systemCode) => {
    const known = (id: string, collections: unknown[]) => chance(id, 'soundtrack') - Math.min(3, collections.length)
    const games = store
      .find('game', { systemCode, releaseType: 'RELEASED', isAdult: false })
      .filter((game) => game.hasCover)
      .sort((a, b) => known(a.id, a.collections) - known(b.id, b.collections))
      .slice(0, ALBUMS_PER_SYSTEM)
    return games.flatMap((game) => {
      const albumId = idOf('album', game.id)
      store.put('album', {
        id: albumId,
        gameId: game.id,
        title: `${game.title} Reimagined`,
        type: 'OST',
        source: 'VANTOR',
        year: game.year,
      })
      return [1, 2].map((trackNumber): StoredTrack => {
        const pick = (words: string[], question: string) =>
          words[Math.floor(chance(game.id, `${question} ${trackNumber}`) * words.length * 0.9999)]!
        return store.put('track', {
          id: idOf('track', `${game.id} ${trackNumber}`),
          albumId,
          gameId: game.id,
          systemCode,
          title: `${pick(moods, 'mood')} ${pick(places, 'place')}`,
          trackNumber,
          duration: 40 + Math.floor(chance(game.id, `length ${trackNumber}`) * 90),
        })
      })
    })
  })

  const mixed = (list: StoredTrack[], seed: string) =>
    [...list].sort((a, b) => chance(a.id, seed) - chance(b.id, seed)).map((track) => track.id)
  const station = (slug: string, rest: Omit<StoredPlaylist, 'id' | 'slug' | 'type' | 'isPromoted'>) =>
    store.put('playlist', { id: idOf('playlist', slug), slug, type: 'RADIO', isPromoted: false, ...rest })
  const ofSystem = (code: SystemCodeType) => tracks.filter((track) => track.systemCode === code)
  station('radio-vantor', {
    accountId: null,
    name: 'Vantor Radio',
    description: 'A little of everything, day and night.',
    sourceType: 'SYSTEM',
    priority: 1,
    systemCodes: [],
    radioStationMeta: { callsign: 'VNTR', frequencyMhz: '88.1', signalBarsLit: 4 },
    trackIds: mixed(tracks, 'house'),
  })
  station('radio-snes', {
    accountId: null,
    name: 'Sixteen Bit FM',
    description: 'Warm strings and slap bass.',
    sourceType: 'SYSTEM',
    priority: 2,
    systemCodes: ['SNES'],
    radioStationMeta: { callsign: 'SFX', frequencyMhz: '94.5', signalBarsLit: 3 },
    trackIds: mixed(ofSystem('SNES'), 'radio'),
  })
  station('radio-nes', {
    accountId: null,
    name: 'Pulse Wave',
    description: 'Three voices and a burst of noise.',
    sourceType: 'SYSTEM',
    priority: 3,
    systemCodes: ['NES'],
    radioStationMeta: { callsign: 'PULS', frequencyMhz: '101.9', signalBarsLit: 3 },
    trackIds: mixed(ofSystem('NES'), 'radio'),
  })
  station('late-hours', {
    accountId: demoPlayerId,
    name: 'Late Hours',
    description: 'For when everybody else is asleep.',
    sourceType: 'USER',
    systemCodes: ['PS1', 'GENESIS'],
    trackIds: mixed([...ofSystem('PS1'), ...ofSystem('GENESIS')], 'late').slice(0, 14),
  })
}
