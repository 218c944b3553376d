import { useRef } from 'react'
import { focusPress } from '../../../input/focusSteering'
import { PlayerPanel } from '../PlayerPanel'
import { itemStep } from '../panelItems'
import type { OptionPanelProps } from '../playerOptions'
import { usePanelInput } from '../usePanelInput'
import { usePlayerSession } from '../usePlayerSession'
import { BackHint, SelectHint } from './panelHints'

export function ResetConfirmPanel({ onClose, onBarOpen }: OptionPanelProps) {
  const { emulatorReset } = usePlayerSession()
  const ref = useRef<HTMLDivElement>(null)
  usePanelInput({
    moveLeft: () => itemStep(ref.current, -1),
    moveRight: () => itemStep(ref.current, 1),
    confirm: focusPress,
    audioPlayerToggle: onBarOpen,
  })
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
