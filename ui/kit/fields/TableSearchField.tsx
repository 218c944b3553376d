/*
 * Draws a search input that is registered with the surrounding form and also feeds a list's query.
 * The form takes each keystroke at once, while `useTableSearch` passes the text on to the query
 * after a pause. Both sides use the same `name`, so the form field and the query key have to
 * match.
 */
import { useId } from 'react'
import { useFormContext } from 'react-hook-form'
import { useTableSearch } from '../table/useTableSearch'
import { useFieldError } from './useFieldError'

interface TableSearchFieldProps {
  /** The field's name in the form and its key in the list's query. */
  name: string
  label?: string
  required?: boolean
  placeholder?: string
  ariaLabel?: string
  classNameExtra?: string
  classNameLabel?: string
  wrapperClassName?: string
}

/** Searches a list as soon as the player pauses typing. */
export function TableSearchField({
  name,
  label,
  required = false,
  placeholder,
  ariaLabel,
  classNameExtra = '',
  classNameLabel = '',
  wrapperClassName = '',
}: TableSearchFieldProps) {
  const id = useId()
  const { register } = useFormContext()
  const error = useFieldError(name)
  // `textAtStart` goes into the registration as the field's value, so a list already searched for
  // "ma" opens with "ma" in the input.
  const { textAtStart, searchAfterPause } = useTableSearch(name)

  return (
    <div className={`kit-box-field ${wrapperClassName}`} data-error={error !== null || undefined}>
      {label && (
        <label htmlFor={id} className={`kit-box-label ${classNameLabel}`}>
          {label}
        </label>
      )}
      <input
        {...register(name, {
          required,
          value: textAtStart,
          // This goes through `register`, which calls it besides its own handling; an `onChange`
          // prop after the spread would replace the form's handler.
          onChange: (event) => searchAfterPause(event.target.value),
        })}
        id={id}
        type="search"
        autoComplete="off"
        placeholder={placeholder}
        aria-label={ariaLabel}
        aria-invalid={error !== null}
        className={`kit-search-input ${classNameExtra}`}
      />
      {error !== null && <p className="kit-box-error">{error}</p>}
    </div>
  )
}
