import { GamepadButton } from '../../../input/inputConfig'
import { DeviceKey } from '../DeviceKey'

interface MapShortcutBadgeProps {
  /** What the key opens. */
  label: string
  /** In a line of text, not in the corner of the map. */
  inline?: boolean
}

/** Tells the key that opens the whole map. */
export const MapShortcutBadge = ({ label, inline }: MapShortcutBadgeProps) => (
  <span className="tracker-map-key" data-inline={inline} title={label} role="img" aria-label={label}>
    <DeviceKey button={GamepadButton.Y} />
  </span>
)
