/*
 * Shows a player's radio station with its description, the track of the moment, a progress bar and
 * a play button. Two sources compete for what is shown: the service's broadcast snapshot, and the
 * local player once its queue is recognised as this station's. The broadcast is asked for at an
 * interval, and a local clock moves the position on between the answers. On the player's own
 * profile the description can be replaced by a line of his own, which is kept in localStorage.
 */
import { Headphones, Pencil, Play } from 'lucide-react'
import { type CSSProperties, type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { countText } from '../../../common/countText'
import type { Id, NowPlaying, Playlist, Track } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { IconButton } from '../../kit/buttons/IconButton'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { formatDuration, formatPlayTime } from '../../kit/format/formatters'
import { Spinner } from '../../kit/Spinner'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { broadcastSnapshotGet } from '../../music/radio/RadioStationsStore'
import { useRadioStationStart } from '../../music/radio/radioStationStart'
import { nowPlayingLabel, nowPlayingTrackFind, radioThumbUrl } from '../../music/radio/radioStations'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

/**
 * Read only where the description is editable, so the stored line does not appear on the stations
 * of other players.
 */
const DESCRIPTION_KEY = 'vantor.profile.radioDesc'
/**
 * The position does not wait for this interval, because useBroadcastPosition counts on every
 * second in between.
 */
const SNAPSHOT_INTERVAL_MS = 45_000

const tracksLoader = keyedLoaderCreate('[UserProfile] Radio tracks not loaded', async (playlistId: Id) =>
  apiListOrThrow(await answerWithin(ipc.apiVantor.playlistTracksGet(playlistId)), 'The service sent no tracks.'),
)

/**
 * Joins track title and game title, leaving out what is missing: with both it gives "Title —
 * Game", with one just that one. Without a track the result is an empty string, so callers can
 * fall through to the next text with ||.
 */
const trackLabel = (track: Track | null | undefined): string =>
  [track?.title, track?.album?.game?.title].filter(Boolean).join(' — ')

/** The player leaves out tracks without a file, and may have shuffled the others. */
function isQueueOf(tracks: Track[], queue: Track[]): boolean {
  // Compares by count and ids, not by order. Of three tracks with one lacking a file, the queue
  // must hold two entries, both with known ids. The count is taken from the list and not from the
  // set, so a station that has the same track twice is still recognised.
  const playable = tracks.filter(({ file }) => file)
  const ids = new Set(playable.map(({ id }) => id))
  return queue.length === playable.length && queue.every(({ id }) => ids.has(id))
}

interface ProfileRadioPanelProps {
  playlist: Playlist
  isOwnProfile: boolean
}

/** A player's station: what it plays at this moment, and the way to join it. */
export function ProfileRadioPanel({ playlist, isOwnProfile }: ProfileRadioPanelProps) {
  // While startingId is not null a start is under way, and the play button is disabled and shows
  // the spinner.
  const [startingId, start] = useRadioStationStart('[UserProfile]')
  const [isEditing, setIsEditing] = useState(false)
  // Until the tracks are there the list is empty, and a filled queue cannot match it, so the panel
  // keeps to the broadcast.
  const { value: tracks = [] } = useLoaded(tracksLoader, playlist.id)
  const onAir = useNowPlaying(playlist)
  const current = usePlaylist((player) => player.playlistCurrentTrack)
  const currentIndex = usePlaylist((player) => player.playlistCurrentTrackIndex)
  const queue = usePlaylist((player) => player.playlist)
  const isPlaying = usePlaylist((player) => player.isPlaying)
  const elapsedSec = usePlaylist((player) => player.elapsedTime)
  const broadcastSec = useBroadcastPosition(onAir)

  // Whoever has joined the station hears it at the player's own position.
  const isFollowing = current !== null && isQueueOf(tracks, queue)
  const shown = isFollowing ? current : nowPlayingTrackFind(tracks, onAir)
  // Zero stands for an unknown length: the times are then left out and the bar stays empty, which
  // also avoids a division by zero.
  const lengthSec = shown?.duration ?? 0
  // The clock can run past the end of a track before the next snapshot arrives, so the position is
  // capped: at 212 seconds into a track of 200 it shows 200 and a full bar. An unknown length
  // becomes infinity, as a cap of 0 would hold the position at the start.
  const positionSec = Math.min(
    isFollowing && isPlaying ? elapsedSec : broadcastSec,
    lengthSec || Number.POSITIVE_INFINITY,
  )
  // A follower gets the next entry of his own queue, which may be shuffled; everybody else gets
  // the one after the broadcast index. After the last track this is undefined and the line is left
  // out.
  const next = isFollowing ? queue[(currentIndex ?? 0) + 1] : onAir && tracks[onAir.trackIndex + 1]
  const nowText = trackLabel(shown) || nowPlayingLabel(onAir)
  // The order of preference is the joined track, then the broadcast label, then the station's own
  // description. An empty label counts as missing.
  const description = (isFollowing && trackLabel(current)) || nowPlayingLabel(onAir) || playlist.description
  const picture = shown && radioThumbUrl(shown as Parameters<typeof radioThumbUrl>[0])
  const { trackCount, duration } = playlist

  return (
    <div className="profile-radio">
      <span className="profile-radio-picture">
        <FallbackPicture url={picture}>
          <Headphones size={40} aria-hidden />
        </FallbackPicture>
      </span>
      <div className="profile-radio-station">
        <h3 className="truncate font-semibold text-bright text-lg">{playlist.name}</h3>
        <RadioDescription
          text={description || 'Tap play to start this station'}
          isEditable={isOwnProfile}
          isEditing={isEditing}
          onEditing={setIsEditing}
        />
        <p className="mt-2 flex gap-3 text-steel text-xs">
          {onAir && <span className="font-semibold text-red-400">● On air</span>}
          {formatPlayTime(duration)} · {countText(trackCount ?? 0, 'track')}
        </p>
      </div>
      <div className="profile-radio-track">
        <p className="flex justify-between text-2xs text-hint">
          Now playing
          {lengthSec > 0 && (
            <span className="tabular-nums">
              {formatDuration(Math.floor(positionSec))} / {formatDuration(lengthSec)}
            </span>
          )}
        </p>
        <span
          className="profile-bar"
          style={{ '--filled': `${lengthSec ? (100 * positionSec) / lengthSec : 0}%` } as CSSProperties}
        />
        {nowText && <p className="truncate text-bright text-sm">{nowText}</p>}
        {next && <p className="truncate text-steel text-xs">Up next · {trackLabel(next)}</p>}
      </div>
      <button
        type="button"
        title={`Play ${playlist.name}`}
        aria-label={`Play ${playlist.name}`}
        className="profile-radio-play"
        disabled={startingId !== null || isEditing}
        onClick={() => start(playlist)}
      >
        {startingId === null ? <Play size={20} fill="currentColor" aria-hidden /> : <Spinner size={18} />}
      </button>
    </div>
  )
}

/** What the station plays, asked for anew as long as it is on air. */
function useNowPlaying(playlist: Playlist): NowPlaying | null {
  /** Undefined until it is known, null once the station has gone off the air. */
  const [snapshot, setSnapshot] = useState<NowPlaying | null>()
  // Reduced to a boolean so that a new nowPlaying object for the same station does not restart the
  // effect and its timer.
  const isOnAir = Boolean(playlist.nowPlaying)
  useEffect(() => {
    // Forgets the answer for the previous station, which would otherwise be shown for the new one
    // until its first snapshot.
    setSnapshot(undefined)
    if (!isOnAir) return
    // Cleared on cleanup, so an answer that arrives after a change of station or after unmounting
    // is dropped.
    let isShown = true
    const ask = () =>
      broadcastSnapshotGet().then(
        (items) => {
          // The snapshot covers several stations. One that is missing from it keeps what was known
          // before; only an entry whose nowPlaying is null takes the station off the air.
          const item = items.find(({ playlistId }) => playlistId === playlist.id)
          if (isShown && item) setSnapshot(item.nowPlaying)
        },
        // After a failed request, the position goes on by this computer's clock until the next one.
        () => undefined,
      )
    // The first request goes out at once, since setInterval waits a full interval before its first
    // call.
    void ask()
    const timer = setInterval(ask, SNAPSHOT_INTERVAL_MS)
    return () => {
      isShown = false
      clearInterval(timer)
    }
  }, [playlist.id, isOnAir])
  // The nowPlaying that came with the playlist bridges the time up to the first answer. A null
  // must not fall back to it, or a station that has gone off the air would seem to play on.
  return snapshot === undefined ? (playlist.nowPlaying ?? null) : snapshot
}

/** Seconds into the track that is on air, by a clock between two answers of the service. */
function useBroadcastPosition(onAir: NowPlaying | null): number {
  const [positionSec, setPositionSec] = useState(0)
  const offsetSec = onAir?.offsetSec
  // biome-ignore lint/correctness/useExhaustiveDependencies: another track begins its clock anew.
  useEffect(() => {
    // Sets the new position at once instead of showing the old track's value until the first tick.
    // Off the air it goes back to 0 and no timer is started.
    setPositionSec(offsetSec ?? 0)
    if (offsetSec === undefined) return
    const startedAt = Date.now()
    // Measures from the start time and does not add up ticks, so late or skipped ticks cause no
    // drift. With an offset of 5, three seconds later the position is 8.
    const timer = setInterval(() => setPositionSec(offsetSec + (Date.now() - startedAt) / 1000), 1000)
    return () => clearInterval(timer)
  }, [offsetSec, onAir?.trackIndex, onAir?.albumTrackId])
  return positionSec
}

interface RadioDescriptionProps {
  /** Shown until the player has written a line of his own. */
  text: string
  isEditable: boolean
  isEditing: boolean
  onEditing: (isEditing: boolean) => void
}

function RadioDescription({ text, isEditable, isEditing, onEditing }: RadioDescriptionProps) {
  // Read from storage once, when the component mounts; afterwards editEnd keeps the state and the
  // storage in step.
  const [stored, setStored] = useState(() => (isEditable && localStorage.getItem(DESCRIPTION_KEY)) || null)
  // A ref and not state, because the blur that follows the key press reads it before another
  // render could take place.
  const isCancelled = useRef(false)
  const pencilRef = useRef<HTMLButtonElement>(null)
  const shown = (isEditable && stored) || text
  const onKeyDown = (event: KeyboardEvent<HTMLTextAreaElement>) => {
    // Keeps typing from reaching key handlers of the React parents.
    event.stopPropagation()
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    event.preventDefault()
    isCancelled.current = event.key === 'Escape'
    // Both keys end the edit through the blur handler, the same way as a click elsewhere, so
    // saving is decided in editEnd alone.
    event.currentTarget.blur()
    // The pencil button does not exist while the text field is shown. The focus waits for the next
    // frame, when the button has been rendered again.
    requestAnimationFrame(() => pencilRef.current?.focus())
  }
  const editEnd = ({ value, defaultValue }: HTMLTextAreaElement) => {
    onEditing(false)
    // The default text changes with every track, so it is stored only when the player has edited it.
    if (isCancelled.current || value === defaultValue) return
    // A line of only spaces becomes empty, which removes the stored entry and brings the station's
    // text back.
    const line = value.trim()
    if (line) localStorage.setItem(DESCRIPTION_KEY, line)
    else localStorage.removeItem(DESCRIPTION_KEY)
    setStored(line || null)
  }
  if (isEditing) {
    return (
      <textarea
        aria-label="Radio description"
        rows={2}
        defaultValue={shown}
        className="profile-radio-edit"
        ref={(field) => {
          // An inline ref function can be called again after a render, and the panel renders anew
          // as its clock ticks. Without this check the text would be selected again while the
          // player is typing.
          if (document.activeElement !== field) field?.select()
        }}
        onKeyDown={onKeyDown}
        onBlur={({ target }) => editEnd(target)}
      />
    )
  }
  return (
    <p className="flex items-center gap-2 text-sm text-steel">
      <span className="truncate">{shown}</span>
      {isEditable && (
        <IconButton
          ref={pencilRef}
          label="Edit description"
          className="profile-radio-pencil"
          onClick={() => {
            // An earlier Escape leaves the mark set, and without this reset the next edit would be
            // dropped on blur.
            isCancelled.current = false
            onEditing(true)
          }}
        >
          <Pencil size={14} />
        </IconButton>
      )}
    </p>
  )
}
