import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { queryChanges } from './queryChanges'
import {
  TABLE_QUERY_DEFAULT,
  type TableColumn,
  TableDataContext,
  type TableDataContextValue,
  type TableFetchResult,
  type TableFilter,
  type TableQuery,
  type TableRecord,
} from './TableDataContext'

type TableDataProviderProps<Row extends TableRecord> = TableSettings<Row> & (TableFetch<Row> | TableRows<Row>)

/** Where the service holds the records. */
interface TableFetch<Row extends TableRecord> {
  /** Throws when there is no answer to show. */
  fetchData: (query: TableQuery) => Promise<TableFetchResult<Row>>
  rows?: undefined
}

/** Where the page holds the records itself. */
interface TableRows<Row extends TableRecord> {
  /** Those of all pages, filtered and in order. */
  rows: Row[] | ((query: TableQuery) => Row[])
  fetchData?: undefined
}

interface TableSettings<Row extends TableRecord> {
  defaultColumns?: TableColumn<Row>[]
  defaultColumnsFilters?: TableFilter[]
  defaultQuery?: TableQuery
  children: ReactNode
}

interface TableState<Row extends TableRecord> {
  tableData: Row[]
  total: number
  tableDataFilters: Record<string, unknown>
  loading: boolean
  error: unknown
}

const FETCH_DELAY_MS = 100
const NO_COLUMNS: never[] = []
const NO_FILTERS: TableFilter[] = []

/** The query of one paged list, the answer to it, and which of its records the player has selected. */
export function TableDataProvider<Row extends TableRecord>({
  fetchData,
  rows: rowsHeld,
  defaultColumns,
  defaultColumnsFilters,
  defaultQuery = TABLE_QUERY_DEFAULT,
  children,
}: TableDataProviderProps<Row>) {
  const [state, setState] = useState<TableState<Row>>({
    tableData: [],
    total: 0,
    tableDataFilters: {},
    loading: fetchData !== undefined,
    error: null,
  })
  const [selected, setSelected] = useState<ReadonlyMap<Row['id'], Row>>(new Map())
  const clearSelection = useCallback(() => setSelected(new Map()), [])

  const fetchDataLatest = useRef(fetchData)
  fetchDataLatest.current = fetchData
  const fetchNumber = useRef(0)
  const isLoading = useRef(false)

  const fetchRun = useCallback(async (query: TableQuery, { silent = false } = {}) => {
    if (!fetchDataLatest.current) return
    const number = ++fetchNumber.current
    // A silent fetch that replaces a visible one has to end the loading state of that one.
    const isSilent = silent && !isLoading.current
    isLoading.current = !isSilent
    setState((current) => ({ ...current, loading: !isSilent, error: null }))
    let changes: Partial<TableState<Row>>
    try {
      const { data, total, filters } = await fetchDataLatest.current(query)
      changes = { tableData: data, total, ...(filters && { tableDataFilters: filters }) }
    } catch (error) {
      console.error('[TableDataProvider] Failed to fetch data:', error)
      changes = { error: error ?? new Error(), ...(!isSilent && { tableData: [], total: 0 }) }
    }
    // The answer to an older query, or to a page that the player has left.
    if (number !== fetchNumber.current) return
    isLoading.current = false
    setState((current) => ({ ...current, ...changes, loading: false }))
  }, [])

  const { query, queryUpdate, queryLatest } = useTableQuery(defaultQuery, fetchRun, clearSelection)

  useEffect(() => {
    void fetchRun(queryLatest.current)
    return () => void fetchNumber.current++
  }, [fetchRun, queryLatest])

  const refresh = useCallback<TableDataContextValue['refresh']>(
    (options) => fetchRun(queryLatest.current, options),
    [fetchRun, queryLatest],
  )

  const selectedUpdate = useCallback((records: Row[]) => {
    setSelected((current) => {
      const next = new Map(records.length ? current : [])
      for (const record of records) if (!next.delete(record.id)) next.set(record.id, record)
      return next
    })
  }, [])

  const shown = rowsHeld ? { ...state, ...pageOf(rowsHeld, query) } : state
  // The last row of the last page has gone: the page before it is the last one now.
  const lastPage = Math.max(1, Math.ceil(shown.total / query.limit))
  const isBeyondEnd = !state.loading && state.error === null && shown.total > 0 && query.page > lastPage
  useEffect(() => {
    if (isBeyondEnd) queryUpdate({ ...queryLatest.current, page: lastPage })
  }, [isBeyondEnd, lastPage, queryUpdate, queryLatest])
  const { tableData } = shown
  const hasError = state.error !== null
  const rows = useMemo(
    () => (hasError ? [] : tableData.map((record) => ({ key: record.id, data: record }))),
    [hasError, tableData],
  )
  const value = {
    ...shown,
    loading: state.loading || isBeyondEnd,
    hasError,
    total: hasError ? 0 : shown.total,
    rows,
    selected,
    selectedUpdate,
    clearSelection,
    columns: defaultColumns ?? NO_COLUMNS,
    defaultColumnsFilters: defaultColumnsFilters ?? NO_FILTERS,
    query,
    queryUpdate,
    refresh,
  }
  // The components inside know the type of the records.
  return <TableDataContext value={value as unknown as TableDataContextValue}>{children}</TableDataContext>
}

function pageOf<Row extends TableRecord>(rows: TableRows<Row>['rows'], query: TableQuery) {
  const { page, limit } = query
  const rowsOfQuery = typeof rows === 'function' ? rows(query) : rows
  return { tableData: rowsOfQuery.slice((page - 1) * limit, page * limit), total: rowsOfQuery.length }
}

/** The query changes at once, so that controls copy each other's changes; a burst of changes costs one fetch. */
function useTableQuery(defaultQuery: TableQuery, onQuery: (query: TableQuery) => void, onRecordsOther: () => void) {
  const [query, setQuery] = useState(defaultQuery)
  const queryShown = useRef(query)
  queryShown.current = query
  const queryLatest = useRef(query)
  const queryFetched = useRef(query)
  const isFirstUpdate = useRef(true)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  useEffect(() => () => clearTimeout(timer.current), [])

  const queryUpdate = useCallback(
    (copy: TableQuery) => {
      // Two controls can send copies of the same query, and the changes of both count.
      const changes = queryChanges(copy, queryShown.current)
      if (Object.keys(changes).length === 0) return
      const next = { ...queryLatest.current, ...changes } as TableQuery
      if (!isFirstUpdate.current && !('page' in changes)) {
        next.page = 1
        if (!('order' in changes)) onRecordsOther()
      }
      queryLatest.current = next
      setQuery(next)

      clearTimeout(timer.current)
      timer.current = setTimeout(() => {
        if (Object.keys(queryChanges(next, queryFetched.current)).length === 0) return
        isFirstUpdate.current = false
        queryFetched.current = next
        onQuery(next)
      }, FETCH_DELAY_MS)
    },
    [onQuery, onRecordsOther],
  )
  return { query, queryUpdate, queryLatest }
}
