import { createStore, type StoreApi } from 'zustand'
import { type TrackRatingType, UsageEntityType, UsageEventSource, UsageEventType } from '../../../common/enumerations'
import type { Album, Id, Track } from '../../../common/records'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import {
  type LoopMode,
  type PlayQueue,
  QUEUE_EMPTY,
  queueShuffleToggle,
  queueStep,
  queueTrackRemove,
  queueTracksAdd,
} from './playQueue'
import { type TrackRatingState, trackRatingFollow, trackRatingUpdate } from './trackRating'
import { trackSoundCreate } from './trackSound'

interface PlaylistData extends TrackRatingState {
  /** The element that plays. Screens read its position and write it to seek. */
  audioPlayer: HTMLAudioElement
  /** In the order in which it is played. */
  playlist: Track[]
  playlistCurrentTrackIndex: number
  isPlaying: boolean
  isMuted: boolean
  isShuffled: boolean
  /** 0 to 100. */
  volume: number
  loopMode: LoopMode
  /** In seconds. */
  elapsedTime: number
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
  /** Queues an album and returns how many of its tracks are new. */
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

const SKIP_SECONDS = 5
const LOOP_MODES: LoopMode[] = ['none', 'one', 'all']

interface PlaylistPlayerOptions {
  /** Whether the player bar shows itself when something is queued. */
  autoShowPlayerControls: boolean
}

/** A music player: a queue, and the sound of its current track. */
export function playlistPlayerCreate({ autoShowPlayerControls }: PlaylistPlayerOptions): PlaylistPlayer {
  let queue = QUEUE_EMPTY
  /** The queue behind a track that plays alone. */
  let queueSaved: PlayQueue | null = null
  /** How many tracks in a row could not be played. */
  let failedInRow = 0

  const sound = trackSoundCreate({
    onPlayingChange: (isPlaying) => store.setState({ isPlaying }),
    onPosition: (elapsedTime) => {
      if (elapsedTime > 0) failedInRow = 0
      store.setState({ elapsedTime })
    },
    onEnd: ({ hasFailed }) => {
      const { playlistIsolatedPlaybackRestore, playlistTrackNext } = store.getState()
      failedInRow = hasFailed ? failedInRow + 1 : 0
      if (queueSaved) playlistIsolatedPlaybackRestore()
      else if (queue.loopMode !== 'none' && failedInRow < queue.tracks.length) void playlistTrackNext()
      else {
        // Every track of the queue has failed in a row: without a stop they would be tried for ever.
        failedInRow = 0
        store.setState({ isPlaying: false })
      }
    },
  })

  const store = createStore<PlaylistValue>()((set, get) => {
    const queueSet = (changes: Partial<PlayQueue>) => {
      queue = { ...queue, ...changes }
      sound.element.loop = queue.loopMode === 'one'
      set({
        playlist: queue.tracks,
        playlistCurrentTrack: queue.tracks[queue.index] ?? null,
        playlistCurrentTrackIndex: queue.index,
        loopMode: queue.loopMode,
        isShuffled: queue.unshuffled !== null,
      })
    }
    /** Changes the queue and loads its current track, paused. If that track plays already, it plays on. */
    const queueHold = (changes: Partial<PlayQueue>) => {
      queueSet(changes)
      sound.hold(get().playlistCurrentTrack?.file)
    }
    /** Changes the queue and plays its current track. */
    const queuePlay = async (changes: Partial<PlayQueue>, startOffsetSec?: number) => {
      const { tracks, index } = { ...queue, ...changes }
      const track = tracks[index]
      // The file is asked for before everything else that a new track sets off.
      const started = track?.file ? sound.start(track.file, startOffsetSec) : undefined
      queueSet(changes)
      if ((await started) && track?.id) trackPlayRecord(track.id)
    }
    const trackStep = async (step: 1 | -1) => {
      if (queue.tracks.length > 0) await queuePlay(queueStep(queue, step))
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

    return {
      audioPlayer: sound.element,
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
        if (get().isPlaying) sound.pause()
        else if (get().playlistCurrentTrack) sound.play()
      },
      playerSkipBack: () => {
        sound.element.currentTime -= SKIP_SECONDS
      },
      playerSkipForward: () => {
        sound.element.currentTime += SKIP_SECONDS
      },
      playerToggleLoop: () =>
        queueSet({ loopMode: LOOP_MODES[(LOOP_MODES.indexOf(queue.loopMode) + 1) % LOOP_MODES.length]! }),
      playerSetLoopMode: (loopMode) => queueSet({ loopMode }),
      playerToggleMute: () => {
        sound.element.muted = !get().isMuted
        set({ isMuted: sound.element.muted })
      },
      playerVolumeUpdate: (volume) => {
        sound.element.volume = volume / 100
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
        if (!track.file || queue.tracks.some(({ id }) => id === track.id)) return false
        queueHold(queueTracksAdd(queue, [track]))
        controlsShowSelf()
        return true
      },
      playlistAlbumAdd: (album) => {
        const queued = new Set(queue.tracks.map(({ id }) => id))
        const tracks = album.tracks
          .filter(({ id, file }) => id && file && !queued.has(id))
          .map((track) => ({ ...track, album }))
        if (tracks.length > 0) {
          queueHold({ ...queueTracksAdd(queue, tracks), loopMode: 'all' })
          controlsShowSelf()
        }
        return tracks.length
      },
      playlistTrackAddAndPlay: async (
        track,
        { showPlayerControls = autoShowPlayerControls, isolated = false } = {},
      ) => {
        if (!track.file) return
        playerControlsToggle(showPlayerControls)
        if (isolated) {
          queueSaved ??= queue
          return queuePlay({ ...QUEUE_EMPTY, tracks: [track] })
        }
        const index = queue.tracks.findIndex(({ id }) => id === track.id)
        if (index >= 0) return queuePlay({ index })
        return queuePlay({ ...queueTracksAdd(queue, [track]), index: queue.tracks.length })
      },
      playlistIsolatedPlaybackRestore: () => {
        if (!queueSaved) return
        const restored = queueSaved
        queueSaved = null
        sound.pause()
        queueHold(restored)
      },
      playlistTrackRemove: (trackId) => {
        if (!queue.tracks.some(({ id }) => id === trackId)) return
        if (get().playlistCurrentTrack?.id === trackId) sound.pause()
        queueHold(queueTrackRemove(queue, trackId))
      },
      playlistTrackClear: () => {
        sound.pause()
        // Otherwise the queue behind a track that played alone would replace the next one.
        const { loopMode } = queueSaved ?? queue
        queueSaved = null
        queueHold({ ...QUEUE_EMPTY, loopMode })
      },
      playlistTrackNext: () => trackStep(1),
      playlistTrackPrevious: () => trackStep(-1),
      playlistTrackSet: (index) => queuePlay({ index }),
      playlistShuffle: () => {
        sound.pause()
        queueHold(queueShuffleToggle(queue))
      },
      playlistLoadRadioTracks: async (tracks, options) => {
        const playable = tracks.filter(({ file }) => file)
        if (playable.length === 0) {
          sound.pause()
          return queueHold({ ...QUEUE_EMPTY, loopMode: queue.loopMode })
        }
        controlsShowSelf()
        const index = Math.max(0, Math.min(options?.startIndex ?? 0, playable.length - 1))
        const isJoined = options?.startIndex !== undefined || options?.startOffsetSec !== undefined
        return queuePlay(
          { tracks: playable, index, loopMode: 'all', unshuffled: null },
          isJoined ? (options?.startOffsetSec ?? 0) : undefined,
        )
      },
      playlistCurrentTrackRatingUpdate: (rating) => trackRatingUpdate({ getState: get, setState: set }, rating),
    }
  })
  sound.element.volume = store.getState().volume / 100
  trackRatingFollow(store)

  return { store, pause: sound.pause, stop: sound.stop }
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
