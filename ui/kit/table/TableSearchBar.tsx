/*
 * Renders a search field that belongs to the surrounding form and filters the table. Each
 * keystroke goes to the form through `register` and also to `searchAfterPause`, which changes the
 * table's query only after typing has stopped for a while. It therefore needs both a form context
 * and the table data around it.
 */
import { Search } from 'lucide-react'
import { useId } from 'react'
import { useFormContext } from 'react-hook-form'
import { FieldLabel } from '../fields/FieldLabel'
import { useFieldError } from '../fields/useFieldError'
import type { TableFilter } from './TableDataContext'
import { useTableSearch } from './useTableSearch'

/** Searches a list as soon as the player pauses typing. */
export function TableSearchBar({ id, label, placeholder, ariaLabel, fieldLayout }: TableFilter) {
  const inputId = useId()
  const { register } = useFormContext()
  const error = useFieldError(id)
  // `textAtStart` only fills the field at first, from the query's value at that time; later query
  // changes do not rewrite it.
  const { textAtStart, searchAfterPause } = useTableSearch(id)

  return (
    <div className="relative">
      <FieldLabel label={label} htmlFor={inputId} />
      <div className="relative">
        <Search size={15} aria-hidden className="-translate-y-1/2 absolute top-1/2 left-3 text-steel" />
        <input
          {...register(id, { value: textAtStart, onChange: (event) => searchAfterPause(event.target.value) })}
          id={inputId}
          type="search"
          autoComplete="off"
          placeholder={placeholder}
          aria-label={ariaLabel}
          aria-invalid={error !== null}
          className={`kit-input kit-table-search ${fieldLayout ? '' : 'h-[42px]'}`}
        />
      </div>
      {error !== null && <p className="absolute top-0 right-0 text-2xs text-red-400">{error}</p>}
    </div>
  )
}
