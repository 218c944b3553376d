import { Check, type LucideIcon } from 'lucide-react'
import { useMenuFocus } from './useMenuFocus'

export interface MenuRow {
  /** For rows that may have the same label. */
  id?: string
  label: string
  icon?: LucideIcon
  onSelect: () => void
  /** Shows a check mark. */
  isChecked?: boolean
  isDisabled?: boolean
  /** Takes something away from the player. */
  isDanger?: boolean
  /** Draws a line above the row. */
  startsGroup?: boolean
}

/** The rows of a context menu. They take the focus, and give it back when the menu goes. */
export function MenuRows({ rows }: { rows: readonly MenuRow[] }) {
  const ref = useMenuFocus()
  return (
    <div ref={ref} className="kit-menu-rows">
      {rows.map(({ id, label, icon: Icon, onSelect, isChecked, isDisabled, isDanger, startsGroup }) => (
        <button
          key={id ?? label}
          type="button"
          className="kit-menu-row"
          disabled={isDisabled}
          data-danger={isDanger || undefined}
          data-group={startsGroup || undefined}
          onClick={onSelect}
        >
          {Icon && <Icon size={16} aria-hidden />}
          <span className="flex-1">{label}</span>
          {isChecked && <Check size={16} aria-hidden />}
        </button>
      ))}
    </div>
  )
}
