/*
 * Shows the tracks of one album of a game at a time and hands the chosen track to the playlist, to
 * be played at once or queued. The albums are first cut down to the tracks that have a file; an
 * album index picks one of them, and the list selection works on that album's tracks alone.
 * Gamepad and keyboard come in as actions through one handler, the pointer through the rows, and
 * both end in the same play function. What plays and what is queued is read from the playlist and
 * not kept here, so the rows follow the player while the dialog is open.
 */
import { Check } from 'lucide-react'
import { useMemo, useState } from 'react'
import { countText } from '../../../common/countText'
import type { Album, Game, Track } from '../../../common/records'
import { useListSelection } from '../../bigPictureKit/useListSelection'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { gamePortraitCoverUrl } from '../../game/GameAssetSelect'
import { displayNameCase } from '../../gamePage/info/GameFacts'
import { GamepadButton } from '../../input/inputConfig'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { formatDuration } from '../../kit/format/formatters'
import { ActionHint } from '../../kit/hints/ActionHint'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { EqualizerBars } from '../player/EqualizerBars'

interface GameSoundtrackModalProps {
  game: Game
  albums: readonly Album[]
  onClose: () => void
}

/**
 * Given to the list selection as its page size; switching albums does not use it.
 */
const PAGE = 5

/** The music of the game, to be played now or later. */
export function GameSoundtrackModal({ game, albums, onClose }: GameSoundtrackModalProps) {
  // Each track gets a copy of its album with the game attached, because it is handed to the
  // playlist on its own, without this dialog around it. An album whose tracks all lack a file
  // stays in with an empty list, so it still counts in "Soundtrack 2 of 3" and can be stepped to.
  const playable = useMemo(
    () =>
      albums.map((album) => ({
        ...album,
        tracks: album.tracks
          .filter(({ file }) => file)
          .map((track): Track => ({ ...track, album: { ...album, game } })),
      })),
    [albums, game],
  )
  const current = usePlaylist((player) => player.playlistCurrentTrack)
  const queue = usePlaylist((player) => player.playlist)
  const trackAdd = usePlaylist((player) => player.playlistTrackAdd)
  const trackPlay = usePlaylist((player) => player.playlistTrackAddAndPlay)

  // Compared by id, since the tracks of this list are copies made above and would not equal the
  // player's object.
  const isCurrent = ({ id }: Track) => id === current?.id
  // Opens on the album that holds the playing track. Where none does, findIndex gives -1 and
  // Math.max turns that into the first album. The function runs at the first render alone, so a
  // later change of track does not switch the album under the player.
  const [albumIndex, setAlbumIndex] = useState(() =>
    Math.max(
      0,
      playable.findIndex(({ tracks }) => tracks.some(isCurrent)),
    ),
  )
  // Undefined when there are no albums at all, which is why the title and the tracks below are
  // read with fallbacks.
  const album = playable[albumIndex]
  const tracks = album?.tracks ?? []
  const hasChoice = playable.length > 1
  const { selectedIndex, select, listRef, actionHandle } = useListSelection({
    count: tracks.length,
    // The same fallback as for the album: -1 becomes row 0.
    initialIndex: () => Math.max(0, tracks.findIndex(isCurrent)),
    page: PAGE,
  })

  // Goes round at both ends. Adding the length first keeps the remainder from turning negative:
  // with 3 albums, one back from 0 is (0 - 1 + 3) % 3 = 2, and one on from 2 is (2 + 1 + 3) % 3 =
  // 0. Both callers check hasChoice, so the length is not 0 here. The selection returns to the top
  // because the next album may have fewer tracks.
  const albumStep = (step: number) => {
    setAlbumIndex((albumIndex + step + playable.length) % playable.length)
    select(0)
  }
  // Accepts undefined, because an empty album has no track at the selected index.
  const play = (track: Track | undefined) => {
    if (track) void trackPlay(track, { showPlayerControls: false })
  }
  // The list is asked first, so an action it takes does not reach the chain below. The handler
  // answers true even for actions it does nothing with, so none is reported as unhandled while the
  // dialog is open.
  useScreenInput((action) => {
    const track = tracks[selectedIndex]
    if (actionHandle(action)) return true
    if (action === 'pagePrev' && hasChoice) albumStep(-1)
    else if (action === 'pageNext' && hasChoice) albumStep(1)
    else if (action === 'confirm') play(track)
    else if (action === 'filterOpen' && track) trackAdd(track)
    else if (action === 'back') onClose()
    return true
  })

  // Durations are in seconds and are rounded once, after the sum: three tracks of 100 s give 300 /
  // 60 = 5 min, where rounding each track first would give 6. A track without a duration counts as
  // 0.
  const minutes = Math.round(tracks.reduce((sum, { duration }) => sum + (duration || 0), 0) / 60)
  const publishers = (game.gamePublishers ?? []).map(({ publisher }) => displayNameCase(publisher?.name ?? ''))
  // Empty entries are dropped before the line is joined, so they leave no stray separator. The
  // game's title is listed just when the album has a title of its own; otherwise the heading
  // already shows it.
  const facts = [
    countText(tracks.length, 'track'),
    `${minutes} min`,
    game.systemCode,
    album?.title && game.title,
    publishers.filter(Boolean).join(', '),
  ]
  return (
    <div className="bp-dialog-backdrop">
      <section role="dialog" aria-modal aria-label="Soundtrack" className="bp-sheet">
        <header className="bp-sheet-header">
          <span className="bp-sheet-cover">
            <CoverPicture source={gamePortraitCoverUrl(game)} />
          </span>
          <div className="min-w-0 flex-1">
            <p className="bp-eyebrow">
              {hasChoice ? `Soundtrack ${albumIndex + 1} of ${playable.length}` : 'Soundtrack'}
            </p>
            <h2 className="truncate font-bold text-bright text-xl">{album?.title || game.title}</h2>
            <p className="truncate">{facts.filter(Boolean).join(' · ')}</p>
          </div>
          <NowPlaying />
        </header>
        {tracks.length === 0 && (
          <div className="flex-1 p-12 text-center">
            <h3 className="font-bold text-bright text-lg">No playable tracks</h3>
            <p>This soundtrack does not have any playable audio files yet.</p>
          </div>
        )}
        <div ref={listRef} role="listbox" aria-label="Tracks" className="bp-sheet-list">
          {tracks.map((track, index) => {
            // A track can be both playing and queued: the row then has the "playing" tone and
            // still shows the check mark.
            const isQueued = queue.some(({ id }) => id === track.id)
            return (
              <button
                key={track.id}
                type="button"
                role="option"
                tabIndex={-1}
                aria-selected={index === selectedIndex}
                className="bp-row-item"
                data-tone={isCurrent(track) ? 'playing' : isQueued ? 'done' : undefined}
                onPointerMove={() => select(index)}
                onClick={() => play(track)}
              >
                <span className="w-10 text-steel tabular-nums">{track.trackNumber}</span>
                <span className="min-w-0 flex-1">
                  <span className="block truncate font-semibold text-bright">{track.title || 'Untitled'}</span>
                  {hasChoice && <span className="block truncate text-xs">{album?.title || 'Soundtrack'}</span>}
                </span>
                {isQueued && (
                  <span className="flex items-center gap-2 text-[#34d399] text-xs">
                    <Check size={18} aria-hidden /> Queued
                  </span>
                )}
                <span className="tabular-nums">{formatDuration(track.duration)}</span>
              </button>
            )
          })}
        </div>
        <footer className="bp-dialog-hints">
          <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label="Play track" variant="select" />
          <ActionHint buttons={[GamepadButton.B]} keyboardLabel="BKSP" label="Close" variant="back" />
          <ActionHint buttons={[GamepadButton.Y]} keyboardLabel="F" label="Add to playlist" />
          <ActionHint buttons={[GamepadButton.L1, GamepadButton.R1]} keyboardLabel="Q / E" label="Page" />
          {hasChoice && (
            <ActionHint
              buttons={[GamepadButton.L2, GamepadButton.R2]}
              keyboardLabel="[ / ]"
              label="Switch soundtrack"
            />
          )}
          <span className="ml-auto min-w-0 text-right text-2xs text-hint leading-tight">
            Playing from <b className="block truncate">{album?.title || game.title}</b>
          </span>
        </footer>
      </section>
    </div>
  )
}

