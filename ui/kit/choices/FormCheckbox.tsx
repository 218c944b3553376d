import { Check } from 'lucide-react'
import { type ReactNode, useEffect, useId, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { fieldErrorText } from '../fields/useFieldError'

interface FormCheckboxProps {
  name: string
  label?: ReactNode
  /** Names the box where no label stands beside it. */
  ariaLabel?: string
  required?: boolean
  disabled?: boolean
  /** Sets the box whenever it changes, which the form does not count as a change by the player. */
  defaultChecked?: boolean
  /** The owner decides what the box shows, also right after a click. */
  checked?: boolean
  onChange?: (isChecked: boolean) => void
  variant?: 'default' | 'accent'
  /** The box of the default look. */
  className?: string
}

export function FormCheckbox({
  name,
  label,
  ariaLabel,
  required = false,
  disabled = false,
  checked,
  defaultChecked = checked ?? false,
  onChange,
  variant = 'default',
  className = 'kit-tick-box',
}: FormCheckboxProps) {
  const id = useId()
  const { register, setValue, formState } = useFormContext()
  const [isCheckedHere, setIsChecked] = useState(defaultChecked)
  const isChecked = checked ?? isCheckedHere
  const error = fieldErrorText(formState.errors[name], 'This field is required')

  useEffect(() => {
    setIsChecked(defaultChecked)
    setValue(name, defaultChecked, { shouldDirty: false, shouldValidate: false })
  }, [name, defaultChecked, setValue])

  const toggle = () => {
    setIsChecked(!isChecked)
    setValue(name, !isChecked, { shouldDirty: true, shouldValidate: true })
    onChange?.(!isChecked)
  }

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
          aria-pressed={isChecked}
          aria-label={ariaLabel}
          className={isAccent ? 'kit-check-accent' : className}
          onClick={toggle}
        >
          {isChecked && <Check size={12} strokeWidth={3.5} aria-hidden />}
        </button>
      )}
      {label && (
        <label htmlFor={id} className="font-medium text-bright text-sm">
          {label}
        </label>
      )}
      <input type="hidden" {...register(name, { required })} />
      {error !== null && <span className="text-red-400 text-xs">{error}</span>}
    </span>
  )
}
