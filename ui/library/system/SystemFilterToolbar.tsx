import { ListFilter } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import { useInputScope } from '../../input/useInputScope'
import { useTopLayer } from '../../input/useTopLayer'
import { useMenuFocus } from '../../kit/menu/useMenuFocus'
import { genresLoader } from '../../state/games/genresLoader'
import type { SystemFilters } from '../../state/games/SystemFilters'
import { useSystemFilters, useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'
import { useLoaded } from '../../state/loader/useLoaded'
import { FilterChips } from './FilterChips'
import { FilterDropdown } from './FilterDropdown'
import { filterChipsGet, filterChoicesGet, type GenreChoice } from './toolbarFilters'

// For the list of genres the service counts all games of the system, which would delay the first covers.
const GENRES_DELAY_MS = 500

/** The filters of the system in the address: a button that offers them, and a chip for each that is set. */
export function SystemFilterToolbar() {
  const systemCode = useSystemCode()
  const filters = useSystemFilters(systemCode)
  const genres = useSystemGenres(systemCode)
  const [isOpen, setIsOpen] = useState(false)
  const ref = useRef<HTMLDivElement>(null)
  const buttonRef = useRef<HTMLButtonElement>(null)
  useTopLayer([ref], isOpen, () => setIsOpen(false))
  useInputScope((action) => {
    if (action !== 'filterOpen') return false
    // The menu gives the focus back to the button: the games in the list will be others.
    buttonRef.current?.focus()
    setIsOpen(true)
    return true
  })

  const filtersChange = (changes: Partial<SystemFilters>) => {
    setIsOpen(false)
    if (systemCode) useSystemFiltersStore.getState().updateSystemFilters(systemCode, changes)
  }
  return (
    <div className="flex min-w-0 shrink items-center gap-3">
      <div ref={ref} className="relative">
        <button
          ref={buttonRef}
          type="button"
          title="Filters"
          aria-label="Filters"
          aria-expanded={isOpen}
          className="flex size-9 items-center justify-center rounded-md border border-elevated bg-base text-steel transition-colors hover:border-muted hover:text-bright aria-expanded:border-accent aria-expanded:text-accent"
          onClick={() => setIsOpen(!isOpen)}
        >
          <ListFilter size={16} aria-hidden />
        </button>
        {isOpen && <FilterPopover filters={filters} genres={genres} onChange={filtersChange} />}
      </div>
      <FilterChips chips={filterChipsGet(filters, genres)} onChange={filtersChange} />
    </div>
  )
}

interface FilterPopoverProps {
  filters: SystemFilters
  genres: readonly GenreChoice[]
  onChange: (changes: Partial<SystemFilters>) => void
}

function FilterPopover({ filters, genres, onChange }: FilterPopoverProps) {
  const ref = useMenuFocus()
  return (
    <div
      ref={ref}
      role="dialog"
      aria-label="Browse filters"
      className="kit-context-menu absolute top-[calc(100%+6px)] left-0 flex w-72 flex-col gap-2 p-3"
    >
      <h2 className="font-bold text-hint text-micro uppercase tracking-[0.14em]">Browse filters</h2>
      {filterChoicesGet(filters, genres).map((filter, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the drop-downs are always the same five.
        <FilterDropdown key={index} filter={filter} onChoose={({ changes }) => onChange(changes)} />
      ))}
    </div>
  )
}

/** Asked for behind the first covers, at each visit: the player may have added games meanwhile. */
function useSystemGenres(systemCode: SystemCodeType | ''): readonly GenreChoice[] {
  const [codeDue, setCodeDue] = useState<SystemCodeType | null>(null)
  useEffect(() => {
    if (!systemCode) return
    const timer = setTimeout(() => setCodeDue(systemCode), GENRES_DELAY_MS)
    return () => clearTimeout(timer)
  }, [systemCode])
  const { value } = useLoaded(genresLoader, codeDue === systemCode ? codeDue : null)
  return value ?? []
}
