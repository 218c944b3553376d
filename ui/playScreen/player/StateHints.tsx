import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'

interface StateHintsProps {
  saveButtons: number[]
  onOpenStates(): void
  onSaveState(): unknown
}

export const StateHints = ({ saveButtons, onOpenStates, onSaveState }: StateHintsProps) => (
  <>
    <ActionHint
      buttons={[GamepadButton.L3]}
      keyboardLabel="L"
      label="States"
      ariaLabel="Open save states"
      onClick={onOpenStates}
    />
    <ActionHint
      buttons={saveButtons}
      joinedBy="+"
      keyboardLabel="]"
      label="Save"
      ariaLabel="Save game state"
      onClick={onSaveState}
    />
  </>
)

export const AuthorHint = ({ onClick }: { onClick(): void }) => (
  <ActionHint
    buttons={[GamepadButton.L3]}
    keyboardLabel="L"
    label="Challenge"
    ariaLabel="Open challenge author controls"
    onClick={onClick}
  />
)
