import { Check, type LucideIcon } from 'lucide-react'
import { useEffect, useRef } from 'react'

export interface MenuRow {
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
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const focusBefore = document.activeElement
    const focusVisible = focusBefore?.matches(':focus-visible') ?? false
    const first = ref.current?.querySelector<HTMLElement>('button:not(:disabled)')
    first?.focus({ preventScroll: true, focusVisible } as FocusOptions)
    return () => {
      if (focusBefore instanceof HTMLElement && focusBefore.isConnected)
        focusBefore.focus({ preventScroll: true, focusVisible } as FocusOptions)
    }
  }, [])
  return (
    <div ref={ref} className="kit-menu-rows">
      {rows.map(({ label, icon: Icon, onSelect, isChecked, isDisabled, isDanger, startsGroup }) => (
        <button
          key={label}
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
