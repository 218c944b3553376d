import { type InputHTMLAttributes, type Ref, useId } from 'react'
import { FieldLabel } from './FieldLabel'

interface InputTextConfigProps extends InputHTMLAttributes<HTMLInputElement> {
  ref?: Ref<HTMLInputElement>
  label?: string
  /** Only shows the badge. The caller validates the value. */
  required?: boolean
  classNameLabel?: string
  wrapperClassName?: string
}

/** A labelled input that its caller drives, by value and handler or with a form registration. */
export function InputTextConfig({
  label,
  required = false,
  className = '',
  classNameLabel,
  wrapperClassName = '',
  id,
  ...input
}: InputTextConfigProps) {
  const ownId = useId()
  const inputId = id ?? ownId
  return (
    <div className={`kit-field ${wrapperClassName}`} data-disabled={input.disabled || undefined}>
      <FieldLabel label={label} htmlFor={inputId} required={required} className={classNameLabel} />
      <input {...input} id={inputId} className={`kit-input ${className}`} />
    </div>
  )
}
InputTextConfig.displayName = 'InputTextConfig'
