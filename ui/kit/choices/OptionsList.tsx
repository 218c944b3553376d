import { Search } from 'lucide-react'
import type { ReactNode } from 'react'
import type { SelectOption } from './SelectOption'

interface OptionsListProps {
  options: SelectOption[]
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
  options,
  isAbleSearch,
  isMultiple = false,
  search,
  onSearch,
  isChosen,
  onPick,
  children,
}: OptionsListProps) {
  const wanted = search.toLowerCase()
  const optionsFound = options.filter((option) => option.label.toLowerCase().includes(wanted))
  return (
    <>
      {isAbleSearch && (
        <div className="kit-options-search">
          <Search size={14} aria-hidden />
          <input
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
        role="listbox"
        tabIndex={-1}
        aria-multiselectable={isMultiple}
        className="kit-options"
        style={{ maxHeight: isAbleSearch ? 250 : 300 }}
      >
        {optionsFound.map((option) => (
          // biome-ignore lint/a11y/useKeyWithClickEvents: rows are chosen with the pointer.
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
    </>
  )
}

function optionKey(option: SelectOption, options: SelectOption[]): string {
  const hasValue = option.value !== null && option.value !== undefined && option.value !== ''
  return hasValue ? String(option.value) : `${option.label}-${options.indexOf(option)}`
}
