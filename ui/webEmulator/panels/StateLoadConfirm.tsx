/*
 * Puts a question with fixed wording and passes the choice on as a boolean. It holds no state and
 * does not close itself, so its owner removes it.
 */
import { PlayerPanel } from './PlayerPanel'
import { BackHint, SelectHint } from './panelHints'
import { useItemRow } from './useItemRow'

interface StateLoadConfirmProps {
  /** Why the present moment cannot be kept. */
  reason: string
  answer(isWanted: boolean): void
}

/** Asks before a state is loaded from which there is no way back. */
export function StateLoadConfirm({ reason, answer }: StateLoadConfirmProps) {
  // The backdrop, the back hint, the row's back action and the Cancel button share this, so that
  // leaving in one of these ways also gives an answer and a caller waiting for it can go on.
  const cancel = () => answer(false)
  const ref = useItemRow(cancel)
  return (
    <PlayerPanel
      eyebrow="Save States"
      title="Load without a way back?"
      text={`The present moment of the game cannot be kept. ${reason} What you have played since your last save state would be lost.`}
      onClose={cancel}
      hints={
        <>
          <SelectHint />
          <BackHint onClick={cancel} />
        </>
      }
    >
      <div ref={ref} className="player-choices">
        <button type="button" data-item className="player-choice" onClick={cancel}>
          Cancel
        </button>
        <button type="button" data-item className="player-choice" data-tone="accent" onClick={() => answer(true)}>
          Load
        </button>
      </div>
    </PlayerPanel>
  )
}
