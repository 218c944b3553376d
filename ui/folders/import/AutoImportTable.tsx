/*
 * Shows the result of a folder scan as one sortable table without pages or filters. The columns,
 * the counts and the heading are worked out from the rows at each render, and the provider gets a
 * function that sorts the rows by the order it asks for.
 */
import { countText } from '../../../common/countText'
import { AlertBox } from '../../kit/AlertBox'
import { formatNumber } from '../../kit/format/formatters'
import { CodeChip } from '../../kit/table/cells'
import { DataTable } from '../../kit/table/DataTable'
import type { TableColumn, TableQuery } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import type { AutoImportRow } from './autoImportRows'
import { autoImportRowsSort } from './autoImportRowsSort'
import type { AutoImportState } from './useAutoImport'

/**
 * Serves as the table's limit and as the threshold of the hint above it. With 620 rows the hint
 * reads "Showing first 500 of 620 subfolders."; with exactly 500 there is none.
 */
const ROWS_SHOWN = 500
const QUERY: TableQuery = { page: 1, limit: ROWS_SHOWN, order: [{ column: 'folderName', direction: 'ASC' }] }

interface AutoImportTableProps {
  autoImport: AutoImportState
  /** Shown below the number of systems that were found. */
  message: string
}

/** The folders of the mass import, each with its system and whether an emulator is installed for it. */
export function AutoImportTable({ autoImport: { romsRoot, rows, systemsInstalled }, message }: AutoImportTableProps) {
  const columns: TableColumn<AutoImportRow>[] = [
    {
      id: 'folderName',
      label: 'Folder',
      sortType: 'text',
      width: 'auto',
      // The full path is in the tooltip, as the name alone may be cut off.
      cell: ({ folderName, folderPath }) => (
        <div title={folderPath} className="truncate text-bright">
          {folderName}
        </div>
      ),
    },
    {
      id: 'systemCode',
      label: 'System',
      sortType: 'text',
      width: '7.5rem',
      cell: ({ systemCode }) => <CodeChip>{systemCode}</CodeChip>,
    },
    {
      id: 'catalogTitle',
      label: 'Emulator',
      sortType: 'text',
      width: '26rem',
      // The order of the checks matters: an emulator that is already there wins over one that the
      // import would install.
      cell: ({ catalogTitle, isAvailable, systemCode }) => (
        <div className="flex">
          <span className="truncate" title={catalogTitle}>
            {catalogTitle}
          </span>
          {isAvailable ? (
            <InstallState text="Already installed" className="text-emerald-500" />
          ) : systemsInstalled.has(systemCode) ? (
            <InstallState text="Will install now" className="text-accent" />
          ) : (
            <InstallState text="No emulator yet" className="text-steel" />
          )}
        </div>
      ),
    },
  ]
  // Folders "snes", "sfc" and "nes" give a count of three, but two systems.
  const count = rows.length
  // A system can have several folders.
  const systemsCount = new Set(rows.map(({ systemCode }) => systemCode)).size
  // The root serves as the provider's key, so another root starts afresh with the default order,
  // while a rescan of the same root keeps the order the player chose.
  return (
    <>
      <AlertBox type="success" title={`We found ${countText(systemsCount, 'system')}`} message={message} />
      {count > ROWS_SHOWN && (
        <p>
          Showing first {ROWS_SHOWN} of {formatNumber(count)} subfolders.
        </p>
      )}
      <TableDataProvider
        key={romsRoot}
        rows={({ order }) => autoImportRowsSort(rows, order[0])}
        defaultQuery={QUERY}
        defaultColumns={columns}
      >
        <DataTable showFilterToolbar={false} showPagination={false} />
      </TableDataProvider>
    </>
  )
}

/**
 * Keeps the blank before the dash, which would otherwise collapse, and does not shrink, so a long
 * title is cut instead of the state.
 */
const InstallState = ({ text, className }: { text: string; className: string }) => (
  <span className={`shrink-0 whitespace-pre ${className}`}> - {text}</span>
)
