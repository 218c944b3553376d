/*
 * Draws a search box whose text belongs to the caller: each change goes out through
 * `onValueChange` and shows only when it comes back as `value`. Enter calls `onSearch` without the
 * text, so the caller searches with what it holds. The clear button shows while there is more than
 * blanks to clear and the field is enabled.
 */
import { Search, X } from 'lucide-react'
import { type Ref, useImperativeHandle, useRef } from 'react'

interface SearchFieldProps {
  /** Read to those who cannot see the field. */
  label: string
  value: string
  onValueChange: (value: string) => void
  /** The Enter key, and "confirm" on the gamepad. */
  onSearch: () => void
  placeholder?: string
  disabled?: boolean
  className?: string
  ref?: Ref<HTMLInputElement>
}

/** Searches when the player says so; lists that follow the typing have `TableSearchField`. */
export function SearchField({
  label,
  value,
  onValueChange,
  onSearch,
  placeholder,
  disabled,
  className = '',
  ref,
}: SearchFieldProps) {
  const inputRef = useRef<HTMLInputElement>(null)
  // Clearing needs the element here as well, so the field keeps its own ref and hands the same
  // element to the caller's.
  useImperativeHandle(ref, () => inputRef.current!)
  return (
    <div className={`kit-search ${className}`}>
      <Search size={15} aria-hidden className="kit-search-icon" />
      <input
        ref={inputRef}
        type="text"
        aria-label={label}
        autoComplete="off"
        spellCheck={false}
        className="kit-input"
        value={value}
        placeholder={placeholder}
        disabled={disabled}
        onChange={({ target }) => onValueChange(target.value)}
        onKeyDown={(event) => {
          // While an input method is composing, Enter accepts its suggestion and must not search.
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
          event.preventDefault()
          // A held key searches once; its repeats are still kept from submitting a form around the
          // field.
          if (!event.repeat) onSearch()
        }}
      />
      {value.trim() !== '' && !disabled && (
        <button
          type="button"
          aria-label="Clear"
          title="Clear"
          className="kit-search-clear"
          onClick={() => {
            // This empties the text without searching. The button goes away with the text, so the
            // focus moves to the input instead of being lost.
            onValueChange('')
            inputRef.current?.focus()
          }}
        >
          <X size={14} aria-hidden />
        </button>
      )}
    </div>
  )
}
