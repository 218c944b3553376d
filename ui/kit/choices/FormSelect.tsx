import { Listbox, ListboxButton, ListboxOption, ListboxOptions } from '@headlessui/react'
import { Check, ChevronDown } from 'lucide-react'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { useController, useFormContext } from 'react-hook-form'
import { useTopLayer } from '../../input/useTopLayer'
import { FieldLabel } from '../fields/FieldLabel'
import type { SelectOption } from './SelectOption'

interface FormSelectProps {
  /** The field holds the chosen option's value. */
  name: string
  label?: string
  options: SelectOption[]
  /** Moves the choice whenever its value changes, which the form does not count as a change by the player. */
  defaultValue?: SelectOption
  onChange?: (option: SelectOption) => void
  disabled?: boolean
  /** "filter" is the look of a form's field; the other one has its label inside. */
  variant?: 'default' | 'filter'
  /** Callers inside a dialog raise it above theirs. */
  portalZIndex?: number
  className?: string
  classNameControl?: string
  classNameOptionsList?: string
}

/** A choice in a form, for pointer and keys: arrows open it and move, letters jump, Enter chooses. */
export function FormSelect({
  name,
  label,
  options,
  defaultValue,
  onChange,
  disabled = false,
  variant = 'default',
  portalZIndex = 50,
  className = '',
  classNameControl = '',
  classNameOptionsList = '',
}: FormSelectProps) {
  const { setValue } = useFormContext()
  const { field } = useController({ name })
  const buttonRef = useRef<HTMLButtonElement>(null)
  const valueDefault = defaultValue?.value
  const valueChosen = field.value ?? null
  const optionChosen = options.find((option) => option.value === valueChosen)

  useEffect(() => {
    if (valueDefault !== undefined) setValue(name, valueDefault, { shouldDirty: false, shouldValidate: false })
  }, [name, valueDefault, setValue])

  const optionPick = (option: SelectOption) => {
    field.onChange(option.value)
    onChange?.(option)
  }

  const isField = variant === 'filter'
  return (
    <div className={`kit-field ${className}`} data-disabled={disabled || undefined}>
      {isField && <FieldLabel label={label} />}
      <Listbox value={optionChosen ?? null} disabled={disabled} onChange={(option) => option && optionPick(option)}>
        <ListboxButton
          ref={(button) => {
            buttonRef.current = button
            field.ref(button)
          }}
          aria-label={label}
          className={`${isField ? 'kit-select-field' : 'kit-box-field kit-select-box'} ${classNameControl}`}
          onBlur={field.onBlur}
        >
          {!isField && label && <span className="kit-box-label">{label}</span>}
          <span className="kit-select-text">{optionChosen?.labelNode ?? optionChosen?.label ?? '-'}</span>
          <ChevronDown size={14} aria-hidden className="kit-select-arrow" />
        </ListboxButton>
        <ListboxOptions
          anchor={{ to: 'bottom start', gap: 4, padding: 8 }}
          modal={false}
          className="kit-options-list w-(--button-width)"
          style={{ zIndex: portalZIndex }}
        >
          <OptionsLayer buttonRef={buttonRef} />
          <div className={`kit-options ${classNameOptionsList}`}>
            {options.map((option) => (
              <ListboxOption key={`${option.value}-${option.label}`} value={option} className="kit-option">
                <span className="min-w-0 truncate">{option.labelNode ?? option.label}</span>
                {option === optionChosen && <Check size={14} aria-hidden className="ml-auto shrink-0" />}
              </ListboxOption>
            ))}
            {options.length === 0 && <p className="kit-options-empty">No options available</p>}
          </div>
        </ListboxOptions>
      </Listbox>
    </div>
  )
}

/** Registers the open list as a top layer. The list itself closes only by an Escape key event. */
function OptionsLayer({ buttonRef }: { buttonRef: RefObject<HTMLElement | null> }) {
  const ref = useRef<HTMLSpanElement>(null)
  const listRef = useRef<HTMLElement>(null)
  useLayoutEffect(() => {
    listRef.current = ref.current?.parentElement ?? null
  }, [])
  useTopLayer([listRef, buttonRef], true, () => {
    listRef.current?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  })
  return <span ref={ref} hidden />
}
