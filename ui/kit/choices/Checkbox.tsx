import { Check } from 'lucide-react'
import { type ReactNode, useId } from 'react'

export interface CheckboxProps {
  /** The owner decides what the box shows, also right after a click. */
  checked: boolean
  onChange?: (isChecked: boolean) => void
  label?: ReactNode
  /** Names the box where no label stands beside it. */
  ariaLabel?: string
  disabled?: boolean
  variant?: 'default' | 'accent'
  /** The box of the default look. */
  className?: string
}

export function Checkbox({
  checked,
  onChange,
  label,
  ariaLabel,
  disabled = false,
  variant = 'default',
  className = 'kit-tick-box',
}: CheckboxProps) {
  const id = useId()
  const isAccent = variant === 'accent'
  if (isAccent && disabled) return <span aria-hidden className="kit-check-accent opacity-40" />
  return (
    <span className="inline-flex items-center gap-2">
      {disabled ? (
        <span>-</span>
      ) : (
        <button
          id={id}
          type="button"
          tabIndex={isAccent ? 0 : -1}
          aria-pressed={checked}
          aria-label={ariaLabel}
          className={isAccent ? 'kit-check-accent' : className}
          onClick={() => onChange?.(!checked)}
        >
          {checked && <Check size={12} strokeWidth={3.5} aria-hidden />}
        </button>
      )}
      {label && (
        <label htmlFor={id} className="font-medium text-bright text-sm">
          {label}
        </label>
      )}
    </span>
  )
}
