/*
 * Renders one record as a table row, with an optional expand button in front of its cells. Clicks
 * go to two separate callbacks: the button calls `onToggle`, the rest of the row calls `onClick`,
 * and both get the row with its position. The row holds no state, so whether it is expanded is up
 * to the caller. `memo` compares props by identity, so columns, looks and callbacks must stay the
 * same objects between renders to save any work.
 */
import { ChevronDown, ChevronRight } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import type { TableColumn, TableRecord, TableRowEntry } from './TableDataContext'

export interface RowLook<Row extends TableRecord> {
  /** Tells whether a row gets the style. */
  when: (row: TableRowEntry<Row>) => boolean
  /** Classes. */
  style: string
}

interface TableRowProps {
  row: TableRowEntry
  position: number
  columns: TableColumn[]
  isExpanded: boolean
  hasExpandColumn: boolean
  looks: RowLook<TableRecord>[]
  onClick?: (row: TableRowEntry, position: number) => void
  onToggle: (row: TableRowEntry, position: number) => void
}

/** `memo`, so that a click in one row does not render the whole page. */
export const TableRow = memo(function TableRow({
  row,
  position,
  columns,
  isExpanded,
  hasExpandColumn,
  looks,
  onClick,
  onToggle,
}: TableRowProps) {
  const classNames = looks.filter(({ when }) => when(row)).map(({ style }) => style)
  const Chevron = isExpanded ? ChevronDown : ChevronRight
  return (
    <tr
      data-clickable={onClick !== undefined || undefined}
      data-expanded={isExpanded || undefined}
      className={`kit-table-row ${classNames.join(' ')}`}
      onClick={(event) => {
        // Also cancels the default action of whatever was clicked inside the row, unless that
        // element stopped the click first.
        event.preventDefault()
        onClick?.(row, position)
      }}
    >
      {hasExpandColumn && (
        <td>
          <button
            type="button"
            aria-label={isExpanded ? 'Collapse' : 'Expand'}
            aria-expanded={isExpanded}
            className="kit-table-expand"
            onClick={(event) => {
              // Without this the click would go on to the row and run `onClick` too.
              event.stopPropagation()
              onToggle(row, position)
            }}
          >
            <Chevron size={16} aria-hidden />
          </button>
        </td>
      )}
      {columns.map((column) => (
        <TableCell key={column.id} column={column} record={row.data} />
      ))}
    </tr>
  )
})

function TableCell({ column, record }: { column: TableColumn; record: TableRecord }) {
  const { id, cell, className, isPinned, align } = column
  const content = cell ? cell(record) : (record as unknown as Record<string, ReactNode>)[id]
  // Text, numbers, booleans and empty values get the truncating wrapper; elements are objects and
  // go in as they are. Booleans become text because React renders nothing for them.
  const isPlain = content === null || typeof content !== 'object'
  return (
    <td data-align={align} data-pinned={isPinned} className={className}>
      {isPlain ? <div className="truncate">{typeof content === 'boolean' ? String(content) : content}</div> : content}
    </td>
  )
}
