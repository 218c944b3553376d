/*
 * Tests the playlist player through its store: the tests call the actions found in the state and
 * read the state back. Nothing is really loaded or played, so the helpers send the events with
 * which an audio element would report loading, pausing and ending. A command that starts a track
 * waits for such events, which is why it is handed to `started` instead of being awaited directly.
 * Every test begins with a new player and new IPC answers.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Album, Track } from '../../../common/records'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { type PlaylistPlayer, playlistPlayerCreate } from './playlistPlayer'

let core: IpcStandIn
let player: PlaylistPlayer
/**
 * Read anew at each call, because the store replaces its state object with every change.
 */
const state = () => player.store.getState()
const queue = () => state().playlist.map(({ id }) => id)

/**
 * A null file makes a track that cannot be played.
 */
const track = (id: string, file: string | null = `https://music.example/${id}.wav`) =>
  ({ id, file, title: id, duration: 60 }) as Track
const album = (...ids: string[]) => ({ id: 'album', title: 'Album', tracks: ids.map((id) => track(id)) }) as Album

/** Sends an event of the audio element, as the browser would, after setting what it would read there. */
function audioEventSend(event: string, fields: Partial<Record<'duration' | 'ended', unknown>> = {}) {
  const audio = state().audioPlayer
  // An own property hides the getter of the element's prototype. It must be configurable, since
  // later events set the same name again.
  for (const [name, value] of Object.entries(fields)) Object.defineProperty(audio, name, { value, configurable: true })
  audio.dispatchEvent(new Event(event))
}
/**
 * The command has already begun when it arrives here as an argument, so the events reach a player
 * that is waiting for them. The duration is 120 for any track, whatever its record says.
 */
async function started(command: Promise<void>) {
  audioEventSend('loadedmetadata', { duration: 120, ended: false })
  audioEventSend('canplaythrough')
  await command
}
/**
 * First the pause and the end of the current track, then the readiness of the one that follows.
 * The last line gives pending promises time to run.
 */
async function endReach() {
  audioEventSend('pause', { ended: true })
  audioEventSend('ended')
  audioEventSend('canplaythrough', { ended: false })
  await vi.waitFor(() => undefined)
}

beforeEach(() => {
  core = ipcStandIn({
    apiBase: { eventCreate: () => ({}) as never },
    apiVantor: {
      accountAchievementsEvaluate: () => ({}) as never,
      albumTrackRatingGet: () => ({ rating: null }),
      // Echoes the rating, so an accepted one comes back as it was sent.
      albumTrackRatingPut: (_, rating) => ({ rating }),
    },
  })
  player = playlistPlayerCreate({ autoShowPlayerControls: true })
})

test('an album is queued once, shows the player and waits for the press', () => {
  expect(state().audioPlayer.volume).toBe(0.5)
  // Three tracks are offered, but c has no file, so two are added. Adding them a second time gives
  // 0, and false for a single track.
  expect(state().playlistAlbumAdd({ ...album('a', 'b'), tracks: [track('a'), track('b'), track('c', null)] })).toBe(2)
  expect(state()).toMatchObject({ loopMode: 'all', isPlaying: false, playerControlsIsVisible: true })
  expect(state().playlistCurrentTrack).toMatchObject({ id: 'a', album: { title: 'Album' } })
  expect(state().playlistAlbumAdd(album('a', 'b'))).toBe(0)
  expect(state().playlistTrackAdd(track('b'))).toBe(false)
  expect(queue()).toEqual(['a', 'b'])
})

// With 'none' the player stops after the track and stays on it, although b is still in the queue.
test.each([
  { loopMode: 'all', next: 'b', isPlaying: true },
  { loopMode: 'none', next: 'a', isPlaying: false },
] as const)('after a track, loop mode $loopMode leads to $next', async ({ loopMode, next, isPlaying }) => {
  state().playlistAlbumAdd(album('a', 'b'))
  state().playerSetLoopMode(loopMode)
  await started(state().playlistTrackSet(0))
  await endReach()
  expect(state()).toMatchObject({ playlistCurrentTrack: { id: next }, isPlaying })
})

