import { createContext, type ReactNode, useContext } from 'react'
import type { SelectOption } from '../choices/SelectOption'

// What a paged list and the controls around it share. Outside a provider there is an empty list, and writes go nowhere.

export interface TableOrder {
  column: string
  direction: 'ASC' | 'DESC'
}

/** Beside these, one key for each filter: a text, a single value (null for no restriction) or a list of values. */
export interface TableQuery {
  page: number
  limit: number
  order: TableOrder[]
  [filterId: string]: unknown
}

export interface TableRecord {
  id: string | number
}

export interface TableFetchResult<Row extends TableRecord = TableRecord> {
  data: Row[]
  /** The number of records over all pages. */
  total: number
  /** What filters offer to choose from, when the service tells it. */
  filters?: Record<string, unknown>
}

export interface TableColumn<Row extends TableRecord = TableRecord> {
  id: string
  label: string
  /** The column tells by itself what it holds, so only screen readers get the label. */
  isLabelHidden?: boolean
  /** The id when absent. */
  idSort?: string
  /** Any value makes the column sortable. */
  sortType?: string
  /** A CSS length; "auto" shares what the other columns leave. 10rem when absent. */
  width?: string
  className?: string
  /** The last column can stay in view, and the others pass behind it. */
  isPinned?: boolean
  align?: 'left' | 'center' | 'right'
  cell?: (record: Row) => ReactNode
}

export interface TableFilter {
  id: string
  label: string
  type?: 'select' | 'selectMulti' | 'searchBar' | (string & {})
  options?: SelectOption[] | ((tableDataFilters: Record<string, unknown>) => SelectOption[])
  isAbleSearch?: boolean
  fieldLayout?: boolean
  placeholder?: string
  ariaLabel?: string
  classNameExtra?: string
  /** The width of the filter's box, as a class. */
  className?: string
}

export interface TableRowEntry<Row extends TableRecord = TableRecord> {
  key: Row['id']
  data: Row
}

export interface TableDataContextValue<Row extends TableRecord = TableRecord> {
  tableData: Row[]
  total: number
  rows: TableRowEntry<Row>[]
  /** In the order in which the player chose them. */
  selected: Map<Row['id'], Row>
  selectedUpdate(records: Row[]): void
  clearSelection(): void
  loading: boolean
  columns: TableColumn<Row>[]
  /** With everything that the player has chosen, also what is not asked for yet. */
  query: TableQuery
  /** Takes a copy of the query with some keys changed. */
  queryUpdate(query: TableQuery): void
  defaultColumnsFilters: TableFilter[]
  tableDataFilters: Record<string, unknown>
  error: unknown
  hasError: boolean
  refresh(options?: { silent?: boolean }): Promise<void>
}

/** The column whose header selects the whole page. */
export const SELECTOR_COLUMN = 'selector'

export const TABLE_QUERY_DEFAULT: TableQuery = { page: 1, limit: 50, order: [] }

const OUTSIDE_PROVIDER: TableDataContextValue = {
  tableData: [],
  total: 0,
  rows: [],
  selected: new Map(),
  selectedUpdate: () => undefined,
  clearSelection: () => undefined,
  loading: false,
  columns: [],
  query: TABLE_QUERY_DEFAULT,
  queryUpdate: () => undefined,
  defaultColumnsFilters: [],
  tableDataFilters: {},
  error: null,
  hasError: false,
  refresh: async () => undefined,
}

export const TableDataContext = createContext<TableDataContextValue>(OUTSIDE_PROVIDER)

export const useTableData = <Row extends TableRecord = TableRecord>() =>
  useContext(TableDataContext) as unknown as TableDataContextValue<Row>
