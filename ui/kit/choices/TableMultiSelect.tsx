/*
 * Keeps the chosen options in its own state and sends each change to the form, the owner and the
 * list's query. Picking a row and removing a chip both go through the same toggle, so these cannot
 * drift apart. The dropdown hook holds whether the list is open and what is searched for, and the
 * rows are drawn by OptionsList. A hidden select registers the field with the form, along with its
 * `required` rule.
 */
import { Check, ChevronDown, X } from 'lucide-react'
import { useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { useTableQueryField } from '../table/useTableQueryField'
import { OptionsList } from './OptionsList'
import type { SelectOption } from './SelectOption'
import { useDropdown } from './useDropdown'

interface TableMultiSelectProps {
  /** The field's name in the form and its key in the list's query. */
  name: string
  label?: string
  options: SelectOption[]
  required?: boolean
  isAbleSearch?: boolean
  onChange?: (options: SelectOption[]) => void
  defaultValue?: SelectOption[]
  className?: string
}

/**
 * Further choices are only counted, so that the control does not grow with them.
 */
const CHIPS_SHOWN = 2

/** Several choices that filter a list. */
export function TableMultiSelect({
  name,
  label,
  options,
  required = false,
  isAbleSearch = false,
  onChange,
  defaultValue = [],
  className = '',
}: TableMultiSelectProps) {
  const { register, setValue } = useFormContext()
  const { queryValue, queryValueSet } = useTableQueryField(name)
  // An array in the query wins over `defaultValue`, even an empty one, which means that nothing is
  // chosen. Values that no option has are dropped, and the rest take the order of `options`. This
  // is worked out on the first render only.
  const [optionsChosen, setOptionsChosen] = useState(() =>
    Array.isArray(queryValue) ? options.filter((option) => queryValue.includes(option.value)) : defaultValue,
  )
  const dropdown = useDropdown({ label, isAbleSearch })
  const { isOpen } = dropdown

  // Compared by value, because the options in `defaultValue` may be other objects than those in
  // `options`.
  const isChosen = (option: SelectOption) => optionsChosen.some((chosen) => chosen.value === option.value)

  // With A and B chosen, toggling A leaves B, while toggling C gives A, B, C: a new choice goes to
  // the end. The list is not closed here, so several rows can be picked in a row.
  const optionToggle = (option: SelectOption) => {
    const next = isChosen(option)
      ? optionsChosen.filter((chosen) => chosen.value !== option.value)
      : [...optionsChosen, option]
    // `optionsChosen` keeps its old content until the next render, so the steps below all work
    // with `next`. The form and the owner get whole options, the query only their values.
    setOptionsChosen(next)
    setValue(name, next)
    onChange?.(next)
    queryValueSet(next.map((chosen) => chosen.value))
  }

  // Five choices give 3, shown as "+3" after the two chips. With two or fewer the result is zero
  // or negative and no count is shown.
  const countHidden = optionsChosen.length - CHIPS_SHOWN
  return (
    <div className={`relative ${className}`}>
      <div
        {...dropdown.control}
        data-side={isOpen ? 'down' : undefined}
        className="kit-box-field kit-select-box min-h-[58px]"
      >
        <span className="flex items-center justify-between gap-2">
          <span className="kit-box-label truncate">{label}</span>
          <ChevronDown size={14} aria-hidden className="kit-select-arrow" />
        </span>
        <span className="mt-1 flex items-center gap-1">
          {optionsChosen.length === 0 && <span className="kit-select-text">-</span>}
          {optionsChosen.slice(0, CHIPS_SHOWN).map((option) => (
            <span key={String(option.value)} className="kit-chip">
              <span className="truncate">{option.label}</span>
              <button
                type="button"
                tabIndex={-1}
                aria-label={`Remove ${option.label}`}
                onClick={(event) => {
                  // The chip lies inside the control that opens the list, so its click must not
                  // travel on to it.
                  event.stopPropagation()
                  // A chip stands for a chosen option, so the toggle can only remove it here.
                  optionToggle(option)
                }}
              >
                <X size={11} aria-hidden />
              </button>
            </span>
          ))}
          {countHidden > 0 && <span className="text-bright text-xs">+{countHidden}</span>}
        </span>
      </div>
      <select
        {...register(name, { required })}
        hidden
        multiple
        aria-hidden
        tabIndex={-1}
        defaultValue={optionsChosen.map((option) => String(option.value ?? ''))}
      >
        {options.map((option) => (
          <option key={`${option.value}-${option.label}`} value={String(option.value ?? '')} />
        ))}
      </select>
      {isOpen && (
        <div ref={dropdown.listRef} data-side="down" className="kit-options-list absolute inset-x-0 top-full z-30">
          <OptionsList
            id={dropdown.listId}
            options={options}
            label={label}
            isFocused={dropdown.isOpenByKeys}
            isAbleSearch={isAbleSearch}
            isMultiple
            search={dropdown.search}
            onSearch={dropdown.setSearch}
            isChosen={isChosen}
            onPick={optionToggle}
          >
            {(option) => (
              <span className="flex min-w-0 items-center gap-2">
                <span className="kit-option-tick">
                  {isChosen(option) && <Check size={11} strokeWidth={3.5} aria-hidden />}
                </span>
                <span className="truncate">{option.label}</span>
              </span>
            )}
          </OptionsList>
        </div>
      )}
    </div>
  )
}
