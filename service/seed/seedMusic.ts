/*
 * Makes up albums, tracks and playlists for games that are in the store. albumOf writes one album
 * with two tracks and returns the tracks; those of the chosen games gather in `tracks`, while the
 * Halloween ones stay in a list of their own. The lists are shuffled into track ids and passed to
 * playlistsCreate, which only describes the playlists. The loop at the end of musicSeed stores
 * them. Games must be seeded before, and tracks must exist before the playlists that name them.
 */
import type { SystemCodeType } from '../../common/enumerations'
import type { StoredPlaylist, StoredTrack } from '../store/communityKinds'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { chance, seededGameId } from './seedGames'
import { otherPlayers } from './seedPlayers'

/** Systems with soundtracks, and therefore with a quiz. */
const systems: SystemCodeType[] = ['NES', 'SNES', 'GENESIS', 'PS1']
/**
 * With four systems and two tracks per album, this gives at most 80 tracks to draw playlists from.
 */
const ALBUMS_PER_SYSTEM = 10

/**
 * Ten moods and ten places give 100 possible titles, so two tracks can bear the same one. Tracks
 * are told apart by id, not by title.
 */
const moods = ['First', 'Quiet', 'Golden', 'Restless', 'Hidden', 'Distant', 'Broken', 'Silver', 'Endless', 'Paper']
const places = ['Light', 'Harbor', 'Rooftops', 'Machinery', 'Garden', 'Descent', 'Parade', 'Cavern', 'Skyline', 'Tide']

/** The program looks different while tracks of this album play. */
const HALLOWEEN_ALBUM = 'event-halloween'
const HALLOWEEN_GAMES = [
  { systemCode: 'GENESIS', title: "Ghouls 'n Ghosts", year: 1989 },
  { systemCode: 'SNES', title: 'Super Castlevania IV', year: 1991 },
] as const

/** A game with two soundtracks. */
const SECOND_ALBUM = 'Emerald Nights'
const SECOND_ALBUM_GAME = { systemCode: 'GENESIS', title: 'Sonic the Hedgehog 2', year: 1992 } as const

/** Tell the albums of one game apart. */
const albumKeys: Readonly<Record<string, string | undefined>> = {
  [HALLOWEEN_ALBUM]: ' halloween',
  [SECOND_ALBUM]: ' second',
}

/** Titles and tunes are made up here; only the games are real. */
export function musicSeed(store: Store, demoPlayerId: string) {
  const albumOf = (game: StoredGame, title = `${game.title} Reimagined`): StoredTrack[] => {
    // A title that albumKeys does not list adds nothing to the key. A further album for the same
    // game therefore needs an entry there, or its album and track ids would equal those of the
    // first one.
    const key = `${game.id}${albumKeys[title] ?? ''}`
    const albumId = idOf('album', key)
    store.put('album', { id: albumId, gameId: game.id, title, type: 'OST', source: 'VANTOR', year: game.year })
    return [1, 2].map((trackNumber): StoredTrack => {
      // The factor 0.9999 keeps the index inside the list even for a chance of exactly 1: 10 *
      // 0.9999 is 9.999, which floors to 9. The track number is part of the question, so the two
      // tracks draw separately.
      const pick = (words: string[], question: string) =>
        words[Math.floor(chance(key, `${question} ${trackNumber}`) * words.length * 0.9999)]!
      // Durations start at 40: a chance of 0.5 gives 40 + 45 = 85.
      return store.put('track', {
        id: idOf('track', `${key} ${trackNumber}`),
        albumId,
        gameId: game.id,
        systemCode: game.systemCode,
        title: `${pick(moods, 'mood')} ${pick(places, 'place')}`,
        trackNumber,
        duration: 40 + Math.floor(chance(key, `length ${trackNumber}`) * 90),
      })
    })
  }
  // Lower values come first. Collections count in whole steps, so they outweigh chance: two
  // collections with 0.9 give -1.1 and stand before one collection with 0.1, which gives -0.9.
  // More than three count as three.
  const known = (id: string, collections: unknown[]) => chance(id, 'soundtrack') - Math.min(3, collections.length)
  const tracks = systems.flatMap((systemCode) =>
    store
      .find('game', { systemCode, releaseType: 'RELEASED', isAdult: false })
      .filter((game) => game.hasCover)
      .sort((a, b) => known(a.id, a.collections) - known(b.id, b.collections))
      .slice(0, ALBUMS_PER_SYSTEM)
      .flatMap((game) => albumOf(game)),
  )
  // The tracks of this album are not added to `tracks`, so no playlist below contains them.
  const gameOfTwoAlbums = store.get('game', seededGameId(SECOND_ALBUM_GAME))
  if (gameOfTwoAlbums) albumOf(gameOfTwoAlbums, SECOND_ALBUM)
  // A game that is not in the store is left out. Keeping these tracks apart means that only the
  // Halloween station plays them.
  const halloween = HALLOWEEN_GAMES.flatMap((game) => {
    const stored = store.get('game', seededGameId(game))
    return stored ? albumOf(stored, HALLOWEEN_ALBUM) : []
  })

  // Copies before sorting, because sort works in place and would reorder the caller's list.
  // Another seed gives another order of the same tracks.
  const mixed = (list: StoredTrack[], seed: string) =>
    [...list].sort((a, b) => chance(a.id, seed) - chance(b.id, seed)).map((track) => track.id)
  const ofSystems = (...codes: SystemCodeType[]) => tracks.filter((track) => codes.includes(track.systemCode))
  // The first of these tracks is marked as having no file, so at least one PS1 or Genesis track
  // must exist. The mark sits on the track itself and so holds in the other playlists that contain
  // it, such as the house list.
  const lateHours = mixed(ofSystems('PS1', 'GENESIS'), 'late').slice(0, 14)
  store.change('track', store.get('track', lateHours[0]!)!, { isWithoutFile: true })

  for (const playlist of playlistsCreate({
    demoPlayerId,
    hostIds: otherPlayers.map(({ id }) => id),
    house: mixed(tracks, 'house'),
    halloween: mixed(halloween, 'halloween'),
    lateHours,
    // The seed is the same for each call, so a shortened list is the beginning of the full one:
    // First Light has the first six tracks of the SNES station.
    ofSystems: (...codes) => mixed(ofSystems(...codes), 'radio'),
  })) {
    const stored = { id: idOf('playlist', playlist.slug), ...playlist }
    // The player can change his own.
    if (playlist.accountId === demoPlayerId) store.ensure('playlist', stored)
    else store.put('playlist', stored)
  }
}

