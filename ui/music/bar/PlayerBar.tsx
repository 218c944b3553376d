import {
  Disc3,
  ListMusic,
  type LucideIcon,
  Music,
  Pause,
  Play,
  Repeat,
  Repeat1,
  Shuffle,
  SkipBack,
  SkipForward,
  ThumbsDown,
  ThumbsUp,
  Volume2,
  VolumeX,
  X,
} from 'lucide-react'
import { useRef } from 'react'
import { useLocation } from 'react-router'
import { TrackRatingType } from '../../../common/enumerations'
import { buttonFocusKeep } from '../../input/buttonFocusKeep'
import { focusRemember } from '../../input/focusSteering'
import { PreviewImage } from '../../kit/covers/PreviewImage'
import { formatDuration } from '../../kit/format/formatters'
import { RangeSlider } from '../../kit/RangeSlider'
import { Tooltip } from '../../kit/Tooltip'
import { useCampaignRewardsPreview } from '../../state/account/useCampaignRewardsPreview'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { isHalloweenTrack } from '../player/isHalloweenTrack'
import { usePlaylist, usePlaylistControls } from '../player/PlaylistProvider'
import { isVictoryTrack } from '../player/victoryTrack'
import { GameLink } from './GameLink'
import { PlayingBars } from './PlayingBars'
import { useDragShare } from './useDragShare'
import './music.css'

const MUSIC_PAGE = '/library/music/'

/** The music player along the bottom of the window. */
export function PlayerBar() {
  const canSeekVictory = useCampaignRewardsPreview()
  // The victory show follows its song, and with the bar the player would skip parts of it.
  const isVisible = usePlaylist(
    ({ playerControlsIsVisible, playlistCurrentTrack }) =>
      playerControlsIsVisible && (canSeekVictory || !isVictoryTrack(playlistCurrentTrack)),
  )
  const isEvent = usePlaylist((player) => isHalloweenTrack(player.playlistCurrentTrack))
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, a running game only keeps the keys.
    <div
      className="music-bar-place"
      data-visible={isVisible || undefined}
      inert={!isVisible}
      onMouseDown={buttonFocusKeep}
    >
      <section aria-label="Music player" className="music-bar" data-event={isEvent || undefined}>
        <NowPlaying />
        <Transport />
        <SideControls />
      </section>
    </div>
  )
}

function NowPlaying() {
  const track = usePlaylist((player) => player.playlistCurrentTrack)
  const isPlaying = usePlaylist((player) => player.isPlaying && player.playlist.length > 0)
  const game = track?.album?.game
  const composer = game?.gameComposers?.[0]?.composer.name
  return (
    <div className="music-now">
      <GameLink track={track} className="music-cover" label={game ? `Open ${game.title}` : undefined}>
        <PreviewImage
          urlVideoPreview={track?.urlVideoPreview}
          urlThumb={track?.urlThumb || game?.urlTitle}
          playVideo={false}
          className="size-full"
          fallback={<Music size={20} aria-hidden />}
        />
        {isPlaying && <PlayingBars />}
      </GameLink>
      <div className="min-w-0">
        <p className="music-title">{track?.title ?? 'No track selected'}</p>
        <p className="music-source">
          {game?.systemCode && <span className="music-chip">{game.systemCode}</span>}
          {track ? (
            <span className="truncate">
              <GameLink track={track}>{game?.title || track.album?.title}</GameLink>
              {composer && ` · ${composer}`}
            </span>
          ) : (
            'Pick a soundtrack from any game'
          )}
        </p>
      </div>
    </div>
  )
}

const loopLooks = {
  none: { Icon: Repeat, label: 'Loop: off' },
  one: { Icon: Repeat1, label: 'Loop: this track' },
  all: { Icon: Repeat, label: 'Loop: all tracks' },
}

function Transport() {
  const player = usePlaylistControls()
  const { isPlaying, isShuffled, loopMode } = player
  const isDisabled = player.playlist.length === 0
  const { Icon: LoopIcon, label: loopLabel } = loopLooks[loopMode]
  return (
    <div className="music-transport">
      <div className="flex items-center gap-2">
        <BarButton
          icon={Shuffle}
          label="Shuffle"
          isActive={isShuffled}
          isDisabled={isDisabled}
          onClick={player.playlistShuffle}
        />
        <BarButton
          icon={SkipBack}
          label="Previous track"
          isDisabled={isDisabled}
          onClick={player.playlistTrackPrevious}
        />
        <button
          type="button"
          className="music-play"
          aria-label={isPlaying ? 'Pause' : 'Play'}
          disabled={isDisabled}
          onClick={player.playerPlayPause}
        >
          {isPlaying ? <Pause className="fill-current" aria-hidden /> : <Play className="fill-current" aria-hidden />}
        </button>
        <BarButton icon={SkipForward} label="Next track" isDisabled={isDisabled} onClick={player.playlistTrackNext} />
        <BarButton
          icon={LoopIcon}
          label={loopLabel}
          isActive={loopMode !== 'none'}
          isDisabled={isDisabled}
          onClick={player.playerToggleLoop}
        />
      </div>
      <SeekBar />
    </div>
  )
}

