import { byCharacterCodes } from '../kit/format/byCharacterCodes'
import type { TableFilter } from '../kit/table/TableDataContext'
import { useSystems } from '../state/systems/SystemsStore'

/** Restricts a list of the settings to one system of the catalogue. */
export function useSystemFilter(): TableFilter {
  const systems = useSystems()
  const options = systems
    .map(({ code, title }) => ({ value: code as string, label: title }))
    .sort((one, other) => byCharacterCodes(one.value, other.value))
  return {
    id: 'systemCode',
    type: 'select',
    label: 'System',
    options: [{ value: null, label: 'Any system' }, ...options],
    isAbleSearch: true,
    fieldLayout: true,
    className: 'w-[12.5rem]',
  }
}

interface SearchFilterOptions {
  id: string
  label: string
  placeholder: string
  ariaLabel: string
}

/** Fills the rest of the filters' row. */
export const searchFilter = (options: SearchFilterOptions): TableFilter => ({
  ...options,
  type: 'searchBar',
  fieldLayout: true,
  className: 'min-w-56 flex-1',
})

/** A search as a call carries it: nothing instead of an empty one. */
export const searchText = (value: unknown): string | undefined => String(value ?? '').trim() || undefined
