import { useCallback, useEffect, useRef, useState } from 'react'
import { type TableRowEntry, useTableData } from './TableDataContext'

/** Rows of the current page whose content shows inside the table, by their position. */
export function useInlineExpansion() {
  const [positions, setPositions] = useState<ReadonlySet<number>>(new Set())
  const toggle = useCallback((position: number) => {
    setPositions((current) => {
      const next = new Set(current)
      if (!next.delete(position)) next.add(position)
      return next
    })
  }, [])
  return { positions, toggle }
}

/**
 * The one row whose content shows below the table. Another page, system, source, search or tab closes it; a screen's
 * own filters leave it open.
 */
export function useOutsideExpansion(initialRowId: string | number | null | undefined) {
  const { rows, query } = useTableData()
  const [rowId, setRowId] = useState(initialRowId === undefined || initialRowId === null ? null : String(initialRowId))
  const { page, limit, systemCode, sourceType, search, listTab } = query
  const listShown = JSON.stringify([page, limit, systemCode, sourceType, search, listTab])
  const listBefore = useRef(listShown)

  useEffect(() => {
    if (listBefore.current !== listShown) setRowId(null)
    listBefore.current = listShown
  }, [listShown])

  const toggle = useCallback((row: TableRowEntry) => {
    const id = String(row.key)
    setRowId((current) => (current === id ? null : id))
  }, [])
  return { row: rowId === null ? undefined : rows.find(({ key }) => String(key) === rowId), toggle }
}
