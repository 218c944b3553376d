/*
 * Provides the play mode menu in two parts: a hook that holds the cursor, builds the items and
 * handles actions, and a component that draws what the hook returns. Both must work on the same
 * hook result, since each call of the hook has a cursor of its own. The owner offers each action
 * to the menu first and goes on only when it returns false.
 */
import { Check } from 'lucide-react'
import { useCallback } from 'react'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import type { InputAction } from '../../input/InputBus'
import { usePlaylist } from '../../music/player/PlaylistProvider'

interface PlayModeItem {
  /** Above the first item of a group. */
  caption?: string
  /**
   * Also the React key of the item, so labels must differ across all the groups.
   */
  label: string
  /**
   * Draws the check mark and decides where the cursor starts.
   */
  isActive: boolean
  isDangerous?: boolean
  choose: () => void
}

/**
 * `as const` keeps each mode a literal type, as the player's loop mode setter needs more than a
 * plain string.
 */
const REPEATS = [
  { mode: 'none', label: 'Off' },
  { mode: 'all', label: 'Repeat all' },
  { mode: 'one', label: 'Repeat one' },
] as const

/** In which order the queue plays, and what follows at its end. */
export function usePlayModeMenu() {
  const player = usePlaylist()
  const { isShuffled, loopMode } = player
  /** Null while the menu is closed. */
  const [cursor, cursorSet, cursorGet] = useLiveState<number | null>(null)
  // Kept stable because the queue view has it among the dependencies of an effect that closes the
  // menu; a new function on each render would close it at once.
  const menuClose = useCallback(() => cursorSet(null), [cursorSet])

  // One flat list, rebuilt on each render so that the active marks follow the player. The cursor
  // runs through it across the groups: 0 is shuffle, 1 to 3 are the repeat modes, 4 clears the
  // queue.
  const items: PlayModeItem[] = [
    { caption: 'Order', label: 'Shuffle', isActive: isShuffled, choose: player.playlistShuffle },
    ...REPEATS.map(({ mode, label }, at) => ({
      caption: at === 0 ? 'Repeat' : undefined,
      label,
      isActive: mode === loopMode,
      choose: () => player.playerSetLoopMode(mode),
    })),
    {
      caption: 'Queue',
      label: 'Clear queue',
      isActive: false,
      isDangerous: true,
      choose: () => {
        menuClose()
        player.playlistTrackClear()
        player.playerControlsHide()
      },
    },
  ]
  // Starts on the first active item: 0 with shuffle on, or 2 with shuffle off and "Repeat all"
  // set. Without any active item, -1 becomes 0.
  const menuOpen = () =>
    cursorSet(
      Math.max(
        0,
        items.findIndex(({ isActive }) => isActive),
      ),
    )
  /** Returns false while the menu is closed. */
  const actionHandle = (action: InputAction): boolean => {
    const index = cursorGet()
    if (index === null) return false
    // The cursor stops at both ends. Confirm leaves the menu open, so several modes can be set in
    // a row; only clearing the queue closes it.
    if (action === 'moveUp') cursorSet(Math.max(0, index - 1))
    else if (action === 'moveDown') cursorSet(Math.min(items.length - 1, index + 1))
    else if (action === 'confirm') items[index]?.choose()
    else if (action === 'back' || action === 'filterOpen') menuClose()
    // Swallows all other actions while open, so the shoulder buttons don't change the track behind
    // the menu.
    return true
  }
  return { items, cursor, cursorSet, menuOpen, menuClose, actionHandle }
}

/**
 * Hovering moves the same cursor that the controller moves, so there is one highlight for both.
 */
export const PlayModeMenu = ({ menu }: { menu: ReturnType<typeof usePlayModeMenu> }) => (
  <section aria-label="Play mode" className="bp-play-mode">
    <h3 className="font-bold text-bright">Play mode</h3>
    {menu.items.map(({ caption, label, isActive, isDangerous, choose }, index) => (
      <div key={label}>
        {caption && <p className="bp-eyebrow mt-2">{caption}</p>}
        <button
          type="button"
          tabIndex={-1}
          aria-pressed={isActive}
          className="bp-play-mode-item"
          data-highlighted={index === menu.cursor || undefined}
          data-danger={isDangerous || undefined}
          onPointerMove={() => menu.cursorSet(index)}
          onClick={choose}
        >
          {label}
          {isActive && <Check size={20} className="ml-auto text-accent" aria-hidden />}
        </button>
      </div>
    ))}
    <p className="mt-2 flex justify-between text-hint text-xs">
      <span>A · Set</span>
      <span>B · Close</span>
    </p>
  </section>
)
