import { type GamepadButton, INPUT_CONFIG } from '../../input/inputConfig'
import { useHintDevice } from '../../kit/hints/ActionHint'
import { KeyName } from '../../kit/hints/KeyName'
import { PLAYSTATION_SHAPES, PlayStationShapeGlyph } from '../../kit/hints/PlayStationShapeGlyph'

export type DeviceButton = (typeof GamepadButton)[keyof typeof GamepadButton]

/** The key that does the same as a button of the gamepad. */
function keyOf(button: DeviceButton): string | undefined {
  const { keyMap, gamepad } = INPUT_CONFIG
  return Object.keys(keyMap).find((key) => keyMap[key] === gamepad.buttons[button])
}

/** What the player presses for something: the key, or the button as his controller names it. */
export function DeviceKey({ button }: { button: DeviceButton }) {
  const { isGamepad, labels, controllerVendor } = useHintDevice()
  if (!isGamepad) return <KeyName text={keyOf(button)?.toUpperCase() ?? ''} />
  const label = labels[button]!
  const hasSign = controllerVendor === 'playstation' && PLAYSTATION_SHAPES[label] !== undefined
  return hasSign ? <PlayStationShapeGlyph shape={label} size={11} /> : <KeyName text={label} />
}
