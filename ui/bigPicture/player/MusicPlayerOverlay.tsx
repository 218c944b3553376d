/*
 * Shows the music player as a dialog over the current screen, with one view for an empty queue and
 * another for a filled one. While it is hidden, a bus monitor waits for the toggle action; once it
 * is visible, the view that is mounted handles the input and reports every action as handled. The
 * queue and playback live in the playlist provider, while the selected row and the play mode menu
 * are local to the queue view. That view hands its one menu object to the panel beside the queue,
 * so input and drawing share the same cursor.
 */
import { useEffect, useMemo } from 'react'
import { countText } from '../../../common/countText'
import type { Track } from '../../../common/records'
import { useListSelection } from '../../bigPictureKit/useListSelection'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { useGamepad } from '../../input/GamepadProvider'
import { GamepadButton } from '../../input/inputConfig'
import { formatDuration } from '../../kit/format/formatters'
import { ActionHint } from '../../kit/hints/ActionHint'
import { isHalloweenTrack } from '../../music/player/isHalloweenTrack'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { EqualizerBars } from './EqualizerBars'
import { NowPlayingPanel } from './NowPlayingPanel'
import { usePlayModeMenu } from './PlayModeMenu'
import './player.css'

/** The music player of the TV mode, over whatever screen the player is on. */
export function MusicPlayerOverlay() {
  const { bus } = useGamepad()
  const isVisible = usePlaylist((player) => player.playerControlsIsVisible)
  const show = usePlaylist((player) => player.playerControlsShow)
  // A monitor, because screens and dialogs keep every action to themselves. The player closes by its own input: this
  // same press must not reach it.
  useEffect(() => {
    // The monitor exists only while the player is hidden: when it becomes visible, the effect's
    // cleanup removes it and this early return sets up no other.
    if (isVisible) return
    return bus.monitor((action, _device, isRepeat) => {
      // Repeats are ignored because a button still held after closing the player would otherwise
      // open it again at once.
      if (action === 'audioPlayerToggle' && !isRepeat) show()
    })
  }, [bus, isVisible, show])
  // A queue without a current track counts as empty too, since the queue view is built around the
  // track that plays.
  const isEmpty = usePlaylist((player) => player.playlist.length === 0 || !player.playlistCurrentTrack)
  // Stands after all the hooks, which have to run in the same order whether the player is visible
  // or not.
  if (!isVisible) return null
  return <div className="bp-dialog-backdrop bp-player-layer">{isEmpty ? <EmptyPlayer /> : <QueuePlayer />}</div>
}

function EmptyPlayer() {
  const close = usePlaylist((player) => player.playerControlsHide)
  // Returns true for actions it does nothing with as well, so they count as handled while the
  // dialog is open.
  useScreenInput((action) => {
    if (action === 'back' || action === 'audioPlayerToggle') close()
    return true
  })
  return (
    <section role="dialog" aria-modal aria-label="Music player" className="bp-picker">
      <div className="p-10 text-center">
        <p className="bp-eyebrow">Music player</p>
        <h2 className="my-2 font-bold text-bright text-xl">Nothing playing yet</h2>
        <p>Play a soundtrack first, then return here to control playback and manage your queue.</p>
      </div>
      <footer className="bp-dialog-hints">
        <span className="flex-1 text-center text-hint text-xs">Choose Soundtracks from a game page</span>
        <ActionHint buttons={[GamepadButton.B]} keyboardLabel="BKSP" label="Close" variant="back" />
      </footer>
    </section>
  )
}

/**
 * Keeps a track together with its real place in the queue, because the rows are drawn in another
 * order and the index of a row is not that place.
 */
interface QueueRow {
  track: Track
  /** In the queue, from 0 on. */
  position: number
}

