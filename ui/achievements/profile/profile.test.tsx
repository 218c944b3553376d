/*
 * Tests the profile page, the banner layout and the radio panel. The layout tests call plain
 * functions; the others render real components with their providers and replace only the calls to
 * the service through ipcStandIn. Answers that must differ from call to call are kept in arrays
 * and taken off the front, so the order of the requests matters.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter, Route, Routes } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Playlist, Track, UserProfile } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { PlaylistProvider, usePlaylist } from '../../music/player/PlaylistProvider'
import type { PlaylistValue } from '../../music/player/playlistPlayer'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { blockMove, PROFILE_BANNER_LAYOUT_DEFAULT, profileBannerLayoutNormalize } from './bannerLayout'
import { ProfileRadioPanel } from './ProfileRadioPanel'
import { UserProfilePage, UserProfileRedirect } from './UserProfilePage'

/**
 * The index goes into the id and the title, so a test can look for one game by its text.
 */
const favorite = (at: number) => ({ id: `c${at}`, game: { id: `g${at}`, title: `Game ${at}`, systemCode: 'NES' } })

/**
 * Has 30 favorites in total but brings only the first 14, so the pager needs three pages and the
 * second has to be loaded.
 */
const profile = {
  user: { id: 'u1', name: 'Mo', createdAt: '2026-01-01' },
  progression: {
    achievementsCount: 1,
    achievementsCountRa: 0,
    achievementsCountVantor: 1,
    xpTotal: 10,
    xpTotal7d: 0,
    xpTotal30d: 0,
    xpToNextLevel: 90,
    level: 1,
    levelName: 'Beginner',
    levelTier: 'WHITE',
  },
  rank: null,
  library: {
    gamesPlayed: 0,
    minutesPlayed: 0,
    favoritesCount: 30,
    recentlyPlayedCount: 0,
    favoritesBySystem: [{ systemCode: 'NES', gameCount: 30 }],
  },
  recentlyPlayed: [],
  favorites: { collectionGames: Array.from({ length: 14 }, (_, at) => favorite(at)) },
  collections: [],
  playlists: [],
  vantorUnlocks: [],
  recentAchievements: [],
  challenges: { attemptCount: 0, personalBestCount: 0, rainbowCount: 0, recentPersonalBests: [] },
} as unknown as UserProfile

const pageOpen = (apiVantor: IpcAnswers['apiVantor']) => {
  const core = ipcStandIn({ apiVantor })
  render(
    <MemoryRouter initialEntries={['/users?id=u1']}>
      <GamepadProvider>
        <Routes>
          <Route path="/users" element={<UserProfileRedirect />} />
          <Route path="/library/users" element={<UserProfilePage />} />
        </Routes>
      </GamepadProvider>
    </MemoryRouter>,
  )
  return core
}

beforeEach(() => {
  // Gives the components a ResizeObserver that can be created and used but never reports a size.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
})

test('whatever was stored, each tile of the banner stands once', () => {
  // Text is not an object, so it is treated as if nothing had been stored.
  expect(profileBannerLayoutNormalize('?')).toEqual(PROFILE_BANNER_LAYOUT_DEFAULT)
  // The second 'xp' is dropped, and so is 'toString', which is inherited and not a tile. 'games'
  // is already taken by the order and therefore leaves the hidden list. The missing title, prog
  // and unlocks are added at the end, and swap stays false because 1 is not true.
  expect(
    profileBannerLayoutNormalize({ order: ['xp', 'xp', 'toString', 'games'], hidden: ['games', 'favs'], swap: 1 }),
  ).toEqual({ order: ['xp', 'games', 'title', 'prog', 'unlocks'], hidden: ['favs'], swap: false, anchorTop: true })
})

test('a dragged tile takes the place of the one it is dropped on', () => {
  const orderAfter = (...move: [Parameters<typeof blockMove>[1], Parameters<typeof blockMove>[2]]) =>
    blockMove(PROFILE_BANNER_LAYOUT_DEFAULT, ...move).order
  // 'prog' is at index 1, so 'favs' goes in there and the others move back.
  expect(orderAfter('favs', 'prog')).toEqual(['title', 'favs', 'prog', 'unlocks', 'games'])
  // The index is found before the dragged tile is removed: 'games' is at 3, and in the shortened
  // list that place lies behind it. A tile dragged to the right thus lands after its target.
  expect(orderAfter('title', 'games')).toEqual(['prog', 'unlocks', 'games', 'title', 'favs'])
})

test('a player who does not exist is no failure, and a failure can be tried again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The first request fails and the one after the retry gets a 404, which the page must show as a
  // missing player and not as an error.
  const answers = [{ statusCode: 500, message: 'Down' }, { statusCode: 404 }]
  pageOpen({ userProfileGet: () => answers.shift() as never })
  await screen.findByText('Failed to load profile.')
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('This profile could not be found.')
})

