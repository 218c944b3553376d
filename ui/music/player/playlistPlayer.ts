import { createStore, type StoreApi } from 'zustand'
import { type TrackRatingType, UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { Album, Id, Track } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { achievementsEvaluationSchedule, usageEventRecord } from '../../state/achievements/usageEvents'
import { uiLogAdd } from '../../state/log/uiLog'

export type LoopMode = 'none' | 'one' | 'all'

interface PlaylistData {
  /** The element that plays. Screens read its position and write it to seek. */
  audioPlayer: HTMLAudioElement
  /** In the order in which it is played. */
  playlist: Track[]
  playlistCurrentTrack: Track | null
  playlistCurrentTrackIndex: number
  isPlaying: boolean
  isMuted: boolean
  isShuffled: boolean
  /** 0 to 100. */
  volume: number
  loopMode: LoopMode
  /** In seconds. */
  elapsedTime: number
  playlistCurrentTrackUserRating: TrackRatingType | null
  playlistCurrentTrackRatingIsUpdating: boolean
  playerControlsIsVisible: boolean
  playlistControlsIsVisible: boolean
  discoveryControlsIsVisible: boolean
}

export interface PlaylistValue extends PlaylistData {
  playerPlayPause(): void
  playerSkipBack(): void
  playerSkipForward(): void
  playerToggleLoop(): void
  playerSetLoopMode(mode: LoopMode): void
  playerToggleMute(): void
  playerVolumeUpdate(volume: number): void
  playerControlsShow(): void
  playerControlsHide(): void
  playerControlsToggle(isVisible?: boolean): void
  playlistControlsHide(): void
  playlistControlsToggle(isVisible?: boolean): void
  discoveryControlsHide(): void
  discoveryControlsToggle(isVisible?: boolean): void
  /** Queues a track. False when it cannot be played or is queued already. */
  playlistTrackAdd(track: Track): boolean
  /** Queues an album and answers how many of its tracks are new. */
  playlistAlbumAdd(album: Album): number
  /** Isolated, the track plays alone, and the queue comes back when it has ended. */
  playlistTrackAddAndPlay(track: Track, options?: { showPlayerControls?: boolean; isolated?: boolean }): Promise<void>
  playlistIsolatedPlaybackRestore(): void
  playlistTrackRemove(trackId: Id): void
  playlistTrackClear(): void
  playlistTrackNext(): Promise<void>
  playlistTrackPrevious(): Promise<void>
  playlistTrackSet(index: number): Promise<void>
  playlistShuffle(): void
  /** Puts a radio in the place of the queue, and joins it where it is now. */
  playlistLoadRadioTracks(tracks: Track[], options?: { startIndex?: number; startOffsetSec?: number }): Promise<void>
  /** The rating that is there already is taken back. */
  playlistCurrentTrackRatingUpdate(rating: TrackRatingType): Promise<void>
}

export interface PlaylistPlayer {
  store: StoreApi<PlaylistValue>
  pause(): void
  /** Silence, for a player that goes away. */
  stop(): void
}

type Queue = Pick<PlaylistData, 'playlist' | 'playlistCurrentTrackIndex' | 'loopMode' | 'isShuffled'> & {
  playlistUnShuffled: Track[]
}

const SKIP_SECONDS = 5
const LOOP_MODES: LoopMode[] = ['none', 'one', 'all']

interface PlaylistPlayerOptions {
  /** Whether the player bar shows itself when something is queued. */
  autoShowPlayerControls: boolean
}

/** A music player: one audio element and its queue. */
export function playlistPlayerCreate({ autoShowPlayerControls }: PlaylistPlayerOptions): PlaylistPlayer {
  const audio = new Audio()
  /** The queue before it was shuffled. */
  let playlistUnShuffled: Track[] = []
  /** The queue behind a track that plays alone. */
  let queueSaved: Queue | null = null
  /** Ends the wait of a track that is still loading, when another one or silence is wanted. */
  let loading = new AbortController()

  const store = createStore<PlaylistValue>()((set, get) => {
    const queueSet = (playlist: Track[], index: number) => {
      const track = playlist[index] ?? null
      set({ playlist, playlistCurrentTrack: track, playlistCurrentTrackIndex: track ? index : 0 })
    }
    /** The same, with the current track ready in the element. One that is there already goes on. */
    const queueHold = (playlist: Track[], index: number) => {
      queueSet(playlist, index)
      const file = get().playlistCurrentTrack?.file
      if (audio.getAttribute('src') === (file ?? null)) return
      loading.abort()
      if (file) audio.src = file
      else audio.removeAttribute('src')
      set({ elapsedTime: 0 })
    }

    /** Starts the current track once it can be heard to its end without a break. */
    const trackStart = async (startOffsetSec?: number) => {
      const { playlistCurrentTrack: track } = get()
      if (!track?.file) return
      if (track.id) trackPlayRecord(track.id)
      loading.abort()
      loading = new AbortController()
      const isReady = loadWait(loading.signal)
      audio.src = track.file
      audio.load()
      set({ elapsedTime: 0 })
      if (!(await isReady)) return
      if (startOffsetSec !== undefined) {
        if (audio.duration > 0) audio.currentTime = Math.max(0, Math.min(startOffsetSec, audio.duration - 0.25))
        set({ elapsedTime: audio.currentTime })
      }
      elementPlay()
    }
    const elementPlay = () => {
      set({ isPlaying: true })
      audio.play().catch((error: Error) => {
        // Another track has taken its place.
        if (error.name === 'AbortError') return
        console.error('[AudioPlayer] The track cannot be played:', error)
        set({ isPlaying: false })
      })
    }

    const toggler = (name: 'playerControlsIsVisible' | 'playlistControlsIsVisible' | 'discoveryControlsIsVisible') => {
      return (isVisible = !get()[name]) => set({ [name]: isVisible })
    }
    const playerControlsToggle = toggler('playerControlsIsVisible')
    const playlistControlsToggle = toggler('playlistControlsIsVisible')
    const discoveryControlsToggle = toggler('discoveryControlsIsVisible')
    const controlsShowSelf = () => {
      if (autoShowPlayerControls) playerControlsToggle(true)
    }

    const tracksQueue = (tracks: Track[]) => {
      const { playlist, playlistCurrentTrackIndex, isShuffled } = get()
      // Without this, they would be gone once the queue is in order again.
      if (isShuffled) playlistUnShuffled = [...playlistUnShuffled, ...tracks]
      queueHold([...playlist, ...tracks], playlistCurrentTrackIndex)
      controlsShowSelf()
    }
    const trackSet = (index: number) => {
      queueSet(get().playlist, index)
      return trackStart()
    }
    const trackStep = async (step: 1 | -1) => {
      const { playlist, playlistCurrentTrackIndex: index } = get()
      if (playlist.length > 0) await trackSet((index + step + playlist.length) % playlist.length)
    }
    const loopModeSet = (loopMode: LoopMode) => {
      audio.loop = loopMode === 'one'
      set({ loopMode })
    }

    return {
      audioPlayer: audio,
      playlist: [],
      playlistCurrentTrack: null,
      playlistCurrentTrackIndex: 0,
      isPlaying: false,
      isMuted: false,
      isShuffled: false,
      volume: 50,
      loopMode: 'none',
      elapsedTime: 0,
      playlistCurrentTrackUserRating: null,
      playlistCurrentTrackRatingIsUpdating: false,
      playerControlsIsVisible: false,
      playlistControlsIsVisible: false,
      discoveryControlsIsVisible: false,

      playerPlayPause: () => {
        if (get().isPlaying) pause()
        else if (get().playlistCurrentTrack) elementPlay()
      },
      playerSkipBack: () => {
        audio.currentTime -= SKIP_SECONDS
      },
      playerSkipForward: () => {
        audio.currentTime += SKIP_SECONDS
      },
      playerToggleLoop: () => loopModeSet(LOOP_MODES[(LOOP_MODES.indexOf(get().loopMode) + 1) % LOOP_MODES.length]!),
      playerSetLoopMode: loopModeSet,
      playerToggleMute: () => {
        audio.muted = !get().isMuted
        set({ isMuted: audio.muted })
      },
      playerVolumeUpdate: (volume) => {
        audio.volume = volume / 100
        set({ volume })
      },
      playerControlsShow: () => playerControlsToggle(true),
      playerControlsHide: () => playerControlsToggle(false),
      playerControlsToggle,
      playlistControlsHide: () => playlistControlsToggle(false),
      playlistControlsToggle,
      discoveryControlsHide: () => discoveryControlsToggle(false),
      discoveryControlsToggle,

      playlistTrackAdd: (track) => {
        if (!track.file || get().playlist.some(({ id }) => id === track.id)) return false
        tracksQueue([track])
        return true
      },
      playlistAlbumAdd: (album) => {
        const queued = new Set(get().playlist.map(({ id }) => id))
        const tracks = album.tracks
          .filter(({ id, file }) => id && file && !queued.has(id))
          .map((track) => ({ ...track, album }))
        if (tracks.length > 0) {
          loopModeSet('all')
          tracksQueue(tracks)
        }
        return tracks.length
      },
      playlistTrackAddAndPlay: async (
        track,
        { showPlayerControls = autoShowPlayerControls, isolated = false } = {},
      ) => {
        if (!track.file) return
        playerControlsToggle(showPlayerControls)
        const { playlist, playlistCurrentTrackIndex, loopMode, isShuffled } = get()
        if (isolated) {
          queueSaved ??= { playlist, playlistCurrentTrackIndex, loopMode, isShuffled, playlistUnShuffled }
          playlistUnShuffled = []
          loopModeSet('none')
          set({ isShuffled: false })
          queueSet([track], 0)
          return trackStart()
        }
        const index = playlist.findIndex(({ id }) => id === track.id)
        if (index < 0 && isShuffled) playlistUnShuffled = [...playlistUnShuffled, track]
        queueSet(index < 0 ? [...playlist, track] : playlist, index < 0 ? playlist.length : index)
        return trackStart()
      },
      playlistIsolatedPlaybackRestore: () => {
        if (!queueSaved) return
        const { playlist, playlistCurrentTrackIndex, loopMode, isShuffled } = queueSaved
        playlistUnShuffled = queueSaved.playlistUnShuffled
        queueSaved = null
        pause()
        loopModeSet(loopMode)
        set({ isShuffled })
        queueHold(playlist, playlistCurrentTrackIndex)
      },
      playlistTrackRemove: (trackId) => {
        const { playlist, playlistCurrentTrackIndex: index } = get()
        const removed = playlist.findIndex(({ id }) => id === trackId)
        if (removed < 0) return
        const left = playlist.filter(({ id }) => id !== trackId)
        if (left.length === 0 || playlist[index]?.id === trackId) pause()
        const before = playlist.slice(0, index).filter(({ id }) => id === trackId).length
        queueHold(left, Math.max(0, Math.min(index - before, left.length - 1)))
      },
      playlistTrackClear: () => {
        pause()
        // Otherwise the queue behind a track that played alone would replace the next one.
        if (queueSaved) loopModeSet(queueSaved.loopMode)
        queueSaved = null
        playlistUnShuffled = []
        set({ isShuffled: false })
        queueHold([], 0)
      },
      playlistTrackNext: () => trackStep(1),
      playlistTrackPrevious: () => trackStep(-1),
      playlistTrackSet: trackSet,
      playlistShuffle: () => {
        const { playlist, isShuffled } = get()
        pause()
        if (!isShuffled) playlistUnShuffled = playlist
        set({ isShuffled: !isShuffled })
        queueHold(isShuffled ? playlistUnShuffled : shuffled(playlist), 0)
      },
      playlistLoadRadioTracks: async (tracks, options) => {
        const playable = tracks.filter(({ file }) => file)
        playlistUnShuffled = []
        set({ isShuffled: false })
        if (playable.length === 0) {
          pause()
          return queueHold([], 0)
        }
        loopModeSet('all')
        queueSet(playable, Math.max(0, Math.min(options?.startIndex ?? 0, playable.length - 1)))
        controlsShowSelf()
        const isJoined = options?.startIndex !== undefined || options?.startOffsetSec !== undefined
        return trackStart(isJoined ? (options?.startOffsetSec ?? 0) : undefined)
      },

      playlistCurrentTrackRatingUpdate: async (pressed) => {
        const { playlistCurrentTrack: track, playlistCurrentTrackUserRating: ratingBefore } = get()
        if (!track?.id) return
        const isCurrent = () => get().playlistCurrentTrack?.id === track.id
        const rating = pressed === ratingBefore ? null : pressed
        set({ playlistCurrentTrackUserRating: rating, playlistCurrentTrackRatingIsUpdating: true })
        try {
          const answer = serviceAnswerOrThrow(await ipc.apiVantor.albumTrackRatingPut(track.id, rating))
          if (isCurrent()) set({ playlistCurrentTrackUserRating: answer?.rating ?? null })
          if (answer?.rating) achievementsEvaluationSchedule()
        } catch (error) {
          if (isCurrent()) set({ playlistCurrentTrackUserRating: ratingBefore })
          ratingFailureLog('update', track.id, error)
        } finally {
          set({ playlistCurrentTrackRatingIsUpdating: false })
        }
      },
    }
  })

  /** Whether the file that is being loaded can be played. False when `signal` ends the wait. */
  function loadWait(signal: AbortSignal): Promise<boolean> {
    return new Promise((resolve) => {
      const once = { once: true, signal }
      audio.addEventListener('canplaythrough', () => resolve(true), once)
      const onError = () => {
        console.error('[AudioPlayer] The track cannot be loaded:', audio.error?.message)
        store.setState({ isPlaying: false })
        resolve(false)
      }
      audio.addEventListener('error', onError, once)
      signal.addEventListener('abort', () => resolve(false))
    })
  }

  function pause() {
    loading.abort()
    audio.pause()
    store.setState({ isPlaying: false })
  }

  const ratingLoad = async (trackId: Id) => {
    const isCurrent = () => store.getState().playlistCurrentTrack?.id === trackId
    try {
      const answer = serviceAnswerOrThrow(await ipc.apiVantor.albumTrackRatingGet(trackId))
      if (isCurrent()) store.setState({ playlistCurrentTrackUserRating: answer?.rating ?? null })
    } catch (error) {
      if (isCurrent()) ratingFailureLog('load', trackId, error)
    }
  }
  store.subscribe(({ playlistCurrentTrack: track }, { playlistCurrentTrack: trackBefore }) => {
    if (track?.id === trackBefore?.id) return
    store.setState({ playlistCurrentTrackUserRating: null })
    if (track?.id) void ratingLoad(track.id)
  })

  audio.volume = store.getState().volume / 100
  audio.addEventListener('timeupdate', () => store.setState({ elapsedTime: audio.currentTime }))
  audio.addEventListener('play', () => store.setState({ isPlaying: true }))
  audio.addEventListener('pause', () => {
    // The browser pauses at the end, too. What is next decides then.
    if (!audio.ended) store.setState({ isPlaying: false })
  })
  audio.addEventListener('ended', () => {
    const { loopMode, playlistIsolatedPlaybackRestore, playlistTrackNext } = store.getState()
    if (queueSaved) playlistIsolatedPlaybackRestore()
    else if (loopMode === 'none') store.setState({ isPlaying: false })
    else void playlistTrackNext()
  })

  return {
    store,
    pause,
    stop: () => {
      pause()
      audio.removeAttribute('src')
      audio.load()
    },
  }
}

function shuffled<Item>(items: readonly Item[]): Item[] {
  const list = [...items]
  for (let last = list.length - 1; last > 0; last--) {
    const other = Math.floor(Math.random() * (last + 1))
    ;[list[last], list[other]] = [list[other]!, list[last]!]
  }
  return list
}

function trackPlayRecord(trackId: Id): void {
  usageEventRecord({
    uid: `track-play-${trackId}`,
    source: UsageEventSource.APP,
    event: UsageEventType.TRACK_PLAY,
    entityType: UsageEntityType.TRACK,
    entityId: trackId,
  }).catch((error) => console.error('[AudioPlayer] The play could not be recorded:', error))
}

const ratingFailureLog = (what: 'load' | 'update', trackId: Id, error: unknown) =>
  uiLogAdd('error', `[AudioPlayer] track rating ${what} ${trackId}\n${error instanceof Error ? error.message : error}`)
