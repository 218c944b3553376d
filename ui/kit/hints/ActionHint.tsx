import { useGamepad } from '../../input/GamepadProvider'
import { detectControllerVendor, gamepadButtonLabels } from '../../input/gamepadProfiles'
import { ButtonHint, type ButtonHintProps } from './ButtonHint'

interface ActionHintProps extends Omit<ButtonHintProps, 'gamepadLabel' | 'isGamepad' | 'controllerVendor'> {
  /** Of `GamepadButton`; several are joined as in "L1 / R1". "D-pad" stands for all of its directions. */
  buttons: number[] | 'D-pad'
  /** In the place of "/", as "+" for buttons that are pressed together. */
  joinedBy?: string
}

/** A hint that names the buttons as the player's own controller does. */
export function ActionHint({ buttons, joinedBy = ' / ', ...hint }: ActionHintProps) {
  const { labels, ...device } = useHintDevice()
  const gamepadLabel = buttons === 'D-pad' ? buttons : buttons.map((button) => labels[button]).join(joinedBy)
  return <ButtonHint {...hint} {...device} gamepadLabel={gamepadLabel} />
}

/** What hints have to know of the controller. */
export function useHintDevice() {
  const { activeGamepads, connectedGamepads, isSteamDeck } = useGamepad()
  const padId = (activeGamepads[0] ?? connectedGamepads[0])?.id ?? ''
  const controllerVendor = detectControllerVendor(padId, isSteamDeck)
  return { controllerVendor, labels: gamepadButtonLabels(controllerVendor), isGamepad: activeGamepads.length > 0 }
}
