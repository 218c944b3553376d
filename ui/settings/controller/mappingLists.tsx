import type { ReactNode } from 'react'
import type { GamepadButtonLabels } from '../../input/gamepadProfiles'
import { INPUT_CONFIG } from '../../input/inputConfig'
import { PlayStationShapeGlyph } from '../../kit/hints/PlayStationShapeGlyph'

export interface ButtonNames {
  labels: GamepadButtonLabels
  /** Its first four buttons have signs in the place of letters. */
  isPlayStation: boolean
}

/** The name of a button as it stands on the player's controller. */
export function ButtonName({ button, labels, isPlayStation }: ButtonNames & { button: number }) {
  const label = labels[button as keyof GamepadButtonLabels] ?? `Btn ${button}`
  return isPlayStation && button < 4 ? <PlayStationShapeGlyph shape={label} size={18} /> : label
}

const MappingRow = ({ name, action }: { name: ReactNode; action: string | undefined }) => (
  <li className="controller-mapping">
    <kbd>{name}</kbd>
    {action}
  </li>
)

export const GamepadMappingList = (names: ButtonNames) => (
  <ul className="controller-mappings">
    {Object.entries(INPUT_CONFIG.gamepad.buttons).map(([button, action]) => (
      <MappingRow key={button} name={<ButtonName {...names} button={Number(button)} />} action={action} />
    ))}
  </ul>
)

/** In the order in which players look for them. Capital letters do the same as small ones. */
const KEYS = [
  ...['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'w', 's', 'a', 'd', 'Enter', ' ', 'Escape', 'Backspace'],
  ...['q', 'e', 'o', '[', '{', ']', '}', 'x', 'f', 'm', 'Home', 'p', 'l'],
]

export const KeyboardMappingList = () => (
  <ul className="controller-mappings">
    {KEYS.map((key) => (
      <MappingRow key={key} name={key === ' ' ? 'Space' : key} action={INPUT_CONFIG.keyMap[key]} />
    ))}
  </ul>
)
