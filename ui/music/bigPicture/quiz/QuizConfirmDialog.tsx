import { useLiveState } from '../../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../../bigPictureKit/useScreenInput'

interface QuizConfirmDialogProps {
  title: string
  text: string
  /** Of the button that does it. "Cancel" is selected first. */
  confirmLabel: string
  isBusy: boolean
  onConfirm: () => void
  onClose: () => void
}

/** Asks before a quiz is ended or its answers are deleted. */
export function QuizConfirmDialog({ title, text, confirmLabel, isBusy, onConfirm, onClose }: QuizConfirmDialogProps) {
  const [isConfirmFocused, focusSet, focusGet] = useLiveState(false)
  useScreenInput((action) => {
    if (action === 'back') onClose()
    else if (action === 'moveLeft' || action === 'moveRight') focusSet(!focusGet())
    else if (action === 'confirm' && !focusGet()) onClose()
    else if (action === 'confirm' && !isBusy) onConfirm()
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
      <section role="dialog" aria-modal aria-label={title} className="bp-picker gap-4 p-8">
        <h2 className="font-bold text-bright text-xl">{title}</h2>
        <p>{text}</p>
        <div className="bp-actions">
          <button
            type="button"
            className="bp-action"
            data-highlighted={!isConfirmFocused || undefined}
            onPointerMove={() => focusSet(false)}
            onClick={onClose}
          >
            Cancel
          </button>
          <button
            type="button"
            className="bp-action"
            data-highlighted={isConfirmFocused || undefined}
            disabled={isBusy}
            onPointerMove={() => focusSet(true)}
            onClick={onConfirm}
          >
            {confirmLabel}
          </button>
        </div>
      </section>
    </div>
  )
}
