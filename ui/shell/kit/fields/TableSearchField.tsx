import { useEffect, useId, useRef } from 'react'
import { useFormContext } from 'react-hook-form'
import { useTableQueryField } from '../table/useTableQueryField'
import { useFieldError } from './useFieldError'

const TYPING_PAUSE_MS = 500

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
  const { register, setValue } = useFormContext()
  const error = useFieldError(name)
  const { queryValue, queryValueSet } = useTableQueryField(name)
  const textAtStart = useRef(queryValue === undefined || queryValue === null ? '' : String(queryValue))
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a search under way belongs to the name it was typed for.
  useEffect(() => () => clearTimeout(timer.current), [name])

  const searchAfterPause = (text: string) => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => {
      setValue(name, text)
      queryValueSet(text)
    }, TYPING_PAUSE_MS)
  }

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
          value: textAtStart.current,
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