function SeekBar() {
  const { audioPlayer: audio, playlistCurrentTrack: track, elapsedTime } = usePlaylist()
  const length = Number.isFinite(audio.duration) && audio.duration > 0 ? audio.duration : 0
  const total = length || track?.duration || 0
  const buffered = length && audio.buffered.length ? audio.buffered.end(audio.buffered.length - 1) / length : 0
  const drag = useDragShare((share) => {
    if (length) audio.currentTime = share * length
  })
  const share = (part: number) => ({ width: `${Math.min(1, part) * 100}%` })
  return (
    <div className="music-seek-row">
      <span>{formatDuration(elapsedTime)}</span>
      <div className="music-seek" {...drag}>
        <div className="music-seek-track">
          <span className="music-seek-buffered" style={share(total && buffered)} />
          <span className="music-seek-played" style={share(total && elapsedTime / total)} />
        </div>
      </div>
      <span>{formatDuration(total)}</span>
    </div>
  )
}

function SideControls() {
  const player = usePlaylistControls()
  const { playlistCurrentTrackUserRating: rating, playlistControlsIsVisible: isQueueShown } = player
  const isRatingDisabled = !player.playlistCurrentTrack || player.playlistCurrentTrackRatingIsUpdating
  const { navigate } = useHistoryNavigate()
  // Only the library has the panel with the queue: over a running game the button would do nothing.
  const isInLibrary = useLocation().pathname.startsWith('/library/')
  const rate = (pressed: TrackRatingType) => () => player.playlistCurrentTrackRatingUpdate(pressed)
  return (
    <div className="music-side">
      <BarButton
        icon={ThumbsUp}
        label={rating === TrackRatingType.LIKE ? 'Remove thumbs up' : 'Thumbs up'}
        isActive={rating === TrackRatingType.LIKE}
        isDisabled={isRatingDisabled}
        onClick={rate(TrackRatingType.LIKE)}
      />
      <BarButton
        icon={ThumbsDown}
        label={rating === TrackRatingType.DISLIKE ? 'Remove thumbs down' : 'Thumbs down'}
        isActive={rating === TrackRatingType.DISLIKE}
        tone="bad"
        isDisabled={isRatingDisabled}
        onClick={rate(TrackRatingType.DISLIKE)}
      />
      <BarButton
        icon={Disc3}
        label="Discover more music"
        onClick={() => {
          player.discoveryControlsHide()
          navigate(MUSIC_PAGE)
        }}
      />
      {isInLibrary && (
        <BarButton
          icon={ListMusic}
          label={isQueueShown ? 'Hide Playlist' : 'Show Playlist'}
          isActive={isQueueShown}
          onClick={() => player.playlistControlsToggle()}
        />
      )}
      <Volume />
      <BarButton
        icon={X}
        label="Close Player"
        onClick={() => {
          player.playlistControlsHide()
          player.discoveryControlsHide()
          player.playerControlsHide()
        }}
      />
    </div>
  )
}

function Volume() {
  const { isMuted, volume, playerToggleMute, playerVolumeUpdate } = usePlaylistControls()
  const choose = (chosen: number) => {
    playerVolumeUpdate(chosen)
    if (isMuted && chosen > 0) playerToggleMute()
  }
  // A slider takes the focus when it is dragged, and a running game would get no keys any more.
  const focusReturn = useRef<() => void>(null)
  return (
    <div className="flex items-center gap-1">
      <BarButton icon={isMuted ? VolumeX : Volume2} label={isMuted ? 'Unmute' : 'Mute'} onClick={playerToggleMute} />
      <div
        className="contents"
        onPointerDown={() => {
          focusReturn.current = focusRemember()
        }}
        onPointerUp={({ target }) => {
          if (target instanceof HTMLElement) target.blur()
          focusReturn.current?.()
        }}
      >
        <RangeSlider
          min={0}
          max={100}
          step={1}
          value={isMuted ? 0 : volume}
          onChange={choose}
          ariaLabel="Volume"
          className="music-volume"
        />
      </div>
    </div>
  )
}

interface BarButtonProps {
  icon: LucideIcon
  /** Tooltip and accessible name. */
  label: string
  isActive?: boolean
  tone?: 'bad'
  isDisabled?: boolean
  onClick: () => void
}

const BarButton = ({ icon: Icon, label, isActive = false, tone, isDisabled, onClick }: BarButtonProps) => (
  <Tooltip label={label} placement="top">
    <button
      type="button"
      className="music-button"
      aria-label={label}
      data-active={isActive || undefined}
      data-tone={tone}
      disabled={isDisabled}
      onClick={onClick}
    >
      <Icon size={18} aria-hidden />
    </button>
  </Tooltip>
)
