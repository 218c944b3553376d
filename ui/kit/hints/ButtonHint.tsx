import type { ControllerVendor } from '../../input/gamepadProfiles'
import { KeyName } from './KeyName'
import { PLAYSTATION_SHAPES, PlayStationShapeGlyph } from './PlayStationShapeGlyph'

export interface ButtonHintProps {
  /** The button's name, shown while a gamepad is in use. */
  gamepadLabel: string
  /** The key's name, shown otherwise. */
  keyboardLabel: string
  /** What the button does. */
  label: string
  isGamepad: boolean
  /** "playstation" has signs in the place of letters. */
  controllerVendor?: ControllerVendor
  /** Makes the hint a button for the mouse. Keyboard and gamepad have the button that it names, so it takes no focus. */
  onClick?: () => void
  /** The accessible name of that button, where the label is too short for one. */
  ariaLabel?: string
  variant?: 'default' | 'select' | 'back'
}

/** The face buttons are coloured discs, everything else is a key cap. */
const DISC_TONES: Readonly<Record<string, string | undefined>> = { A: 'select', B: 'plain', X: 'plain', Y: 'plain' }

/** Which button or key does what on this screen. `ActionHint` finds the names by itself. */
export function ButtonHint({
  gamepadLabel,
  keyboardLabel,
  label,
  isGamepad,
  controllerVendor = 'generic',
  onClick,
  ariaLabel = label,
  variant = 'default',
}: ButtonHintProps) {
  const hasSign = isGamepad && controllerVendor === 'playstation' && PLAYSTATION_SHAPES[gamepadLabel] !== undefined
  const variantTone = variant === 'default' ? undefined : variant
  const discTone = hasSign ? 'sign' : isGamepad ? (variantTone ?? DISC_TONES[gamepadLabel]) : undefined
  const key = isGamepad ? gamepadLabel : keyboardLabel
  const content = (
    <>
      <span className={discTone ? 'kit-hint-disc' : 'kit-hint-key'} data-tone={discTone ?? variantTone}>
        {hasSign ? <PlayStationShapeGlyph shape={gamepadLabel} size={18} /> : onClick ? <KeyName text={key} /> : key}
      </span>
      <span className="kit-hint-label">{label}</span>
    </>
  )
  if (!onClick) return <span className="kit-hint">{content}</span>
  return (
    <button type="button" tabIndex={-1} className="kit-hint" aria-label={ariaLabel} onClick={onClick}>
      {content}
    </button>
  )
}