test('of two tracks that are wanted at once the last is heard, and none after a pause', async () => {
  const play = vi.spyOn(state().audioPlayer, 'play')
  // Not awaited yet: b is requested while a is still loading. The promise of a must settle even
  // though a is never heard.
  const first = state().playlistTrackAddAndPlay(track('a'))
  await started(state().playlistTrackAddAndPlay(track('b')))
  await first
  expect(play).toHaveBeenCalledTimes(1)
  expect(state().playlistCurrentTrack?.id).toBe('b')

  const third = state().playlistTrackAddAndPlay(track('c'))
  // The press comes before c has loaded, so the events sent afterwards must not start it.
  state().playerPlayPause()
  await started(third)
  expect(play).toHaveBeenCalledTimes(1)
  expect(state().isPlaying).toBe(false)
})

test('tracks that cannot be loaded, or whose server stays silent, are passed over for one round', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  state().playlistAlbumAdd(album('a', 'gone', 'silent', 'b'))
  await started(state().playlistTrackSet(0))
  audioEventSend('ended')
  expect(state().playlistCurrentTrack?.id).toBe('gone')
  audioEventSend('error')
  expect(state()).toMatchObject({ playlistCurrentTrack: { id: 'silent' }, isPlaying: true })
  // A sign of progress begins the wait of 15 seconds again. After 14 + 14 seconds the silent track
  // is still current, and one second later it is passed over.
  vi.advanceTimersByTime(14_000)
  audioEventSend('progress')
  vi.advanceTimersByTime(14_000)
  expect(state().playlistCurrentTrack?.id).toBe('silent')
  vi.advanceTimersByTime(1000)
  expect(state().playlistCurrentTrack?.id).toBe('b')

  audioEventSend('error')
  expect(state()).toMatchObject({ playlistCurrentTrack: { id: 'a' }, isPlaying: true })
  // The fourth failure in a row, after gone, silent and b. The queue has four tracks, so the round
  // is complete and the player stops instead of trying them forever.
  audioEventSend('error')
  expect(state()).toMatchObject({ playlistCurrentTrack: { id: 'a' }, isPlaying: false })
})

test('a radio whose files are gone ends after one round, counts no play and leaves no position behind', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Kept for later, as the promise must settle although no file ever loads.
  const playing = state().playlistLoadRadioTracks([track('a'), track('b')], { startOffsetSec: 40 })
  for (const id of ['a', 'b']) {
    expect(state().playlistCurrentTrack?.id).toBe(id)
    // The browser tells the position before it knows the file.
    audioEventSend('timeupdate')
    audioEventSend('error')
  }
  // The radio stays on its last track and does not go round to a again.
  expect(state().playlistCurrentTrack?.id).toBe('b')
  await playing
  expect(core.callsOf('apiBase', 'eventCreate')).toEqual([])

  // Cleared before it has loaded, so its offset of 40 seconds is still waiting. It must not be
  // applied to d, which is added next.
  void state().playlistLoadRadioTracks([track('c')], { startOffsetSec: 40 })
  state().playlistTrackClear()
  state().playlistTrackAdd(track('d'))
  expect(state().audioPlayer.currentTime).toBe(0)
})

// Removing the current last track moves to the new last one and pauses. Removing an earlier one
// shifts the index from 1 to 0 while b plays on, and an unknown id changes nothing.
test.each([
  { why: 'the current one at the end', current: 2, removed: 'c', left: ['a', 'b'], now: 'b', isPlaying: false },
  { why: 'an earlier one', current: 1, removed: 'a', left: ['b', 'c'], now: 'b', isPlaying: true },
  { why: 'a stranger', current: 1, removed: 'x', left: ['a', 'b', 'c'], now: 'b', isPlaying: true },
])('removing $why', async ({ current, removed, left, now, isPlaying }) => {
  state().playlistAlbumAdd(album('a', 'b', 'c'))
  await started(state().playlistTrackSet(current))
  state().playlistTrackRemove(removed)
  expect(queue()).toEqual(left)
  expect(state()).toMatchObject({
    playlistCurrentTrack: { id: now },
    playlistCurrentTrackIndex: left.indexOf(now),
    isPlaying,
  })
})

