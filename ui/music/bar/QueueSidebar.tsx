import { Play, Trash2, X } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { countText } from '../../../common/countText'
import type { Track } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { CountBadge } from '../../kit/CountBadge'
import { PreviewImage } from '../../kit/covers/PreviewImage'
import { formatDuration } from '../../kit/format/formatters'
import { usePlaylist } from '../player/PlaylistProvider'
import { GameLink } from './GameLink'
import { PlayingBars } from './PlayingBars'

/** How much of the track before the current one stays in view when the queue opens. */
const ROW_HEIGHT = 46

/** The music player's queue, along the right edge of the library. */
export function QueueSidebar() {
  const isVisible = usePlaylist((player) => player.playlistControlsIsVisible)
  // A radio station brings up to eighty rows. Out of sight, they would only hold up its first sound.
  const [isDrawn, setIsDrawn] = useState(isVisible)
  if (isVisible && !isDrawn) setIsDrawn(true)
  return (
    <aside
      className="music-queue"
      aria-label="Queue"
      data-visible={isVisible || undefined}
      inert={!isVisible}
      onTransitionEnd={({ target, currentTarget }) => {
        if (target === currentTarget) setIsDrawn(isVisible)
      }}
    >
      {isDrawn && <Queue />}
    </aside>
  )
}

function Queue() {
  const playlist = usePlaylist((player) => player.playlist)
  const clear = usePlaylist((player) => player.playlistTrackClear)
  const hide = usePlaylist((player) => player.playlistControlsHide)
  const listRef = useRef<HTMLDivElement>(null)
  // Scrolls to the current track: a radio station is joined in the middle of its list.
  useLayoutEffect(() => {
    const list = listRef.current
    const row = list?.querySelector('[data-current]')
    if (list && row) list.scrollTop = row.getBoundingClientRect().top - list.getBoundingClientRect().top - ROW_HEIGHT
  }, [])
  return (
    <>
      <header className="music-queue-header">
        <h2>Queue</h2>
        <CountBadge count={playlist.length} />
        <span className="flex-1" />
        {playlist.length > 0 && (
          <IconButton label="Clear playlist" onClick={clear}>
            <Trash2 aria-hidden />
          </IconButton>
        )}
        <IconButton label="Close queue" onClick={hide}>
          <X aria-hidden />
        </IconButton>
      </header>
      <QueueSource />
      {playlist.length === 0 ? (
        <div className="music-queue-empty">
          <p className="text-bright">Your queue is empty</p>
          <p>Add tracks from a game soundtrack</p>
        </div>
      ) : (
        <>
          <p className="music-queue-heading">
            Up next <span>{countText(playlist.length, 'track')}</span>
          </p>
          <div ref={listRef} className="music-queue-list">
            {playlist.map((track, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a radio can play a track twice.
              <QueueTrackRow key={`${track.id} ${index}`} track={track} index={index} />
            ))}
          </div>
        </>
      )}
    </>
  )
}

function QueueSource() {
  const playlist = usePlaylist((player) => player.playlist)
  const index = usePlaylist((player) => player.playlistCurrentTrackIndex)
  const track = usePlaylist((player) => player.playlistCurrentTrack)
  const game = track?.album?.game
  const left = playlist.slice(index + 1)
  const secondsLeft = left.reduce((sum, { duration }) => sum + (duration || 0), 0)
  return (
    <div className="music-queue-source">
      <GameLink track={track} className="music-queue-cover" label={game ? `Open ${game.title}` : undefined}>
        <PreviewImage
          urlVideoPreview={track?.urlVideoPreview}
          urlThumb={track?.urlThumb || game?.urlTitle}
          playVideo={false}
          className="size-full"
          fallback="SQ"
        />
      </GameLink>
      <div className="min-w-0 flex-1">
        <p className="text-steel text-xs">Soundtrack</p>
        <GameLink track={track} className="block max-w-full truncate font-semibold text-bright text-compact">
          {game?.title || track?.album?.title || 'No source selected'}
        </GameLink>
      </div>
      <p className="text-steel text-xs tabular-nums">
        {formatDuration(secondsLeft)} · {left.length} left
      </p>
    </div>
  )
}

function QueueTrackRow({ track, index }: { track: Track; index: number }) {
  const currentIndex = usePlaylist((player) => player.playlistCurrentTrackIndex)
  const isPlaying = usePlaylist((player) => player.isPlaying)
  const trackSet = usePlaylist((player) => player.playlistTrackSet)
  const remove = usePlaylist((player) => player.playlistTrackRemove)
  const isCurrent = index === currentIndex
  const title = track.title?.trim()
  return (
    <div className="music-row" data-current={isCurrent || undefined} data-played={index < currentIndex || undefined}>
      <button
        type="button"
        className="music-row-play"
        aria-current={isCurrent || undefined}
        onClick={() => trackSet(index)}
      >
        <span className="music-row-lead">
          {isCurrent && isPlaying ? <PlayingBars /> : <span className="music-row-number">{index + 1}</span>}
          {!isCurrent && <Play size={14} className="music-row-icon" aria-hidden />}
        </span>
        <span className="music-row-tile" aria-hidden>
          {(title || 'TR').slice(0, 2).toUpperCase()}
        </span>
        <span className="min-w-0 flex-1">
          <span className="music-row-title block truncate">{track.title}</span>
          <span className="music-row-source block truncate">{track.album?.game?.title || track.album?.title}</span>
        </span>
        <span className="music-row-length">{track.duration ? formatDuration(track.duration) : ''}</span>
      </button>
      <IconButton label={`Remove ${track.title}`} className="music-row-remove" onClick={() => remove(track.id)}>
        <X aria-hidden />
      </IconButton>
    </div>
  )
}
