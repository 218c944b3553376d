/*
 * Shows the sign of one action for the device in use: the key's name, or the label that
 * `useHintDevice` has for the gamepad's button, drawn as a shape if it is a PlayStation one.
 */
import type { InputDevice } from '../../input/InputBus'
import { GamepadButton } from '../../input/inputConfig'
import { useHintDevice } from '../../kit/hints/ActionHint'
import { PLAYSTATION_SHAPES, PlayStationShapeGlyph } from '../../kit/hints/PlayStationShapeGlyph'

const KEYS = {
  confirm: { button: GamepadButton.A, keyboard: 'Enter' },
  back: { button: GamepadButton.B, keyboard: 'Esc' },
  alt: { button: GamepadButton.X, keyboard: 'X' },
} as const

interface ChallengeKeyHintProps {
  action: keyof typeof KEYS
  inputSource: InputDevice
  /** Of the action that the player most likely wants. */
  primary?: boolean
}

/** The button or key that does what stands beside it. */
export function ChallengeKeyHint({ action, inputSource, primary }: ChallengeKeyHintProps) {
  const { labels } = useHintDevice()
  const { button, keyboard } = KEYS[action]
  // Every source other than "gamepad" gets the keyboard's name. A button without a label leaves
  // the sign empty.
  const label = inputSource === 'gamepad' ? (labels[button] ?? '') : keyboard
  return (
    <span className="stage-key" data-source={inputSource} data-primary={primary || undefined}>
      {PLAYSTATION_SHAPES[label] ? <PlayStationShapeGlyph shape={label} className="stage-key-sign" /> : label}
    </span>
  )
}
