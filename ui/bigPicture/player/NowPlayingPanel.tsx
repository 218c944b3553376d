/*
 * Draws the current track with its picture, origin, progress and playback modes, all read from the
 * playlist provider. It handles no input: the play mode menu is created by the parent, which feeds
 * it actions, and is only drawn here while it is open.
 */
import { gamePortraitCoverUrl } from '../../game/GameAssetSelect'
import { PreviewImage } from '../../kit/covers/PreviewImage'
import { formatDuration } from '../../kit/format/formatters'
import { HalloweenOnAirBadge } from '../../music/halloween/HalloweenOnAirBadge'
import { isHalloweenTrack } from '../../music/player/isHalloweenTrack'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { EqualizerBars } from './EqualizerBars'
import { PlayModeMenu, type usePlayModeMenu } from './PlayModeMenu'

/**
 * `none` has no text, so no chip is drawn for it.
 */
const REPEAT_TEXTS = { none: undefined, all: 'Repeat all', one: 'Repeat one' }

/** The track that plays, as large as a record sleeve. */
export function NowPlayingPanel({ menu }: { menu: ReturnType<typeof usePlayModeMenu> }) {
  const { playlistCurrentTrack: track, audioPlayer, elapsedTime, isPlaying, isShuffled, loopMode } = usePlaylist()
  // The empty object lets `album` be undefined instead of failing when there is no track.
  const { album } = track ?? {}
  // An audio element reports NaN until its metadata is loaded, and Infinity for an unbounded
  // stream. The stored duration stands in for both, and 0 where that is missing too.
  const duration = Number.isFinite(audioPlayer.duration) ? audioPlayer.duration : (track?.duration ?? 0)
  // A duration of 0 gives 0 and avoids the division. Otherwise 45 of 180 seconds gives 25; 200 of
  // 180 would give 111 and is held at 100, so the bar can't outgrow its track.
  const progress = duration > 0 ? Math.min(100, (100 * elapsedTime) / duration) : 0
  const title = track?.title || 'Untitled track'
  const repeat = REPEAT_TEXTS[loopMode]
  // The menu is tested against null because a cursor of 0 is its first item, and open.
  return (
    <div className="bp-now">
      <p className="bp-eyebrow flex items-center gap-3">
        Now playing {isHalloweenTrack(track) && <HalloweenOnAirBadge />}
      </p>
      <div className="bp-now-art">
        <PreviewImage
          urlVideoPreview={track?.urlVideoPreview}
          urlThumb={track?.urlThumb || gamePortraitCoverUrl(album?.game)}
          className="size-full"
        />
      </div>
      <h2 className="line-clamp-2 font-bold text-bright text-lg">
        {album?.title ? `${album.title} — ${title}` : title}
      </h2>
      <p className="truncate">
        From <b className="text-bright">{album?.game?.title || album?.title}</b>
        {album?.game?.systemCode && ` · ${album.game.systemCode}`}
      </p>
      <div className="bp-progress flex-none">
        <span style={{ width: `${progress}%` }} />
      </div>
      <p className="flex justify-between text-xs tabular-nums">
        <span>{formatDuration(elapsedTime)}</span>
        <span>{formatDuration(duration)}</span>
      </p>
      {menu.cursor !== null && <PlayModeMenu menu={menu} />}
      <div className="flex flex-wrap gap-2">
        <span className="bp-chip flex items-center gap-2">
          {isPlaying ? (
            <>
              <EqualizerBars /> Playing
            </>
          ) : (
            'Paused'
          )}
        </span>
        {repeat && <span className="bp-chip">{repeat}</span>}
        {isShuffled && <span className="bp-chip">Shuffle on</span>}
      </div>
    </div>
  )
}
