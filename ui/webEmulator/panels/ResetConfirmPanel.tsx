/*
 * Asks before the game is reset. Cancelling leads back to the options bar, while confirming calls
 * `emulatorReset` and then closes the panel, so that the player lands in the game.
 */
import { ConfirmPanel } from './ConfirmPanel'
import type { OptionPanelProps } from './OptionPanelProps'
import { usePlayerSession } from './usePlayerSession'

export function ResetConfirmPanel({ onClose, onBarOpen }: OptionPanelProps) {
  const { emulatorReset } = usePlayerSession()
  const reset = () => {
    emulatorReset()
    onClose()
  }
  return (
    <ConfirmPanel
      title="Reset Game"
      text="This will restart the game from the beginning. Unsaved progress since your last in-game save may be lost."
      confirmLabel="Reset"
      onCancel={onBarOpen}
      onConfirm={reset}
    />
  )
}
