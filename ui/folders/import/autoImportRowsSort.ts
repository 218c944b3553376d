import type { TableOrder } from '../../kit/table/TableDataContext'
import type { AutoImportRow } from './autoImportRows'

const sortValueOf = (row: AutoImportRow, column: string | undefined): string =>
  column === 'systemCode' || column === 'catalogTitle' ? row[column] : row.folderName.toLowerCase()

const compare = (one: string, other: string) => Number(one > other) - Number(one < other)

/** Rows of the same value stand by their folders' names. */
export function autoImportRowsSort(rows: AutoImportRow[], { column, direction }: Partial<TableOrder> = {}) {
  const sign = direction === 'DESC' ? -1 : 1
  return rows.toSorted(
    (one, other) =>
      sign * compare(sortValueOf(one, column), sortValueOf(other, column)) || compare(one.folderName, other.folderName),
  )
}
