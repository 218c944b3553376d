import { byCharacterCodes } from '../../kit/format/byCharacterCodes'
import type { TableOrder } from '../../kit/table/TableDataContext'
import type { AutoImportRow } from './autoImportRows'

const sortValueOf = (row: AutoImportRow, column: string | undefined): string =>
  column === 'systemCode' || column === 'catalogTitle' ? row[column] : row.folderName.toLowerCase()

/** Rows with the same value are sorted by their folders' names. */
export function autoImportRowsSort(rows: AutoImportRow[], { column, direction }: Partial<TableOrder> = {}) {
  const sign = direction === 'DESC' ? -1 : 1
  return rows.toSorted(
    (one, other) =>
      sign * byCharacterCodes(sortValueOf(one, column), sortValueOf(other, column)) ||
      byCharacterCodes(one.folderName, other.folderName),
  )
}
