import { type ReactNode, useMemo, useState } from 'react'
import { TABLE_QUERY_DEFAULT, TableDataContext, type TableQuery, useTableData } from '../kit/table/TableDataContext'

interface TableQueryStandInProps {
  initial?: Partial<TableQuery>
  /** Hears every query that a control sends. */
  onQuery?: (query: TableQuery) => void
  children: ReactNode
}

/** The query of a list, for controls that filter it. A button "Page 3" changes it from elsewhere. */
export function TableQueryStandIn({ initial, onQuery, children }: TableQueryStandInProps) {
  const outside = useTableData()
  const [query, setQuery] = useState<TableQuery>({ ...TABLE_QUERY_DEFAULT, ...initial })
  const value = useMemo(
    () => ({
      ...outside,
      query,
      queryUpdate: (next: TableQuery) => {
        setQuery(next)
        onQuery?.(next)
      },
    }),
    [outside, query, onQuery],
  )
  return (
    <TableDataContext value={value}>
      {children}
      <button type="button" onClick={() => setQuery({ ...query, page: 3 })}>
        Page 3
      </button>
    </TableDataContext>
  )
}
