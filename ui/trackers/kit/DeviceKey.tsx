import type { GamepadButton } from '../../input/inputConfig'
import { useHintDevice } from '../../kit/hints/ActionHint'
import { PlayStationShapeGlyph } from '../../kit/hints/PlayStationShapeGlyph'

interface DeviceKeyProps {
  /** On the keyboard. */
  letter: string
  button: (typeof GamepadButton)[keyof typeof GamepadButton]
}

/** What the player presses for something: the key, or the button as his controller names it. */
export function DeviceKey({ letter, button }: DeviceKeyProps) {
  const { isGamepad, labels, controllerVendor } = useHintDevice()
  const text = isGamepad ? labels[button] : letter
  const hasSign = isGamepad && controllerVendor === 'playstation' && text === 'Triangle'
  return hasSign ? <PlayStationShapeGlyph shape={text} size={11} /> : text
}