test('shuffling back gives the old order, with what was added meanwhile', () => {
  state().playlistAlbumAdd(album('a', 'b', 'c', 'd'))
  state().playlistShuffle()
  // Sorted because the shuffled order is random: only the contents can be compared.
  expect(queue().sort()).toEqual(['a', 'b', 'c', 'd'])
  state().playlistTrackAdd(track('e'))
  state().playlistShuffle()
  expect(queue()).toEqual(['a', 'b', 'c', 'd', 'e'])
})

test('a track that plays alone gives the first queue back, paused', async () => {
  state().playlistAlbumAdd(album('a', 'b'))
  await started(state().playlistTrackAddAndPlay(track('x'), { isolated: true, showPlayerControls: false }))
  // The second track that plays alone begins while the first still does. What is kept must remain
  // the queue of a and b, not the one holding x.
  await started(state().playlistTrackAddAndPlay(track('y'), { isolated: true }))
  expect(queue()).toEqual(['y'])
  await endReach()
  expect(queue()).toEqual(['a', 'b'])
  expect(state()).toMatchObject({ loopMode: 'all', isPlaying: false, playlistCurrentTrack: { id: 'a' } })
})

test('a queue that was cleared does not come back', async () => {
  state().playlistAlbumAdd(album('a', 'b'))
  await started(state().playlistTrackAddAndPlay(track('x'), { isolated: true }))
  // Clearing must also drop the queue set aside for x. Otherwise the end of c would bring a and b
  // back instead of leading on to d.
  state().playlistTrackClear()
  await started(state().playlistTrackAddAndPlay(track('c')))
  state().playlistTrackAdd(track('d'))
  await endReach()
  expect(queue()).toEqual(['c', 'd'])
  expect(state()).toMatchObject({ loopMode: 'all', playlistCurrentTrack: { id: 'd' } })
})

// The track without a file is left out, so index 7 is held to the last of three, c. An offset of
// 500 in a file of 120 seconds is held to 119.75, a quarter of a second before its end.
test.each([
  { options: { startIndex: 7 }, current: 'c', position: 0 },
  { options: { startOffsetSec: 500 }, current: 'a', position: 119.75 },
])('a radio is joined at $options', async ({ options, current, position }) => {
  await started(state().playlistLoadRadioTracks([track('a'), track('none', null), track('b'), track('c')], options))
  expect(state()).toMatchObject({ playlistCurrentTrack: { id: current }, elapsedTime: position })
})

test('pressing the same thumb takes the rating back, and a refusal restores what was there', async () => {
  state().playlistTrackAdd(track('a'))
  await state().playlistCurrentTrackRatingUpdate('LIKE')
  expect(state().playlistCurrentTrackUserRating).toBe('LIKE')
  // Replaces only the answer to the rating, so the next press is refused.
  core.answersAdd({ apiVantor: { albumTrackRatingPut: () => ({ statusCode: 500, message: 'Out of order' }) } })
  await state().playlistCurrentTrackRatingUpdate('LIKE')
  expect(state()).toMatchObject({
    playlistCurrentTrackUserRating: 'LIKE',
    playlistCurrentTrackRatingIsUpdating: false,
  })
  // The second call carries null: the same thumb did ask to remove the rating, and the LIKE seen
  // above was restored after the refusal.
  expect(core.callsOf('apiVantor', 'albumTrackRatingPut')).toEqual([
    ['a', 'LIKE'],
    ['a', null],
  ])
})
