import { useCallback, useRef } from 'react'
import { useTableData } from './TableDataContext'

/** One key of the list's query, for a control that filters by it. */
export function useTableQueryField(name: string) {
  const { query, queryUpdate } = useTableData()
  // A control may write its value late, and must not undo what changed in the query meanwhile.
  const latest = useRef({ query, queryUpdate })
  latest.current = { query, queryUpdate }
  const queryValueSet = useCallback(
    (value: unknown) => latest.current.queryUpdate({ ...latest.current.query, [name]: value }),
    [name],
  )
  return { queryValue: query[name], queryValueSet }
}
