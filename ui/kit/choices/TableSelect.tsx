/*
 * Keeps one chosen option for display and sends each pick to the form, the owner and, unless told
 * otherwise, the list's query. The open list is drawn into `document.body` at a place measured
 * from the control, so it appears only once that place is known. React still passes events from
 * there to the parents of this component, which is why the list stops its clicks. A hidden select
 * registers the field with the form and gives it its first value.
 */
import { ChevronDown } from 'lucide-react'
import { useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { useFormContext } from 'react-hook-form'
import { FieldLabel } from '../fields/FieldLabel'
import { useFieldError } from '../fields/useFieldError'
import { useTableQueryField } from '../table/useTableQueryField'
import { OptionsList } from './OptionsList'
import type { SelectOption } from './SelectOption'
import { selectListPlace } from './selectListPlace'
import { useDropdown } from './useDropdown'

interface TableSelectProps {
  /** The field's name in the form and its key in the list's query. */
  name: string
  label?: string
  options: SelectOption[]
  required?: boolean
  isAbleSearch?: boolean
  onChange?: (option: SelectOption) => void
  defaultValue?: SelectOption
  /** Leaves the list's query alone. */
  skipQueryUpdate?: boolean
  portalZIndex?: number
  /** The look of a form's field, with the label above. */
  fieldLayout?: boolean
  className?: string
  classNamePortal?: string
  classNameLabel?: string
}

/** A choice that filters a list. */
export function TableSelect({
  name,
  label,
  options,
  required = false,
  isAbleSearch = false,
  onChange,
  defaultValue,
  skipQueryUpdate = false,
  portalZIndex = 9999,
  fieldLayout = false,
  className = 'w-44',
  classNamePortal = '',
  classNameLabel = '',
}: TableSelectProps) {
  const { register, setValue } = useFormContext()
  const error = useFieldError(name)
  const { queryValue, queryValueSet } = useTableQueryField(name)
  // The option named by the query comes first, then `defaultValue`, and without either the control
  // shows "-". The query is read on the first render only; after that the choice changes through
  // `optionPick`.
  const [optionChosen, setOptionChosen] = useState(() => {
    const queryText = String(queryValue ?? '')
    const optionOfQuery = skipQueryUpdate ? undefined : options.find((option) => option.value === queryText)
    return optionOfQuery ?? defaultValue
  })
  const dropdown = useDropdown({ label, isAbleSearch })
  const { isOpen, controlRef, close } = dropdown
  // Needed beside `isOpen`: in the first render after opening, the place is still null and no list
  // is drawn.
  const place = useListPlace(isOpen, controlRef)

  // Unlike a choice of several, one pick finishes the job, so the list closes here.
  const optionPick = (option: SelectOption) => {
    setOptionChosen(option)
    // The form takes the value without counting it as a change by the player and without
    // validating it.
    setValue(name, option.value, { shouldDirty: false, shouldValidate: false })
    onChange?.(option)
    close()
    // Matches the first render: with `skipQueryUpdate` the query is neither read nor written.
    if (!skipQueryUpdate) queryValueSet(option.value)
  }

  // An option's node goes before its label. The rows of the list follow the same rule, so the
  // control looks like the row that was picked.
  const textShown = <span className="kit-select-text">{optionChosen?.labelNode ?? optionChosen?.label ?? '-'}</span>
  const arrow = <ChevronDown size={14} aria-hidden className="kit-select-arrow" />
  return (
    <div className={`relative ${className}`}>
      {fieldLayout && <FieldLabel label={label} className={classNameLabel} />}
      <div
        {...dropdown.control}
        data-error={error !== null || undefined}
        data-side={place && (place.isUpward ? 'up' : 'down')}
        className={fieldLayout ? 'kit-select-field' : 'kit-box-field kit-select-box'}
      >
        {fieldLayout ? (
          <>
            {textShown}
            {arrow}
          </>
        ) : (
          <>
            <span className="flex items-center justify-between gap-2">
              <span className={`kit-box-label truncate ${classNameLabel}`}>{label}</span>
              {arrow}
            </span>
            {textShown}
          </>
        )}
      </div>
      {error !== null && <p className="kit-box-error">{error}</p>}
      <select
        {...register(name, { required })}
        hidden
        aria-hidden
        tabIndex={-1}
        defaultValue={String(optionChosen?.value ?? '')}
      >
        {options.map((option) => (
          <option key={`${option.value}-${option.label}`} value={String(option.value ?? '')} />
        ))}
      </select>
      {/* Gone at once when it closes, so that the focus can go back to the control. */}
      {isOpen &&
        place &&
        createPortal(
          // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps clicks from what lies around the control.
          // biome-ignore lint/a11y/useKeyWithClickEvents: it only keeps clicks from what lies around the control.
          <div
            ref={dropdown.listRef}
            data-side={place.isUpward ? 'up' : 'down'}
            className={`kit-options-list fixed ${classNamePortal}`}
            style={{ ...place.style, zIndex: portalZIndex }}
            onClick={(event) => event.stopPropagation()}
          >
            <OptionsList
              id={dropdown.listId}
              options={options}
              label={label}
              isFocused={dropdown.isOpenByKeys}
              isAbleSearch={isAbleSearch}
              search={dropdown.search}
              onSearch={dropdown.setSearch}
              isChosen={(option) => option === optionChosen || option.value === optionChosen?.value}
              onPick={optionPick}
            >
              {(option) => option.labelNode ?? option.label}
            </OptionsList>
          </div>,
          document.body,
        )}
    </div>
  )
}

/** Follows the control while anything on the page scrolls. Null while the list is closed. */
function useListPlace(isOpen: boolean, controlRef: React.RefObject<HTMLElement | null>) {
  const [place, setPlace] = useState<ReturnType<typeof selectListPlace> | null>(null)
  // A layout effect measures before the browser paints, so the list is not seen missing for a
  // frame after opening.
  useLayoutEffect(() => {
    // Forgets the old place, or the next opening would start with the list where the control used
    // to be.
    if (!isOpen) {
      setPlace(null)
      return
    }
    const placeUpdate = () => {
      // The rectangle is relative to the viewport, and so is the fixed position of the list.
      // Scrolling therefore moves the control away from the list until it is measured again.
      if (controlRef.current) setPlace(selectListPlace(controlRef.current.getBoundingClientRect(), window.innerHeight))
    }
    placeUpdate()
    // Scroll events of inner elements do not bubble up to the window. Listening in the capture
    // phase hears them too, so a control inside a scrolling panel keeps its list.
    window.addEventListener('scroll', placeUpdate, true)
    window.addEventListener('resize', placeUpdate)
    // Runs when the list closes or the component goes away. The capture flag has to be the same as
    // when the listener was added, or the scroll listener would stay.
    return () => {
      window.removeEventListener('scroll', placeUpdate, true)
      window.removeEventListener('resize', placeUpdate)
    }
  }, [isOpen, controlRef])
  return place
}
