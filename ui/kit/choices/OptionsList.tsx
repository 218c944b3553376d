/*
 * Filters the options by the search text and draws what is left as a listbox, while the search
 * text and the choice stay with the owner. Keys are heard on the element around both the search
 * box and the rows. The focus itself is the cursor: a row's place among the drawn rows is also its
 * index in `optionsFound`, so both must keep the same order.
 */
import { Search } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import type { SelectOption } from './SelectOption'

interface OptionsListProps {
  id: string
  label?: string
  options: SelectOption[]
  /** The focus goes to the chosen row, for players without a pointer. */
  isFocused: boolean
  isAbleSearch: boolean
  isMultiple?: boolean
  search: string
  onSearch: (text: string) => void
  isChosen: (option: SelectOption) => boolean
  onPick: (option: SelectOption) => void
  /** What a row shows. */
  children: (option: SelectOption) => ReactNode
}

/** The rows of an open dropdown, with a search box above them when there is much to choose from. */
export function OptionsList({
  id,
  label,
  options,
  isFocused,
  isAbleSearch,
  isMultiple = false,
  search,
  onSearch,
  isChosen,
  onPick,
  children,
}: OptionsListProps) {
  // Only labels are compared, without regard to case: "eu" finds "Europe". An empty search keeps
  // every option.
  const wanted = search.toLowerCase()
  const optionsFound = options.filter((option) => option.label.toLowerCase().includes(wanted))
  const listRef = useRef<HTMLDivElement>(null)
  const searchRef = useRef<HTMLInputElement>(null)
  // An index without a row, such as -1 in an empty list, moves nothing.
  const rowFocus = (at: number) =>
    listRef.current?.querySelectorAll<HTMLElement>('[role="option"]')[at]?.focus({ focusVisible: true } as FocusOptions)

  // Runs once the list has mounted. Without a chosen row `findIndex` gives -1, which `Math.max`
  // turns into the first row.
  const onOpened = useEffectEvent(() => {
    if (isFocused && !isAbleSearch) rowFocus(Math.max(0, optionsFound.findIndex(isChosen)))
  })
  useEffect(() => onOpened(), [])

  const onKeyDown = (event: KeyboardEvent) => {
    // An input method needs Enter and the arrows while a word is being composed.
    if (event.nativeEvent.isComposing) return
    const rows = [...(listRef.current?.querySelectorAll('[role="option"]') ?? [])]
    const at = rows.indexOf(document.activeElement as Element)
    // Outside the rows `at` is -1: Enter takes the first match, and ArrowDown goes to min(-1 + 1,
    // last), which is row 0. Home, End and the space bar keep their usual work in the search text.
    const isSearching = at < 0
    const optionAt = optionsFound[Math.max(0, at)]
    const pick = () => optionAt && onPick(optionAt)
    const steps: Partial<Record<string, () => void>> = {
      ArrowDown: () => rowFocus(Math.min(at + 1, rows.length - 1)),
      // Up from the first row leads to the search box; without one the focus stays where it is.
      ArrowUp: () => (at > 0 ? rowFocus(at - 1) : searchRef.current?.focus()),
      Enter: pick,
      ...(!isSearching && { Home: () => rowFocus(0), End: () => rowFocus(rows.length - 1), ' ': pick }),
    }
    // A plain object also inherits names, so only its own entries count as steps.
    const step = Object.hasOwn(steps, event.key) ? steps[event.key] : undefined
    if (!step) return
    event.preventDefault()
    // Otherwise the steering of the focus would act on the same key.
    event.stopPropagation()
    step()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of its field and its rows.
    <div className="contents" onKeyDown={onKeyDown}>
      {isAbleSearch && (
        <div className="kit-options-search">
          <Search size={14} aria-hidden />
          <input
            ref={searchRef}
            type="text"
            value={search}
            placeholder="Search..."
            aria-label="Search the options"
            className="kit-search-input"
            onChange={(event) => onSearch(event.target.value)}
          />
        </div>
      )}
      <div
        ref={listRef}
        id={id}
        role="listbox"
        aria-label={label}
        tabIndex={-1}
        aria-multiselectable={isMultiple}
        className="kit-options"
        style={{ maxHeight: isAbleSearch ? 250 : 300 }}
      >
        {optionsFound.map((option) => (
          // biome-ignore lint/a11y/useKeyWithClickEvents: the list hears the keys of all rows.
          <div
            key={optionKey(option, options)}
            role="option"
            tabIndex={-1}
            aria-selected={isChosen(option)}
            className="kit-option"
            onClick={() => onPick(option)}
          >
            {children(option)}
          </div>
        ))}
        {optionsFound.length === 0 && (
          <p className="kit-options-empty">
            {isAbleSearch && search !== '' ? 'No options found' : 'No options available'}
          </p>
        )}
      </div>
    </div>
  )
}

/**
 * Options without a value are told apart by label and position: null with the label "Automatic" at
 * index 0 gives "Automatic-0". The position is that in the full list, so a search does not change
 * the key. A value of 0 gives "0".
 */
function optionKey(option: SelectOption, options: SelectOption[]): string {
  const hasValue = option.value !== null && option.value !== undefined && option.value !== ''
  return hasValue ? String(option.value) : `${option.label}-${options.indexOf(option)}`
}
