import { type ReactNode, useCallback, useEffect, useRef } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { TableSelect } from '../choices/TableSelect'
import { enumToOptions } from '../format/options'
import { TableBody } from './TableBody'
import {
  type TableColumn,
  type TableFilter,
  type TableRecord,
  type TableRowEntry,
  useTableData,
} from './TableDataContext'
import { FILTER_ROW_CLASS, FILTER_ROW_END_CLASS, TableFilterToolbar } from './TableFilterToolbar'
import { TableHead } from './TableHead'
import { TablePagination } from './TablePagination'
import type { RowLook } from './TableRow'
import { useInlineExpansion, useOutsideExpansion } from './useRowExpansion'

interface DataTableProps<Row extends TableRecord> {
  filters?: TableFilter[]
  /** Stands at the end of the filters, in the place of the page size. */
  buttonPrimary?: ReactNode
  showFilterToolbar?: boolean
  showPageSize?: boolean
  showPagination?: boolean
  rowClickable?: boolean
  onRowClick?: (row: TableRowEntry<Row>) => void
  conditionalRowsStyles?: RowLook<Row>[]
  expandable?: boolean
  expandedContent?: (row: TableRowEntry<Row>) => ReactNode
  /** Shows the content of one row at a time below the table. */
  expandOutsideTable?: boolean
  initialExpandedRowId?: Row['id'] | null
  expandOnRowClick?: boolean
  showExpandColumn?: boolean
  /** Where a returning player left off, once the rows are there. */
  initialScrollTop?: number
  onScroll?: (scrollTop: number) => void
  /** False when the page has a form around the table. */
  wrapWithFormProvider?: boolean
}

export const PAGE_SIZE_OPTIONS = enumToOptions({ '10': 10, '50': 50, '100': 100, '250': 250 })

const WIDTH_DEFAULT = '10rem'
const NO_LOOKS: never[] = []

/** Shows the records of the nearest `TableDataProvider`, one page at a time. */
export function DataTable<Row extends TableRecord = TableRecord>({
  wrapWithFormProvider = true,
  ...table
}: DataTableProps<Row>) {
  const form = useForm()
  // The provider around the table determines the type of its rows.
  const content = <DataTableContent {...(table as unknown as DataTableProps<TableRecord>)} />
  return wrapWithFormProvider ? <FormProvider {...form}>{content}</FormProvider> : content
}

function DataTableContent({
  filters = [],
  buttonPrimary,
  showFilterToolbar = true,
  showPageSize = true,
  showPagination = true,
  rowClickable = false,
  onRowClick,
  conditionalRowsStyles = NO_LOOKS,
  expandable = false,
  expandedContent,
  expandOutsideTable = false,
  initialExpandedRowId,
  expandOnRowClick = true,
  showExpandColumn = expandable,
  initialScrollTop = 0,
  onScroll,
}: DataTableProps<TableRecord>) {
  const { columns, loading, query, defaultColumnsFilters } = useTableData()
  const inline = useInlineExpansion()
  const outside = useOutsideExpansion(initialExpandedRowId)
  const scrollRef = useRef<HTMLDivElement>(null)
  const hasExpandColumn = expandable && showExpandColumn
  const hasFilters = filters.length > 0 || defaultColumnsFilters.length > 0

  const rowToggle = useCallback(
    (row: TableRowEntry, position: number) => (expandOutsideTable ? outside.toggle(row) : inline.toggle(position)),
    [expandOutsideTable, outside.toggle, inline.toggle],
  )
  const rowClickToggle = expandable && expandOnRowClick ? rowToggle : undefined

  // A new page begins at its first row, also where the rows are at hand and nothing is seen to load.
  const scrollTopNext = useRef(initialScrollTop)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a changed query brings other rows.
  useEffect(() => {
    if (!scrollRef.current) return
    scrollRef.current.scrollTop = loading ? 0 : scrollTopNext.current
    if (!loading) scrollTopNext.current = 0
  }, [loading, query])

  return (
    <div className="kit-table">
      {showFilterToolbar && (showPageSize || hasFilters || buttonPrimary) && (
        <div className="flex shrink-0 items-end justify-between gap-3">
          {hasFilters && <TableFilterToolbar filters={defaultColumnsFilters} suffix={buttonPrimary} />}
          {!hasFilters && buttonPrimary && (
            <div className={`${FILTER_ROW_CLASS} ${FILTER_ROW_END_CLASS}`}>{buttonPrimary}</div>
          )}
          {!buttonPrimary && showPageSize && <PageSizeSelect />}
        </div>
      )}
      <div className="kit-table-frame">
        <div
          ref={scrollRef}
          className="kit-table-scroll"
          onScroll={onScroll && (({ currentTarget }) => onScroll(currentTarget.scrollTop))}
        >
          <table style={{ minWidth: tableWidth(columns, hasExpandColumn) }}>
            <colgroup>
              {hasExpandColumn && <col style={{ width: 44 }} />}
              {columns.map(({ id, width = WIDTH_DEFAULT }) => (
                <col key={id} style={{ width }} />
              ))}
              {/* An empty column takes the width that is left, so that the others keep theirs. */}
              {!columns.some(({ width }) => width === 'auto') && <col />}
            </colgroup>
            <TableHead hasExpandColumn={hasExpandColumn} />
            <TableBody
              scrollRef={scrollRef}
              hasExpandColumn={hasExpandColumn}
              looks={conditionalRowsStyles}
              isExpanded={(row, position) =>
                expandable && (expandOutsideTable ? row === outside.row : inline.positions.has(position))
              }
              expandedContent={expandOutsideTable ? undefined : expandedContent}
              onRowClick={rowClickable ? onRowClick : rowClickToggle}
              onRowToggle={rowToggle}
            />
          </table>
        </div>
        {expandOutsideTable && outside.row && expandedContent && (
          <div className="kit-table-panel">{expandedContent(outside.row)}</div>
        )}
        {showPagination && <TablePagination />}
      </div>
    </div>
  )
}

/** Below this width the table scrolls sideways. */
function tableWidth(columns: TableColumn[], hasExpandColumn: boolean): string {
  const widths = columns.map(({ width = WIDTH_DEFAULT }) => (width === 'auto' ? WIDTH_DEFAULT : width))
  return `calc(${[hasExpandColumn ? '44px' : '0px', ...widths].join(' + ')})`
}

function PageSizeSelect() {
  const { query } = useTableData()
  return (
    <TableSelect
      name="limit"
      label="Records"
      options={PAGE_SIZE_OPTIONS}
      defaultValue={PAGE_SIZE_OPTIONS.find(({ value }) => value === query.limit)}
      fieldLayout
      className="ml-auto w-24 shrink-0"
    />
  )
}
