/*
 * Draws the body of the table from the shared table data: placeholders while loading, a notice for
 * a failure or an empty list, and otherwise the rows. A short list is drawn whole, while a long
 * one goes through a virtualizer that fills the places of absent rows with spacers. Both ways end
 * in the same row component, which adds the expanded content below its row. Which rows are
 * expanded is decided by the caller.
 */
import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual'
import { Fragment, type ReactNode, type RefObject, useState } from 'react'
import { ActionButton } from '../buttons/ActionButton'
import { PixelPicture } from '../PixelPicture'
import { type TableRecord, type TableRowEntry, useTableData } from './TableDataContext'
import { type RowLook, TableRow } from './TableRow'

interface TableBodyProps {
  scrollRef: RefObject<HTMLElement | null>
  hasExpandColumn: boolean
  looks: RowLook<TableRecord>[]
  /**
   * Gets both the row and its position, because the table remembers an expansion inside it by
   * position and one outside it by row.
   */
  isExpanded: (row: TableRowEntry, position: number) => boolean
  /** Shown below an expanded row. */
  expandedContent?: (row: TableRowEntry) => ReactNode
  onRowClick?: (row: TableRowEntry, position: number) => void
  onRowToggle: (row: TableRowEntry, position: number) => void
}

const PLACEHOLDER_ROWS = Array.from({ length: 10 }, (_, at) => at)

// A page of the usual sizes is drawn whole. Of longer lists only what is near the visible part exists.
const ROWS_DRAWN_WHOLE = 250
/**
 * Only an estimate in pixels, used until a row has been measured: 1000 rows not yet seen count as
 * 45,000.
 */
const ROW_HEIGHT = 45
const ROWS_AHEAD = 15

export function TableBody({ hasExpandColumn, ...props }: TableBodyProps) {
  const { columns, rows, loading, error, hasError, refresh } = useTableData()
  const columnCount = columns.length + (hasExpandColumn ? 1 : 0)

  // Loading comes first, so a retry shows placeholders and not the old failure. The failure has to
  // come before the check for no rows, because the provider also hands out an empty list after an
  // error.
  if (loading) {
    return (
      <tbody aria-busy>
        {PLACEHOLDER_ROWS.map((at) => (
          <tr key={at} className="kit-table-row">
            {hasExpandColumn && <Placeholder className="size-5" />}
            {columns.map(({ id }) => (
              <Placeholder key={id} className={id === 'thumb' ? 'h-11 w-18' : 'h-3 w-3/5 max-w-40'} />
            ))}
          </tr>
        ))}
      </tbody>
    )
  }
  if (hasError) {
    // An error without a message, or with an empty one, gets the general text.
    const message = (error as { message?: string }).message || 'The API is currently unavailable.'
    return <TableNotice columnCount={columnCount} text={message} onRetry={() => void refresh()} />
  }
  if (rows.length === 0) {
    return <TableNotice columnCount={columnCount} text="There is nothing for you to see here...Keep moving!" />
  }
  // 250 rows are still drawn whole, 251 are not.
  const Rows = rows.length > ROWS_DRAWN_WHOLE ? LongRows : WholeRows
  return <Rows {...props} hasExpandColumn={hasExpandColumn} columnCount={columnCount} />
}

function Placeholder({ className }: { className: string }) {
  return (
    <td>
      <div className={`animate-pulse rounded-sm bg-elevated ${className}`} />
    </td>
  )
}

interface TableNoticeProps {
  columnCount: number
  text: string
  /** For a failure. */
  onRetry?: () => void
}

function TableNotice({ columnCount, text, onRetry }: TableNoticeProps) {
  // The retry handler alone decides whether this is a failure: it brings the alert role, the other
  // picture and the button.
  const isError = onRetry !== undefined
  return (
    <tbody>
      <tr>
        <td colSpan={columnCount} className="kit-table-notice" data-error={isError || undefined}>
          <PixelPicture name={isError ? 'plug' : 'cartridge'} pixelSize={4} className="mx-auto mb-4" />
          <span role={isError ? 'alert' : undefined}>{text}</span>
          {isError && (
            <div className="mt-4 flex justify-center">
              <ActionButton onClick={onRetry}>Try again</ActionButton>
            </div>
          )}
        </td>
      </tr>
    </tbody>
  )
}

