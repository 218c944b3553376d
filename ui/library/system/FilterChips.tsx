/*
 * Shows the filters that are set as a row of chips and holds no state of its own. Each chip brings
 * its changes ready-made: the × hands on those that clear it, and where the chip has `toggles`,
 * its text is a button as well and hands on those instead.
 */
import type { SystemFilters } from '../../state/games/SystemFilters'
import type { FilterChip } from './toolbarFilters'

interface FilterChipsProps {
  chips: FilterChip[]
  /**
   * Receives only the fields that change, so the parent has to merge them into the filters it
   * holds.
   */
  onChange: (changes: Partial<SystemFilters>) => void
}

/** A chip for each filter and sort order that is set, with a button that clears it. */
export function FilterChips({ chips, onChange }: FilterChipsProps) {
  // The frame goes with the last chip, or its left border and padding would remain.
  if (!chips.length) return null
  return (
    <div className="flex min-w-0 items-center gap-1.5 border-elevated border-l pl-3">
      {chips.map(({ text, clearName, clearTitle, clears, toggles }) => (
        <span
          key={clearName}
          className="flex h-7 min-w-0 items-center rounded-full bg-accent/12 pl-3 font-semibold text-accent text-xs"
        >
          {toggles ? (
            <button
              type="button"
              title={toggles.title}
              aria-label={toggles.name}
              className="truncate rounded-full hover:text-bright"
              onClick={() => onChange(toggles.changes)}
            >
              {text}
            </button>
          ) : (
            <span className="truncate">{text}</span>
          )}
          <button
            type="button"
            title={clearTitle}
            aria-label={clearName}
            className="flex size-7 shrink-0 items-center justify-center rounded-full text-base leading-none hover:text-bright"
            onClick={() => onChange(clears)}
          >
            ×
          </button>
        </span>
      ))}
    </div>
  )
}
