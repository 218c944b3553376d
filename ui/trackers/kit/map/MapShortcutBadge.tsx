import { GamepadButton } from '../../../input/inputConfig'
import { useHintDevice } from '../../../kit/hints/ActionHint'
import { PlayStationShapeGlyph } from '../../../kit/hints/PlayStationShapeGlyph'

interface MapShortcutBadgeProps {
  /** What the key opens. */
  label: string
  /** In a line of text, not in the corner of the map. */
  inline?: boolean
}

/** Tells the key that opens the whole map. */
export function MapShortcutBadge({ label, inline }: MapShortcutBadgeProps) {
  const { isGamepad, labels, controllerVendor } = useHintDevice()
  const text = isGamepad ? labels[GamepadButton.Y] : 'F'
  const hasSign = isGamepad && controllerVendor === 'playstation' && text === 'Triangle'
  return (
    <span className="tracker-map-key" data-inline={inline} title={label} role="img" aria-label={label}>
      {hasSign ? <PlayStationShapeGlyph shape={text} size={11} /> : text}
    </span>
  )
}
