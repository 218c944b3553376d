import { Check, ListPlus, Play, Plus } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { Album, Track } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { PlainButton } from '../../kit/ComponentKit'
import { formatDuration } from '../../kit/format/formatters'
import { usePlaylist } from '../../music/player/PlaylistProvider'

export function AlbumTrackList({ album }: { album: Album }) {
  const playlist = usePlaylist((player) => player.playlist)
  const albumAdd = usePlaylist((player) => player.playlistAlbumAdd)
  if (album.tracks.length === 0) return <p className="album-note">No tracks found</p>
  const queued = new Set(playlist.map(({ id }) => id))
  const isQueued = album.tracks.every(({ id }) => !id || queued.has(id))
  return (
    <>
      <div className="album-tracks-header">
        <span>Tracks · {album.tracks.length}</span>
        <PlainButton
          size="small"
          aria-label="Add all tracks of the album to the queue"
          title={
            isQueued
              ? 'All tracks from this album are already in the queue'
              : 'Add all tracks from this album to the queue'
          }
          disabled={isQueued}
          onClick={() => albumAdd(album)}
        >
          <ListPlus size={14} aria-hidden /> Add all
        </PlainButton>
      </div>
      <div className="album-tracks">
        {album.tracks.map((track) => (
          <AlbumTrackRow key={track.id} albumTrack={track} album={album} />
        ))}
      </div>
    </>
  )
}

const ADDED_MS = 1500

function AlbumTrackRow({ albumTrack, album }: { albumTrack: Track; album: Album }) {
  const { title, duration, file } = albumTrack
  const track: Track = { ...albumTrack, album }
  const isQueued = usePlaylist((player) => player.playlist.some(({ id }) => id === track.id))
  const isCurrent = usePlaylist((player) => player.playlistCurrentTrack?.id === track.id)
  const trackAdd = usePlaylist((player) => player.playlistTrackAdd)
  const trackPlay = usePlaylist((player) => player.playlistTrackAddAndPlay)
  const [isJustAdded, setIsJustAdded] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const add = () => {
    if (!trackAdd(track)) return
    setIsJustAdded(true)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setIsJustAdded(false), ADDED_MS)
  }
  return (
    <div className="album-track" data-current={isCurrent || undefined}>
      <span className="min-w-0 flex-1">
        <span className="album-track-title block truncate">{title}</span>
        <span className="album-track-album block truncate">{album.title}</span>
      </span>
      <span className="album-track-end">
        <span className="album-track-length">{formatDuration(duration)}</span>
        <span className="album-track-actions">
          <IconButton label={`Play ${title}`} disabled={!file} onClick={() => trackPlay(track)}>
            <Play className="fill-current" aria-hidden />
          </IconButton>
          <IconButton
            label={isQueued ? `${title} is already in the queue` : `Add ${title} to queue`}
            disabled={!file || isQueued}
            onClick={add}
          >
            {isQueued || isJustAdded ? <Check aria-hidden /> : <Plus aria-hidden />}
          </IconButton>
        </span>
      </span>
    </div>
  )
}