/**
 * What playlistsCreate needs from musicSeed. The lists hold track ids, already shuffled, so their
 * order is the playing order.
 */
interface PlaylistSources {
  demoPlayerId: string
  /** Other players, who have playlists that the service promotes. */
  hostIds: string[]
  house: string[]
  halloween: string[]
  lateHours: string[]
  /**
   * Gives the tracks of the named systems in one shuffled list, not system by system.
   */
  ofSystems: (...codes: SystemCodeType[]) => string[]
}

/** Its second track comes round once more: stations repeat what their listeners like. */
const withRepeat = (trackIds: string[]): string[] => [...trackIds, trackIds[1]!]

/**
 * Spread first in each station, so that a station's own fields could override these.
 */
const SYSTEM_STATION = { accountId: null, type: 'RADIO', sourceType: 'SYSTEM', isPromoted: false }

/**
 * Builds plain descriptions and touches no store. It needs at least three host ids, and at least
 * two tracks in each list given to withRepeat, which turns a, b, c into a, b, c, b. The slug must
 * be unique and stable, because the caller derives the id from it.
 */
function playlistsCreate(from: PlaylistSources): Omit<StoredPlaylist, 'id'>[] {
  return [
    {
      slug: 'radio-vantor',
      accountId: from.hostIds[0]!,
      name: 'Vantor Radio',
      description: 'A little of everything, day and night.',
      type: 'RADIO',
      sourceType: 'SYSTEM',
      isPromoted: true,
      promotedOrder: 1,
      systemCodes: [],
      radioStationMeta: { callsign: 'VNTR', frequencyMhz: '88.1', signalBarsLit: 4 },
      trackIds: withRepeat(from.house),
    },
    {
      slug: 'radio-event-halloween',
      accountId: null,
      name: 'Halloween Radio',
      description: 'Music for a long night with the lights off.',
      type: 'RADIO',
      sourceType: 'EVENT',
      isPromoted: true,
      systemCodes: ['GENESIS', 'SNES'],
      trackIds: from.halloween,
    },
    {
      slug: 'radio-event-first-light',
      accountId: null,
      name: 'First Light',
      description: 'A slow start for the new year.',
      type: 'RADIO',
      sourceType: 'EVENT',
      isPromoted: false,
      systemCodes: [],
      trackIds: from.ofSystems('SNES').slice(0, 6),
    },
    {
      ...SYSTEM_STATION,
      slug: 'radio-snes',
      name: 'Sixteen Bit FM',
      description: 'Warm strings and slap bass.',
      priority: 2,
      systemCodes: ['SNES'],
      radioStationMeta: { callsign: 'SFX', frequencyMhz: '94.5', signalBarsLit: 3 },
      trackIds: from.ofSystems('SNES'),
    },
    {
      ...SYSTEM_STATION,
      slug: 'radio-nes',
      name: 'Pulse Wave',
      description: 'Three voices and a burst of noise.',
      priority: 3,
      systemCodes: ['NES'],
      radioStationMeta: { callsign: 'PULS', frequencyMhz: '101.9', signalBarsLit: 3 },
      trackIds: withRepeat(from.ofSystems('NES')),
    },
    {
      ...SYSTEM_STATION,
      slug: 'radio-genesis',
      name: 'Blast Frequency',
      description: 'Six operators, no apologies.',
      priority: 4,
      systemCodes: ['GENESIS'],
      trackIds: from.ofSystems('GENESIS'),
    },
    {
      ...SYSTEM_STATION,
      slug: 'radio-ps1',
      name: 'Red Book Sessions',
      description: null,
      systemCodes: ['PS1'],
      trackIds: from.ofSystems('PS1'),
    },
    {
      slug: 'late-hours',
      accountId: from.demoPlayerId,
      name: 'Late Hours',
      description: 'For when everybody else is asleep.',
      type: 'RADIO',
      sourceType: 'USER',
      isPromoted: false,
      systemCodes: ['PS1', 'GENESIS'],
      trackIds: withRepeat(from.lateHours),
    },
    {
      slug: 'boss-room-favourites',
      accountId: from.hostIds[1]!,
      name: 'Boss Room Favorites',
      description: 'Turn it up before the door closes.',
      type: 'PLAYLIST',
      sourceType: 'USER',
      isPromoted: true,
      promotedOrder: 2,
      systemCodes: ['NES', 'SNES'],
      trackIds: from.ofSystems('NES', 'SNES').slice(0, 9),
    },
    {
      slug: 'night-bus-tapes',
      accountId: from.hostIds[2]!,
      name: 'Night Bus Tapes',
      description: 'On air again soon.',
      type: 'RADIO',
      sourceType: 'USER',
      isPromoted: true,
      systemCodes: [],
      trackIds: from.ofSystems('PS1').slice(0, 8),
      isOffAir: true,
    },
  ]
}
