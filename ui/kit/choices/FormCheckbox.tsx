import { useEffect, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { fieldErrorText } from '../fields/useFieldError'
import { Checkbox, type CheckboxProps } from './Checkbox'

interface FormCheckboxProps extends Omit<CheckboxProps, 'checked'> {
  name: string
  required?: boolean
  /** Sets the box whenever it changes, which the form does not count as a change by the player. */
  defaultChecked?: boolean
  /** The owner decides what the box shows, also right after a click. */
  checked?: boolean
}

/** A checkbox whose value goes with the form around it. */
export function FormCheckbox({
  name,
  required = false,
  checked,
  defaultChecked = checked ?? false,
  onChange,
  ...look
}: FormCheckboxProps) {
  const { register, setValue, formState } = useFormContext()
  const [isCheckedHere, setIsChecked] = useState(defaultChecked)
  const error = fieldErrorText(formState.errors[name], 'This field is required')

  useEffect(() => {
    setIsChecked(defaultChecked)
    setValue(name, defaultChecked, { shouldDirty: false, shouldValidate: false })
  }, [name, defaultChecked, setValue])

  const change = (isChecked: boolean) => {
    setIsChecked(isChecked)
    setValue(name, isChecked, { shouldDirty: true, shouldValidate: true })
    onChange?.(isChecked)
  }

  return (
    <span className="inline-flex items-center gap-2">
      <Checkbox checked={checked ?? isCheckedHere} onChange={change} {...look} />
      <input type="hidden" {...register(name, { required })} />
      {error !== null && <span className="text-red-400 text-xs">{error}</span>}
    </span>
  )
}
