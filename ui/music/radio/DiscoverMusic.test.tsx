import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { NowPlaying, Playlist, RadioTracks, Track } from '../../../common/records'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { answerLater } from '../../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { PlaylistProvider, usePlaylist } from '../player/PlaylistProvider'
import type { PlaylistValue } from '../player/playlistPlayer'
import { AudioDiscovery } from './AudioDiscovery'
import { DiscoverMusic } from './DiscoverMusic'
import { RadioStationCard } from './RadioStationCard'
import { useRadioStationsStore } from './RadioStationsStore'

const onAir = (trackTitle: string) => ({ trackIndex: 0, offsetSec: 5, trackTitle, gameTitle: 'Golf' }) as NowPlaying
const nes = {
  id: 'nes',
  name: 'Pulse Wave',
  slug: 'radio-nes',
  type: 'RADIO',
  sourceType: 'SYSTEM',
  systemCodes: ['NES'],
  trackCount: 1,
  duration: 60,
  nowPlaying: onAir('Tee'),
} as Playlist
const own = { ...nes, id: 'own', name: 'Own', slug: 'own', sourceType: 'USER', userId: '1' } as Playlist
const track = (id: string) => ({ id, title: id, file: `https://music.example/${id}.wav`, duration: 60 }) as Track

let core: IpcStandIn
let player: PlaylistValue
function PlayerWatch() {
  player = usePlaylist()
  return null
}
const screenOpen = (content: React.ReactNode) =>
  render(
    <MemoryRouter>
      <PlaylistProvider>
        <PlayerWatch />
        {content}
      </PlaylistProvider>
      <AppToastHost />
    </MemoryRouter>,
  )

beforeEach(() => {
  core = ipcStandIn({
    apiAuth: { profileGet: () => ({ id: '1' }) as never },
    apiBase: { eventCreate: () => ({}) as never },
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      playlistsRadioGet: () => [nes, own],
      playlistsRadioBroadcastSnapshotGet: () => ({ items: [{ playlistId: 'nes', nowPlaying: onAir('Putt') }] }),
      playlistRadioTracksGet: () => ({ tracks: [track('a'), track('b')], playback: { trackIndex: 1, offsetSec: 5 } }),
      musicQuizEditionDailyCurrentGet: () => null as never,
      musicQuizEditionWeeklyCurrentGet: () => null as never,
      musicQuizEditionPersonalWeeklyCurrentGet: () => null as never,
      albumTrackRatingGet: () => ({ rating: null }),
      accountAchievementsEvaluate: () => ({}) as never,
    },
  })
  accountStoresClear()
})

test('a station takes the place of the queue once it has answered, and a refused one leaves queue and music', async () => {
  screenOpen(<DiscoverMusic variant="page" />)
  const card = await screen.findByRole('button', { name: /^Play ?Pulse Wave/ })
  await userEvent.click(card)
  await waitFor(() => expect(player.playlistCurrentTrack?.id).toBe('b'))
  expect(player).toMatchObject({ loopMode: 'all', playerControlsIsVisible: true })

  vi.spyOn(console, 'error').mockImplementation(() => {})
  core.answersAdd({ apiVantor: { playlistRadioTracksGet: () => ({ statusCode: 500, message: 'Out of order' }) } })
  await userEvent.click(card)
  expect(await screen.findByText('Pulse Wave could not be started. Out of order')).toBeTruthy()
  expect(player.playlist.map(({ id }) => id)).toEqual(['a', 'b'])
  expect(core.callsOf('apiLogger', 'logAdd')).toContainEqual(['error', '[DiscoverMusic] radio NES\nOut of order'])
})

test('a station that answers after the player has signed out does not play', async () => {
  const late = answerLater<RadioTracks>()
  core.answersAdd({ apiVantor: { playlistRadioTracksGet: late.answer } })
  screenOpen(<DiscoverMusic />)
  await userEvent.click(await screen.findByRole('button', { name: /^Play ?Pulse Wave/ }))
  act(accountStoresClear)
  await act(async () => late.resolve({ tracks: [track('a')] }))
  expect(player.playlist).toEqual([])
})

test('the list is loaded once, and what is on air every 45 s while a screen shows it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const callsOf = (method: 'playlistsRadioGet' | 'playlistsRadioBroadcastSnapshotGet') =>
    core.callsOf('apiVantor', method).length
  const { unmount } = screenOpen(
    <>
      <DiscoverMusic />
      <DiscoverMusic variant="page" />
    </>,
  )
  expect(await screen.findAllByText('Tee — Golf')).toHaveLength(4)
  await act(() => vi.advanceTimersByTimeAsync(45_000))
  expect(screen.getAllByText('Putt — Golf')).toHaveLength(2)
  core.answersAdd({
    apiVantor: {
      playlistsRadioBroadcastSnapshotGet: () => ({
        items: ['nes', 'own'].map((id) => ({ playlistId: id, nowPlaying: null })),
      }),
    },
  })
  await act(() => vi.advanceTimersByTimeAsync(45_000))
  expect(screen.queryByText(/— Golf/)).toBeNull()
  unmount()
  await vi.advanceTimersByTimeAsync(90_000)
  expect([callsOf('playlistsRadioGet'), callsOf('playlistsRadioBroadcastSnapshotGet')]).toEqual([1, 2])
  expect(useRadioStationsStore.getState()).toMatchObject({ sessionRefCount: 0, pollTimer: null })
})

test('a list that could not be loaded says so, and is there when the player comes back', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  core.answersAdd({ apiVantor: { playlistsRadioGet: () => ({ statusCode: 500, message: 'Out of order' }) } })
  const { unmount } = screenOpen(<DiscoverMusic />)
  expect(await screen.findByText('Could not load radio playlists. Try again later.')).toBeTruthy()
  unmount()
  core.answersAdd({ apiVantor: { playlistsRadioGet: () => [nes] } })
  screenOpen(<DiscoverMusic />)
  expect(await screen.findByText('Pulse Wave')).toBeTruthy()
})

test('without the profile all stations are there but those of the player, which the next poll brings', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(console, 'error').mockImplementation(() => {})
  core.answersAdd({ apiAuth: { profileGet: () => ({ statusCode: 500, message: 'Out of order' }) as never } })
  screenOpen(<DiscoverMusic variant="page" />)
  await screen.findByText('Pulse Wave')
  expect(screen.queryByText('Own')).toBeNull()
  core.answersAdd({ apiAuth: { profileGet: () => ({ id: '1' }) as never } })
  await act(() => vi.advanceTimersByTimeAsync(45_000))
  expect(useRadioStationsStore.getState().personalizedRadios.map(({ name }) => name)).toEqual(['Own'])
  expect(screen.getByText('Own')).toBeTruthy()
})

test('the drawer lists live stations only while it is open', async () => {
  screenOpen(<AudioDiscovery />)
  expect(core.callsOf('apiVantor', 'playlistsRadioGet')).toEqual([])
  act(() => player.discoveryControlsToggle())
  await userEvent.click(await screen.findByRole('button', { name: /^Play ?Pulse Wave/ }))
  await waitFor(() =>
    expect(player).toMatchObject({ discoveryControlsIsVisible: false, playerControlsIsVisible: true }),
  )
})

test('without the dial a card shows the tile of its system', () => {
  screenOpen(<RadioStationCard playlist={nes} systemCode="DREAMCAST" onClick={() => undefined} />)
  expect(screen.getByText('DC')).toBeTruthy()
  expect(screen.queryByText('MHz')).toBeNull()
})
