interface FieldLabelProps {
  label: string | undefined
  htmlFor?: string
  required?: boolean
  className?: string
}

/** The row above a field. Without a text there is none. */
export function FieldLabel({ label, htmlFor, required = false, className = '' }: FieldLabelProps) {
  if (!label) return null
  return (
    <div className="kit-field-label-row">
      <label htmlFor={htmlFor} title={label} className={`kit-field-label ${className}`}>
        {label}
      </label>
      {required && <span className="kit-field-required">Required</span>}
    </div>
  )
}
