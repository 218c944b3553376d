/*
 * Shows a question with two buttons and reports the choice through `onCancel` or `onConfirm`. It
 * closes nothing itself, so the caller has to take it away. A click on the backdrop or on the back
 * hint counts as cancelling.
 */
import { PlayerPanel } from './PlayerPanel'
import { BackHint, SelectHint } from './panelHints'
import { useItemRow } from './useItemRow'

interface ConfirmPanelProps {
  eyebrow?: string
  title: string
  text: string
  cancelLabel?: string
  confirmLabel: string
  onCancel(): void
  onConfirm(): void
}

/** A question over the paused game. The focus starts on "Cancel". */
export function ConfirmPanel({
  eyebrow,
  title,
  text,
  cancelLabel = 'Cancel',
  confirmLabel,
  onCancel,
  onConfirm,
}: ConfirmPanelProps) {
  // Neither button has `data-start`, so PlayerPanel focuses the first `data-item`: the cancelling
  // button has to stay first.
  const ref = useItemRow(onCancel)
  return (
    <PlayerPanel
      eyebrow={eyebrow}
      title={title}
      text={text}
      onClose={onCancel}
      hints={
        <>
          <SelectHint />
          <BackHint onClick={onCancel} />
        </>
      }
    >
      <div ref={ref} className="player-choices">
        <button type="button" data-item className="player-choice" onClick={onCancel}>
          {cancelLabel}
        </button>
        <button type="button" data-item className="player-choice" data-tone="accent" onClick={onConfirm}>
          {confirmLabel}
        </button>
      </div>
    </PlayerPanel>
  )
}
