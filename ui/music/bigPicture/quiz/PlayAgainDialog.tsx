import { useLiveState } from '../../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../../bigPictureKit/useScreenInput'

interface PlayAgainDialogProps {
  isBusy: boolean
  onRestart: () => void
  onClose: () => void
}

/** Asks before the answers are gone. */
export function PlayAgainDialog({ isBusy, onRestart, onClose }: PlayAgainDialogProps) {
  const [isRestartFocused, focusSet, focusGet] = useLiveState(false)
  useScreenInput((action) => {
    if (action === 'back') onClose()
    else if (action === 'moveLeft' || action === 'moveRight') focusSet(!focusGet())
    else if (action === 'confirm' && !focusGet()) onClose()
    else if (action === 'confirm' && !isBusy) onRestart()
    return true
  })
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: "back" closes the dialog.
    // biome-ignore lint/a11y/useKeyWithClickEvents: "back" closes the dialog.
    <div
      className="bp-dialog-backdrop"
      onClick={(event) => {
        if (event.target === event.currentTarget) onClose()
      }}
    >
      <section role="dialog" aria-modal aria-label="Play this quiz again?" className="bp-picker gap-4 p-8">
        <h2 className="font-bold text-bright text-xl">Play this quiz again?</h2>
        <p>This will delete your current answers and result, then restart the same quiz.</p>
        <div className="bp-actions">
          <button
            type="button"
            className="bp-action"
            data-highlighted={!isRestartFocused || undefined}
            onPointerMove={() => focusSet(false)}
            onClick={onClose}
          >
            Cancel
          </button>
          <button
            type="button"
            className="bp-action"
            data-highlighted={isRestartFocused || undefined}
            disabled={isBusy}
            onPointerMove={() => focusSet(true)}
            onClick={onRestart}
          >
            Delete and replay
          </button>
        </div>
      </section>
    </div>
  )
}
