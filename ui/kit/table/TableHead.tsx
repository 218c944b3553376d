/*
 * Renders the header row of the table from the columns in the shared table data. A column ends up
 * as one of three cells: the checkbox for the page's selection, a bare label, or a sort button. A
 * click on a sort button builds a new order with `orderToggle` and hands the whole query to
 * `queryUpdate`. No sort state is kept here: the arrow is read back from `query.order`.
 */
import { ArrowDown, ArrowUp, ChevronsUpDown } from 'lucide-react'
import { FormCheckbox } from '../choices/FormCheckbox'
import { orderToggle } from './queryChanges'
import { SELECTOR_COLUMN, type TableColumn, type TableOrder, useTableData } from './TableDataContext'

const looksByDirection = {
  ASC: { Icon: ArrowUp, sort: 'ascending' },
  DESC: { Icon: ArrowDown, sort: 'descending' },
} as const satisfies Record<TableOrder['direction'], unknown>

export function TableHead({ hasExpandColumn }: { hasExpandColumn: boolean }) {
  const { columns } = useTableData()
  return (
    <thead>
      <tr>
        {hasExpandColumn && (
          <th>
            <span className="sr-only">Expand</span>
          </th>
        )}
        {columns.map((column) => (
          <TableHeaderCell key={column.id} column={column} />
        ))}
      </tr>
    </thead>
  )
}

function TableHeaderCell({ column }: { column: TableColumn }) {
  const { query, queryUpdate } = useTableData()
  // `idSort` falls back to `id`. The lookup of the direction and the toggle both have to use it,
  // or the arrow would not follow the click.
  const { id, label, isLabelHidden, idSort = id, sortType, isPinned, align } = column
  if (id === SELECTOR_COLUMN) {
    return (
      <th data-align={align}>
        <span className="flex justify-center">
          <TableSelectAll />
        </span>
      </th>
    )
  }
  if (sortType === undefined)
    return (
      <th data-align={align} data-pinned={isPinned}>
        {isLabelHidden ? <span className="sr-only">{label}</span> : label}
      </th>
    )

  // Looks through the whole order, not just its first entry. After clicks on two columns both are
  // still in the order, so both show an arrow.
  const direction = query.order.find((entry) => entry.column === idSort)?.direction
  const look = direction && looksByDirection[direction]
  const Icon = look?.Icon ?? ChevronsUpDown
  return (
    <th data-align={align} data-pinned={isPinned} data-sorted={Boolean(look)} aria-sort={look?.sort ?? 'none'}>
      <button
        type="button"
        tabIndex={-1}
        onClick={() => queryUpdate({ ...query, order: orderToggle(query.order, idSort) })}
      >
        <span className="truncate">{label}</span>
        <Icon size={12} aria-hidden className="shrink-0" />
      </button>
    </th>
  )
}

/** Turns the selection of every record on the page over. */
export function TableSelectAll() {
  // One selected record is enough for the tick, even if it is on another page.
  const { tableData, selected, selectedUpdate } = useTableData()
  return (
    <FormCheckbox
      name="selector-all"
      label={<span className="sr-only">Select the page</span>}
      variant="accent"
      checked={selected.size > 0}
      onChange={() => selectedUpdate(tableData)}
    />
  )
}