test('favorites are shown page by page', async () => {
  const core = pageOpen({
    userProfileGet: () => profile,
    userProfileFavoritesGet: () => ({ collectionGames: [favorite(14)], gameCount: 30 }) as never,
  })
  await screen.findByText('1–14 of 30')
  fireEvent.click(screen.getByRole('button', { name: '2' }))
  await screen.findByText('Game 14')
  // The panel counts pages from 0 but the service from 1, so the chip "2" asks for page 2.
  expect(core.callsOf('apiVantor', 'userProfileFavoritesGet')[0]).toEqual(['u1', { page: 2, limit: 14 }])
})

/**
 * Filled by PlayerWatch at each of its renders, so the test can drive and examine the player from
 * outside the component tree.
 */
let player: PlaylistValue
function PlayerWatch() {
  player = usePlaylist()
  return null
}

test('the station shows what is on air until the player has joined it, whatever he hears meanwhile', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const track = (title: string) => ({ id: title, title, file: `https://music.example/${title}.wav` }) as Track
  // The station is on air with its first track, five seconds in.
  const station = {
    id: 'p1',
    name: 'Late Hours',
    type: 'RADIO',
    trackCount: 1,
    nowPlaying: { trackIndex: 0, offsetSec: 5, albumTrackId: 'Rooftops' },
  } as Playlist
  // One track stands in the list twice with the same id, which the comparison of queue and station
  // has to cope with.
  const tracks = [track('Rooftops'), track('Harbour'), track('Rooftops')]
  // The first attempt to join fails; the second delivers the tracks and starts at index 1, which
  // is Harbour.
  const answers = [
    { statusCode: 500, message: 'Out of order' },
    { tracks, playback: { trackIndex: 1, offsetSec: 5 } },
  ]
  ipcStandIn({
    apiBase: { eventCreate: () => ({}) as never },
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      playlistTracksGet: () => tracks,
      // The snapshot does not mention the station, so the panel keeps the nowPlaying of the
      // playlist.
      playlistsRadioBroadcastSnapshotGet: () => ({ items: [] }),
      playlistRadioTracksByPlaylistIdGet: () => answers.shift() as never,
      albumTrackRatingGet: () => ({ rating: null }),
      accountAchievementsEvaluate: () => ({}) as never,
    },
  })
  render(
    <PlaylistProvider>
      <PlayerWatch />
      <ProfileRadioPanel playlist={station} isOwnProfile={false} />
    </PlaylistProvider>,
  )
  await screen.findAllByText('Rooftops')
  // Another queue plays in the player before the station is joined. Its track is not one of the
  // station's, so the panel must not show it.
  await act(async () => void player.playlistLoadRadioTracks([track('Own Music')]))
  const joinPress = () => act(async () => fireEvent.click(screen.getByRole('button', { name: 'Play Late Hours' })))
  await joinPress()
  // The failed start has left the player's own queue untouched.
  expect(player.playlistCurrentTrack?.title).toBe('Own Music')
  expect(screen.queryByText('Own Music')).toBeNull()
  await joinPress()
  // Once joined, the track appears both as the description and as the current track.
  expect(await screen.findAllByText('Harbour')).toHaveLength(2)
})

test("the station's own line becomes the player's only when he writes something", async () => {
  ipcStandIn({
    apiBase: { eventCreate: () => ({}) as never },
    apiVantor: { playlistTracksGet: () => [], playlistsRadioBroadcastSnapshotGet: () => ({ items: [] }) },
  })
  const station = { id: 'p2', name: 'Late Hours', type: 'RADIO', description: 'Quiet nights' } as Playlist
  render(
    <PlaylistProvider>
      <ProfileRadioPanel playlist={station} isOwnProfile />
    </PlaylistProvider>,
  )
  // Runs one whole edit and returns what is stored afterwards. Without an argument the field is
  // left as it is, while an empty string clears it; the two must have different effects.
  const edit = (text?: string) => {
    fireEvent.click(screen.getByRole('button', { name: 'Edit description' }))
    const field = screen.getByRole('textbox', { name: 'Radio description' })
    if (text !== undefined) fireEvent.change(field, { target: { value: text } })
    fireEvent.blur(field)
    return localStorage.getItem('vantor.profile.radioDesc')
  }
  // Leaving the field unchanged must not store the station's line as the player's own.
  expect(edit()).toBeNull()
  expect(edit(' My own words ')).toBe('My own words')
  screen.getByText('My own words')
  // Clearing the field removes the entry, and the player's words go from the panel as well.
  expect(edit('')).toBeNull()
  expect(screen.queryByText('My own words')).toBeNull()
})
