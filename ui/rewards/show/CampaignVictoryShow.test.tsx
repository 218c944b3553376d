/*
 * Plays the victory show against a real playlist with fake timers and a song whose position is set
 * by hand. The setup lets the introduction pass while the player's own track is current, so every
 * test begins with the victory song just started. The tests then move the song or make it fail,
 * and look at the lit cards, the layers and the track that is current afterwards.
 */
import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Track } from '../../../common/records'
import { PlaylistProvider, usePlaylist } from '../../music/player/PlaylistProvider'
import type { PlaylistValue } from '../../music/player/playlistPlayer'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { CampaignVictoryShow } from './CampaignVictoryShow'
import { victorySetCardsBuild } from './victorySets'

const own = { id: 'own', title: 'Own', file: 'own.mp3' } as Track
const achieved = { id: 'a', title: 'Kettle Song', urlThumb: null, stars: 2, isRainbow: false, xp: 120 }
let player: PlaylistValue

/**
 * Copies the playlist's value out on every render. Tests must therefore read the variable after an
 * act, not keep an older value.
 */
function PlayerWatch() {
  player = usePlaylist()
  return null
}

/**
 * The async variant also lets promises settle between the timers, and act applies the state
 * changes that follow.
 */
const timePass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
/** The song stands there, out of 203 seconds. */
const songMove = (seconds: number) =>
  act(async () => {
    // The properties are defined on the element itself because duration cannot be assigned. They
    // are configurable so that the next call can define them again, and the event tells the
    // listeners about the new position.
    const audio = player.audioPlayer
    Object.defineProperty(audio, 'duration', { value: 203, configurable: true })
    Object.defineProperty(audio, 'currentTime', { value: seconds, configurable: true, writable: true })
    audio.dispatchEvent(new Event('timeupdate'))
  })
const litTitles = () => [...document.querySelectorAll('[data-lit] .victory-card-title')].map((card) => card.textContent)
const exitButton = () => screen.queryByRole('button', { name: 'Back to rewards' })

beforeEach(async () => {
  vi.useFakeTimers()
  ipcStandIn({
    apiBase: { eventCreate: () => ({}) as never },
    apiVantor: {
      accountAchievementsGet: () => ({ catalog: [], progression: null }),
      accountAchievementsEvaluate: () => ({}) as never,
      accountAchievementUnlocksGet: () => ({ unlocks: [] }),
      albumTrackRatingGet: () => ({ rating: null }),
    },
  })
  render(
    <PlaylistProvider>
      <PlayerWatch />
      <CampaignVictoryShow sets={victorySetCardsBuild([])} achievedSets={[achieved]} onLeave={() => undefined} />
    </PlaylistProvider>,
  )
  // Gives the player music of his own, which the show has to put aside and later return.
  act(() => void player.playlistTrackAdd(own))
  // The own track is still current after 6000 ms and replaced 100 ms later, so the song starts
  // only when the introduction is over.
  await timePass(6000)
  expect(player.playlistCurrentTrack?.id).toBe('own')
  await timePass(100)
  expect(player.playlistCurrentTrack?.title).toBe('Summit Trials Victory')
})
afterEach(() => vi.useRealTimers())

test('the show follows the song forwards and backwards, and what has ended stays ended', async () => {
  await songMove(4.5)
  expect(litTitles()).toEqual(['One More Coin', 'Kettle Song'])
  // Second 112 lies in the board's time from 110 to 125, and the stars are those of the achieved
  // set above.
  await songMove(112)
  expect(screen.getByRole('img', { name: '2 of 3 stars' })).toBeTruthy()
  // Second 190 is past the scattering at 185, for which the cards are gathered on a wall.
  await songMove(190)
  expect(document.querySelector('[data-wall]')).toBeTruthy()
  // Going back has to remove wall and board alike and light the card that belongs to second 50.
  await songMove(50)
  expect(document.querySelector('[data-wall], .victory-board')).toBeNull()
  expect(litTitles()).toEqual(['Tell the Mountain'])
  expect([exitButton(), document.querySelector('.victory-shield')]).toEqual([null, expect.anything()])

  // 0.2 seconds before the end already count as the end: the exit appears and the shield goes.
  await songMove(202.8)
  expect(exitButton()).toBeTruthy()
  expect(document.querySelector('.victory-shield')).toBeNull()
  // The player's own track is now current. Its position of 4.5 seconds must not light the cards
  // that the song lit there.
  await act(async () => player.playlistIsolatedPlaybackRestore())
  await songMove(4.5)
  expect(player.playlistCurrentTrack?.id).toBe('own')
  // The expected list has exactly one entry, the exit button, so a single lit title would fail it.
  expect([exitButton(), ...litTitles()]).toEqual([expect.anything()])
})

// The first case lets ten seconds pass without any sign of playing, the second sends an error from
// the audio element.
test.each([
  ['stays silent', () => timePass(10_000)],
  ['is broken', () => act(async () => void player.audioPlayer.dispatchEvent(new Event('error')))],
])('a song that %s ends the show, and the player has his own music back', async (_, songFail) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  await songFail()
  expect(exitButton()).toBeTruthy()
  expect(screen.getByText('The song could not be played.')).toBeTruthy()
  // The own track is back but paused, so the failure does not start music by itself.
  expect(player).toMatchObject({ isPlaying: false, playlistCurrentTrack: { id: 'own' } })
})
