/*
 * Draws the title bar's button for the music player. The pressed look and the track count both
 * come from the player's UI store. A click changes no state here: it sends an event on the window,
 * and the button follows once the store has changed.
 */
import { Music } from 'lucide-react'
import { Tooltip } from '../../kit/Tooltip'
import { PLAYER_TOGGLE_EVENT, usePlayerUiStore } from '../../music/player/PlayerUiStore'
import { TITLE_BAR_BUTTON } from './TitleBarButton'

const COUNT_SHOWN_LIMIT = 99

/** Shows and hides the music player, and tells how many tracks wait in it. */
export function MusicButton({ pageScale }: { pageScale: number }) {
  const { playlistTrackCount: count, playerControlsIsVisible: isShown } = usePlayerUiStore()
  // With 99 tracks the badge reads 99, with 100 it reads 99+. The accessible name uses the same
  // text, and at 0 both leave the number out.
  const countText = count > COUNT_SHOWN_LIMIT ? `${COUNT_SHOWN_LIMIT}+` : count
  return (
    <Tooltip
      label={isShown ? 'Hide music player' : 'Show music player'}
      inline
      inlineScale={pageScale}
      referenceClassName="inline-flex"
    >
      <button
        type="button"
        tabIndex={-1}
        aria-label={count > 0 ? `Music player, ${countText} queued` : 'Music player'}
        aria-pressed={isShown}
        className={`relative ${TITLE_BAR_BUTTON} ${isShown ? 'text-accent hover:text-accent' : ''}`}
        onClick={() => window.dispatchEvent(new Event(PLAYER_TOGGLE_EVENT))}
      >
        <Music size={20} strokeWidth={1.75} aria-hidden />
        {count > 0 && (
          <span className="kit-count absolute top-0.5 right-0 h-4 min-w-4 px-1 text-micro" data-tone="accent">
            {countText}
          </span>
        )}
      </button>
    </Tooltip>
  )
}
