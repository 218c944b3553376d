/*
 * Checks the rules for radio stations without drawing anything: where a broadcast is joined, which
 * call a playlist needs, what label and dial it gets, and which cards the dashboard and the page
 * show. Records are built by two small helpers whose id is also name and slug, so an id such as
 * "radio-vantor" decides by itself what kind of station it is.
 */
import { expect, test } from 'vitest'
import type { Playlist, Track } from '../../../common/records'
import { discoverMusicStations } from './discoverMusicStations'
import { radioStationTunerDial } from './radioLooks'
import { nowPlayingLabel, radioPlayTarget, radioPositionOf } from './radioStations'

const station = (id: string, fields: Partial<Playlist> = {}) =>
  ({
    id,
    name: id,
    slug: id,
    type: 'RADIO',
    sourceType: 'SYSTEM',
    isPromoted: false,
    systemCodes: [],
    ...fields,
  }) as Playlist
/**
 * The priority key is left out when none is given, which makes the station sort behind those that
 * have one.
 */
const ofSystem = (code: string, priority?: number) =>
  station(code, { systemCodes: [code as never], ...(priority !== undefined && { priority }) })

// "-" is a track without a file.
test.each([
  { tracks: 'abc', trackIndex: 1, joined: ['b', 7] },
  { tracks: '-abc', trackIndex: 2, joined: ['b', 7] },
  { tracks: 'a-b', trackIndex: 1, joined: ['b', 0] },
  { tracks: 'ab-', trackIndex: 2, joined: ['a', 0] },
])('with $trackIndex on air among "$tracks", $joined is joined', ({ tracks, trackIndex, joined }) => {
  // For "-abc" with index 2, one playable track comes before "b", so startIndex is 1 among a, b,
  // c. In "ab-" nothing playable follows, so it starts over at "a".
  const list = [...tracks].map((id) => ({ id, file: id === '-' ? null : id }) as Track)
  const { startIndex, startOffsetSec } = radioPositionOf(list, { trackIndex, offsetSec: 7 })!
  expect([list.filter(({ file }) => file)[startIndex]!.id, startOffsetSec]).toEqual(joined)
})

// The slug is trimmed and lowercased before it is compared. A radio without a system code has no
// station key and is asked for by its id.
test.each([
  [station('x', { slug: ' Radio-Vantor ' }), { mode: 'station', stationKey: 'vantor' }],
  [ofSystem('NES'), { mode: 'station', stationKey: 'NES' }],
  [station('x'), { mode: 'radio-playlist', playlistId: 'x' }],
  [station('x', { type: 'PLAYLIST' }), { mode: 'playlist', playlistId: 'x' }],
])('%o is played as %o', (playlist, target) => {
  expect(radioPlayTarget(playlist)).toEqual(target)
})

test('what is on air has a label also without a title', () => {
  expect(nowPlayingLabel({ trackIndex: 4, trackTitle: ' ', gameTitle: 'Golf' } as never)).toBe('Track 5 — Golf')
  expect(nowPlayingLabel(null)).toBe(null)
})

test.each([
  ['PSP', undefined, ['KPSP·PSP', '92.3', 4]],
  ['GBA', undefined, ['KGBA·GBA', '88.2', 3]],
  ['NES', undefined, ['KNES·8B', '88.3', 3]],
  ['NES', { callsign: 'OWN', frequencyMhz: '99.9', signalBarsLit: 1 }, ['OWN', '99.9', 1]],
] as const)('the dial of %s is made of %o: %o', (code, own, dial) => {
  // Object.values follows the order in which the keys were written, so call sign, frequency and
  // bars must stay in that order.
  expect(Object.values(radioStationTunerDial(code, own))).toEqual(dial)
})

test('the dashboard shows a selection, the page every station, and each stands there once', () => {
  const systemRadios = ['SATURN', 'NES', 'PS1', 'SNES', 'N64', 'GENESIS'].map((code, at) => ofSystem(code, at + 1))
  const halloween = station('radio-event-halloween', { systemCodes: ['NES'], isPromoted: true, priority: 0 })
  // GB has no priority and comes last. Halloween has the code NES, yet as an event it must not
  // take the pinned place of NES. Spring is not promoted, so only the page shows it.
  const lists = {
    systemRadios: [ofSystem('GB'), halloween, station('radio-event-spring'), ...systemRadios],
    personalizedRadios: [] as Playlist[],
    promotedUserPlaylists: [station('radio-vantor', { isPromoted: true, userId: 'someone' })],
  }
  const idsOf = (variant: 'section' | 'page') => discoverMusicStations(lists, variant).cards.map(({ id }) => id)
  const featured = ['radio-vantor', 'radio-event-halloween']
  expect(idsOf('section')).toEqual([...featured, 'NES', 'SNES', 'GENESIS', 'SATURN', 'PS1', 'N64'])
  expect(discoverMusicStations(lists, 'section').hasMore).toBe(true)
  const all = ['SATURN', 'NES', 'PS1', 'SNES', 'N64', 'GENESIS', 'GB']
  expect(idsOf('page')).toEqual([...featured, 'radio-event-spring', ...all])

  // Seven in reverse order: they are sorted by name, "g" falls behind the limit of six, and only
  // the pinned stations remain beside them.
  lists.personalizedRadios = ['g', 'f', 'e', 'd', 'c', 'b', 'a'].map((id) => station(id, { userId: 'me' }))
  expect(idsOf('section')).toEqual([...featured, 'a', 'b', 'c', 'd', 'e', 'f', 'NES', 'SNES', 'GENESIS'])
})
