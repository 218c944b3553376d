/*
 * Lays out the filters of a table in a wrapping row and picks the form control for each from its
 * type. A filter's id serves both as the field's name and as its key in the query, so the two have
 * to agree.
 */
import type { ReactNode } from 'react'
import { TableMultiSelect } from '../choices/TableMultiSelect'
import { TableSelect } from '../choices/TableSelect'
import { TableSearchField } from '../fields/TableSearchField'
import { type TableFilter, useTableData } from './TableDataContext'
import { TableSearchBar } from './TableSearchBar'

export const FILTER_ROW_CLASS = 'flex flex-wrap items-end gap-3'
/** Added to a row that stands at the right. */
export const FILTER_ROW_END_CLASS = 'ml-auto justify-end md:max-w-[56rem]'

interface TableFilterToolbarProps {
  filters: TableFilter[]
  /** Stands after the last filter. */
  suffix?: ReactNode
}

export function TableFilterToolbar({ filters, suffix }: TableFilterToolbarProps) {
  if (filters.length === 0 && !suffix) return null
  return (
    <div className={`${FILTER_ROW_CLASS} min-w-0 flex-1`}>
      {filters.map((filter) => (
        <div key={filter.id} className={`shrink-0 ${filter.className ?? 'w-36'}`}>
          <TableFilterField filter={filter} />
        </div>
      ))}
      {suffix}
    </div>
  )
}

export function TableFilterField({ filter }: { filter: TableFilter }) {
  const { query, tableDataFilters } = useTableData()
  const { id, label, type, isAbleSearch, fieldLayout, placeholder, ariaLabel, classNameExtra } = filter
  // A function gets the choices that came with the fetched data, an empty object until an answer
  // has brought some.
  const options = typeof filter.options === 'function' ? filter.options(tableDataFilters) : filter.options

  if (type === 'searchBar') return <TableSearchBar {...filter} />
  if (type === 'select' && options) {
    // A filter missing from the query counts as null and so picks the option whose value is null,
    // if there is one. The comparison is strict: 5 does not find "5".
    const chosen = options.find(({ value }) => value === (query[id] ?? null))
    return (
      <TableSelect
        name={id}
        label={label}
        options={options}
        isAbleSearch={isAbleSearch}
        fieldLayout={fieldLayout}
        defaultValue={chosen}
        className="w-full"
      />
    )
  }
  if (type === 'selectMulti' && options)
    return <TableMultiSelect name={id} label={label} options={options} isAbleSearch={isAbleSearch} />
  // Also reached by a select without options and by an unknown type, which both become a text
  // field.
  return (
    <TableSearchField
      name={id}
      label={label}
      placeholder={placeholder}
      ariaLabel={ariaLabel}
      classNameExtra={classNameExtra}
    />
  )
}
