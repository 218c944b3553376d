/*
 * Hints for the foot of a panel, pairing gamepad buttons with a keyboard label. Back and Close
 * share button B but name different keys. Both need a click handler, whereas Select and Page pass
 * none on.
 */
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'

const { A, B, L1, R1 } = GamepadButton

interface ClosingHintProps {
  onClick(): void
}

export const SelectHint = ({ label = 'Select' }: { label?: string }) => (
  <ActionHint buttons={[A]} keyboardLabel="Enter" label={label} />
)
export const PageHint = () => <ActionHint buttons={[L1, R1]} keyboardLabel="Q / E" label="Page" />
export const BackHint = ({ onClick }: ClosingHintProps) => (
  <ActionHint buttons={[B]} keyboardLabel="Esc" label="Back" onClick={onClick} />
)
export const CloseHint = ({ onClick }: ClosingHintProps) => (
  <ActionHint buttons={[B]} keyboardLabel="Bksp" label="Close" onClick={onClick} />
)