/** What the player hears meanwhile, from whatever game. */
function NowPlaying() {
  const track = usePlaylist((player) => player.playlistCurrentTrack)
  const isPlaying = usePlaylist((player) => player.isPlaying)
  // Rounded down inside the selector: 12.2 and 12.9 both give 12, so the selected value changes
  // once a second at normal speed and not with every small step of the time.
  const elapsed = usePlaylist((player) => Math.floor(player.elapsedTime))
  // Stays below the hooks, which must run in the same order on every render.
  if (!track) return null
  // The width of the bar in percent: 90 s of 120 s give 75. A missing or zero duration gives 0
  // instead of a division by zero, and the cap keeps the bar inside its frame if the elapsed time
  // runs past the stated duration.
  const share = track.duration ? Math.min(100, (100 * elapsed) / track.duration) : 0
  return (
    <div className="bp-now-playing" data-paused={!isPlaying || undefined}>
      <EqualizerBars isPlaying={isPlaying} />
      <span className="min-w-0 flex-1">
        <span className="block text-2xs text-accent">Now playing</span>
        <span className="block truncate font-semibold text-bright text-sm">{track.title || 'Untitled'}</span>
        <span className="bp-progress">
          <span style={{ width: `${share}%` }} />
        </span>
      </span>
      <span className="text-xs tabular-nums">
        {formatDuration(elapsed)} / {formatDuration(track.duration)}
      </span>
    </div>
  )
}
