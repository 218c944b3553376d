/*
 * Shows a labelled path beside a browse button. It keeps no state and opens no dialog itself: the
 * parent passes the value and does the work in `onBrowse`.
 */
import { Folder } from 'lucide-react'
import { PlainButton } from '../../kit/ComponentKit'
import { FieldLabel } from '../../kit/fields/FieldLabel'

interface PathFieldProps {
  label: string
  required?: boolean
  /**
   * Null, undefined and an empty string all show "Not set" and set `data-empty`.
   */
  value: string | null | undefined
  onBrowse: () => void
  disabled?: boolean
}

/** A path that is chosen in a dialog and cannot be typed. */
export const PathField = ({ label, required, value, onBrowse, disabled }: PathFieldProps) => (
  <div className="min-w-0">
    <FieldLabel label={label} required={required} />
    <div className="flex items-center gap-2">
      <span className="emulator-path" title={value ?? undefined} data-empty={!value || undefined}>
        {value || 'Not set'}
      </span>
      <PlainButton disabled={disabled} aria-label={`Browse: ${label}`} onClick={onBrowse}>
        <Folder size={15} aria-hidden />
        Browse
      </PlainButton>
    </div>
  </div>
)