type RowsProps = TableBodyProps & { columnCount: number }

function WholeRows(props: RowsProps) {
  const { rows } = useTableData()
  return (
    <tbody>
      {rows.map((row, position) => (
        <RowWithContent key={row.key} row={row} position={position} {...props} />
      ))}
    </tbody>
  )
}

/** Each row is a body of its own, so that it is measured together with the content below it. */
function LongRows(props: RowsProps) {
  const { rows } = useTableData()
  // A position, not a key, so after a change of rows it may point past the end. It is kept when
  // the whole window loses focus, so that the row is still there when the player comes back.
  const [focusPosition, setFocusPosition] = useState<number | null>(null)
  const virtualizer = useVirtualizer({
    count: rows.length,
    // Read when the virtualizer asks for it, as the scrolling element lies outside this component
    // and the ref is empty during the first render.
    getScrollElement: () => props.scrollRef.current,
    estimateSize: () => ROW_HEIGHT,
    // Measured heights are stored under the record's key, so they follow a row that moves to
    // another position.
    getItemKey: (position) => rows[position]!.key,
    overscan: ROWS_AHEAD,
    // The row with the focus is kept also out of view: if it were removed, the next arrow key would start from the top.
    rangeExtractor: (range) => {
      const positions = defaultRangeExtractor(range)
      if (focusPosition === null || focusPosition >= rows.length || positions.includes(focusPosition)) return positions
      // The order matters because each spacer is computed from the end of the item before it. The
      // comparison is numeric, since a plain sort would put 10 before 9.
      return [...positions, focusPosition].sort((one, other) => one - other)
    },
  })
  // With rows of 45 pixels, the focus on position 3 and the view beginning at position 40, the
  // spacers are 135 above row 3 and 1800 − 180 = 1620 between it and row 40.
  const items = virtualizer.getVirtualItems()
  return (
    <>
      {items.map(({ index, key, start }, at) => (
        <Fragment key={key}>
          <Space height={start - (items[at - 1]?.end ?? 0)} />
          <tbody
            ref={virtualizer.measureElement}
            data-index={index}
            onFocus={() => setFocusPosition(index)}
            onBlur={() => document.hasFocus() && setFocusPosition(null)}
          >
            <RowWithContent row={rows[index]!} position={index} {...props} />
          </tbody>
        </Fragment>
      ))}
      <Space height={virtualizer.getTotalSize() - (items.at(-1)?.end ?? 0)} />
    </>
  )
}

function Space({ height }: { height: number }) {
  // Neighbouring rows leave no gap, so nothing is put between them.
  if (height <= 0) return null
  return (
    <tbody aria-hidden>
      <tr style={{ height }} />
    </tbody>
  )
}

function RowWithContent({
  row,
  position,
  columnCount,
  isExpanded,
  expandedContent,
  looks,
  hasExpandColumn,
  onRowClick,
  onRowToggle,
}: RowsProps & { row: TableRowEntry; position: number }) {
  const { columns } = useTableData()
  // An open row has no content below it when `expandedContent` is absent, as is the case when the
  // table shows the content in its own panel.
  const isOpen = isExpanded(row, position)
  return (
    <Fragment>
      <TableRow
        row={row}
        position={position}
        columns={columns}
        isExpanded={isOpen}
        hasExpandColumn={hasExpandColumn}
        looks={looks}
        onClick={onRowClick}
        onToggle={onRowToggle}
      />
      {isOpen && expandedContent && (
        <tr className="kit-table-content" data-alternate={position % 2 === 1}>
          <td colSpan={columnCount}>{expandedContent(row)}</td>
        </tr>
      )}
    </Fragment>
  )
}
