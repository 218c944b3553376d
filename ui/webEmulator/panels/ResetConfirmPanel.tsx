import type { OptionPanelProps } from './OptionPanelProps'
import { PlayerPanel } from './PlayerPanel'
import { BackHint, SelectHint } from './panelHints'
import { useItemRow } from './useItemRow'
import { usePlayerSession } from './usePlayerSession'

export function ResetConfirmPanel({ onClose, onBarOpen }: OptionPanelProps) {
  const { emulatorReset } = usePlayerSession()
  const ref = useItemRow(onBarOpen)
  const reset = () => {
    emulatorReset()
    onClose()
  }
  return (
    <PlayerPanel
      title="Reset Game"
      text="This will restart the game from the beginning. Unsaved progress since your last in-game save may be lost."
      onClose={onBarOpen}
      hints={
        <>
          <SelectHint />
          <BackHint onClick={onBarOpen} />
        </>
      }
    >
      <div ref={ref} className="player-choices">
        <button type="button" data-item className="player-choice" onClick={onBarOpen}>
          Cancel
        </button>
        <button type="button" data-item className="player-choice" data-tone="accent" onClick={reset}>
          Reset
        </button>
      </div>
    </PlayerPanel>
  )
}