function QueuePlayer() {
  const player = usePlaylist()
  const { playlist, playlistCurrentTrack: current, playlistCurrentTrackIndex: currentIndex, isPlaying } = player
  /** The track that plays stands first, whatever its place in the queue. */
  const rows = useMemo<QueueRow[]>(() => {
    // The positions are noted before the reordering. With tracks A, B, C, D and `currentIndex` 2,
    // the rows become C, A, B, D with the positions 2, 0, 1, 3.
    const all = playlist.map((track, position) => ({ track, position }))
    return [...all.slice(currentIndex, currentIndex + 1), ...all.filter(({ position }) => position !== currentIndex)]
  }, [playlist, currentIndex])
  // `selectedIndex` counts rows as drawn; anything sent to the player has to go through
  // `row.position` or the track.
  const { selectedIndex, select, listRef, actionHandle } = useListSelection({ count: rows.length })
  const menu = usePlayModeMenu()
  const { menuClose } = menu
  // biome-ignore lint/correctness/useExhaustiveDependencies: another queue or track begins at its first row.
  useEffect(() => {
    // A new current track moves to the top and shifts the other rows, so the old index would point
    // at a different track. `menuClose` and `select` have to stay the same between renders, or
    // this would run after each one and undo every movement.
    select(0)
    menuClose()
  }, [playlist, current, select, menuClose])

  // What confirm does: on the current track it pauses or resumes, on another it jumps to that
  // track's place in the queue. An undefined row, as in an empty list, does nothing.
  const rowPress = (row: QueueRow | undefined) => {
    if (row?.position === currentIndex) player.playerPlayPause()
    else if (row) void player.playlistTrackSet(row.position)
  }
  useScreenInput((action) => {
    const row = rows[selectedIndex]
    // The order matters. An open menu takes every action, so moving and "back" act on the menu and
    // not on the list or the dialog; next comes list movement, and only what is left reaches the
    // player commands below.
    if (menu.actionHandle(action) || actionHandle(action)) return true
    if (action === 'confirm') rowPress(row)
    else if (action === 'sortOpen' && row) player.playlistTrackRemove(row.track.id)
    else if (action === 'filterOpen') menu.menuOpen()
    else if (action === 'tabPrev') void player.playlistTrackPrevious()
    else if (action === 'tabNext') void player.playlistTrackNext()
    else if (action === 'back' || action === 'audioPlayerToggle') player.playerControlsHide()
    // Unknown actions are reported as handled too, which keeps them from the screen underneath.
    return true
  })

  // Durations are in seconds, and a missing one counts as 0. The sum is rounded up: 200 + 185 =
  // 385 seconds gives 7 minutes. The lower limit shows 1 where no duration is known.
  const minutes = Math.max(1, Math.ceil(playlist.reduce((sum, { duration }) => sum + (duration || 0), 0) / 60))
  // The headings hang on the row index: row 0 is the current track, and row 1 opens the rest, so a
  // queue of one track has no "Next up". With 5 tracks that heading counts 4.
  return (
    <section
      role="dialog"
      aria-modal
      aria-label="Music player"
      className="bp-player"
      data-event={isHalloweenTrack(current) || undefined}
    >
      <div className="bp-player-columns">
        <NowPlayingPanel menu={menu} />
        <div className="flex min-h-0 flex-col">
          <h2 className="flex items-center gap-4 font-bold text-bright text-lg">
            Queue
            <span className="bp-chip">
              {countText(playlist.length, 'track')} · {minutes} min
            </span>
          </h2>
          <div ref={listRef} className="bp-player-queue">
            {rows.map((row, index) => (
              // A radio can play a track twice.
              <div key={row.position}>
                {index === 0 && <p className="bp-eyebrow my-2">Playing now</p>}
                {index === 1 && <p className="bp-eyebrow my-2">Next up · {countText(rows.length - 1, 'track')}</p>}
                <MusicQueueRow
                  row={row}
                  isCurrent={index === 0}
                  isPlaying={isPlaying}
                  isSelected={index === selectedIndex}
                  onSelect={() => select(index)}
                  onPress={() => void player.playlistTrackSet(row.position)}
                />
              </div>
            ))}
          </div>
        </div>
      </div>
      <footer className="bp-dialog-hints">
        <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label="Play / Pause selected" />
        <ActionHint buttons={[GamepadButton.L1, GamepadButton.R1]} keyboardLabel="Q / E" label="Prev / Next" />
        <ActionHint buttons={[GamepadButton.X]} keyboardLabel="X" label="Remove" />
        <ActionHint buttons={[GamepadButton.Y]} keyboardLabel="F" label="Play mode" />
        <ActionHint buttons={[GamepadButton.B]} keyboardLabel="BKSP" label="Close" variant="back" />
        <span className="ml-auto text-hint text-xs">{playlist.length} queued</span>
      </footer>
    </section>
  )
}

interface MusicQueueRowProps {
  row: QueueRow
  isCurrent: boolean
  /**
   * The state of the player and not of this row, so it means something only together with
   * `isCurrent`.
   */
  isPlaying: boolean
  isSelected: boolean
  onSelect: () => void
  onPress: () => void
}

/**
 * Shows the place in the queue and not in the drawn list: a current track at position 2 stands
 * first but is numbered 3 when paused. Moving the pointer selects the row, so pointer and
 * controller share one selection, and the button stays out of the tab order. Missing album details
 * are filtered out before joining, which leaves no stray separator.
 */
const MusicQueueRow = ({
  row: { track, position },
  isCurrent,
  isPlaying,
  isSelected,
  onSelect,
  onPress,
}: MusicQueueRowProps) => (
  <button
    type="button"
    tabIndex={-1}
    className="bp-row-item"
    data-tone={isCurrent ? 'playing' : undefined}
    data-selected={isSelected || undefined}
    onPointerMove={onSelect}
    onClick={onPress}
  >
    <span className="flex w-8 justify-center tabular-nums">
      {isCurrent && isPlaying ? <EqualizerBars /> : position + 1}
    </span>
    <span className="min-w-0 flex-1">
      <span className="block truncate font-semibold text-bright">{track.title || 'Untitled track'}</span>
      <span className="block truncate text-xs">
        {[track.album?.game?.title || track.album?.title, track.album?.game?.systemCode].filter(Boolean).join(' · ')}
      </span>
    </span>
    <span className="tabular-nums">{formatDuration(track.duration)}</span>
  </button>
)
