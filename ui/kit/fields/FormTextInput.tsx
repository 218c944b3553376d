/*
 * Draws a labelled text input whose value lives in the surrounding react-hook-form form under
 * `name`, so it needs that form's context around it. Registration hands the rules to the form, and
 * the message that `useFieldError` gives for the same name is shown below the input. One generated
 * id ties label, input and error text together.
 */
import { type HTMLInputTypeAttribute, useEffect, useId } from 'react'
import { type RegisterOptions, useFormContext } from 'react-hook-form'
import { FieldLabel } from './FieldLabel'
import { useFieldError } from './useFieldError'

interface FormTextInputProps {
  name: string
  label?: string
  required?: boolean
  disabled?: boolean
  placeholder?: string
  type?: HTMLInputTypeAttribute
  /** Replaces the field's value whenever it changes, which the form does not count as a change by the player. */
  defaultValue?: string | number
  /** These win over `required`. */
  rules?: RegisterOptions
  className?: string
  classNameExtra?: string
  classNameLabel?: string
  classNameError?: string
  wrapperClassName?: string
}

export function FormTextInput({
  name,
  label,
  required = false,
  disabled,
  placeholder,
  type,
  defaultValue,
  rules,
  className = '',
  classNameExtra = '',
  classNameLabel,
  classNameError = '',
  wrapperClassName = '',
}: FormTextInputProps) {
  const id = useId()
  const { register, setValue } = useFormContext()
  const error = useFieldError(name)

  // Registration passes no default, so this effect writes it. A change from "One" to "Two"
  // overwrites what stands in the field, typed text included; undefined leaves it alone, while 0
  // or an empty text is written.
  useEffect(() => {
    if (defaultValue !== undefined) setValue(name, defaultValue, { shouldDirty: false, shouldValidate: false })
  }, [name, defaultValue, setValue])

  // `rules` is spread after `required`, so a message in `rules.required` replaces the bare flag,
  // while the badge in the label still follows the prop.
  return (
    <div className={`kit-field ${wrapperClassName}`} data-disabled={disabled || undefined}>
      <FieldLabel label={label} htmlFor={id} required={required} className={classNameLabel} />
      <input
        {...register(name, { required, ...rules } as RegisterOptions)}
        id={id}
        type={type}
        disabled={disabled}
        placeholder={placeholder}
        autoComplete={type === 'password' ? 'current-password' : undefined}
        aria-invalid={error !== null}
        aria-describedby={error === null ? undefined : `${id}-error`}
        className={`kit-input ${className} ${classNameExtra}`}
      />
      {error !== null && (
        <p id={`${id}-error`} className={`kit-field-error ${classNameError}`}>
          {error}
        </p>
      )}
    </div>
  )
}
