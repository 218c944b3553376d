import type { SystemCodeType } from '../../common/enumerations'
import { TextButton } from '../kit/ComponentKit'
import { CountBadge } from '../kit/CountBadge'
import { formatNumber } from '../kit/format/formatters'
import { Spinner } from '../kit/Spinner'
import { Tabs } from '../kit/Tabs'
import { Tooltip } from '../kit/Tooltip'
import { CodeChip, CutText } from '../kit/table/cells'
import { DataTable } from '../kit/table/DataTable'
import {
  TABLE_QUERY_DEFAULT,
  type TableColumn,
  type TableFilter,
  type TableQuery,
  useTableData,
} from '../kit/table/TableDataContext'
import { TableDataProvider } from '../kit/table/TableDataProvider'
import { useJobQueueStore } from '../state/jobs/JobQueueStore'
import { ScreenLink } from '../state/navigation/ScreenLink'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'
import { FolderActionsCell } from './FolderActionsCell'
import type { AddFolderHelpers } from './folderGate'
import { folderJobText } from './folderJobText'
import { type ListTab, type SystemFolderRow, type SystemFolders, systemFolderRowsGet } from './systemFolderRows'
import type { useFolderActions } from './useFolderActions'

interface GameFoldersTableProps {
  systems: SystemWithAvailability[]
  systemFolders: SystemFolders
  systemCodeFirst: string | null
  addFolderHelpers: AddFolderHelpers
  actions: ReturnType<typeof useFolderActions>
  onFoldersOpen: (systemCode: SystemCodeType) => void
}

const QUERY: TableQuery = { ...TABLE_QUERY_DEFAULT, listTab: 'installed', search: '' }

const FILTERS: TableFilter[] = [
  {
    id: 'search',
    type: 'searchBar',
    label: 'Search',
    placeholder: 'Search systems…',
    ariaLabel: 'Search game folder systems',
    fieldLayout: true,
    className: 'w-64',
  },
]

const gamesPageOf = (systemCode: string) => `/library/systems/system?code=${systemCode}`

export function GameFoldersTable(props: GameFoldersTableProps) {
  const { systems, systemFolders, systemCodeFirst } = props

  const rowsGet = ({ listTab, search }: TableQuery) =>
    systemFolderRowsGet(systems, systemFolders, {
      listTab: listTab as ListTab,
      search: String(search),
      systemCodeFirst,
    })

  return (
    <TableDataProvider
      rows={rowsGet}
      defaultQuery={QUERY}
      defaultColumns={columnsCreate(props)}
      defaultColumnsFilters={FILTERS}
    >
      <DataTable showPageSize={false} buttonPrimary={<ListTabs systems={systems} />} />
    </TableDataProvider>
  )
}

function ListTabs({ systems }: { systems: SystemWithAvailability[] }) {
  const { query, queryUpdate } = useTableData()
  const availableCount = systems.filter(({ isAvailable }) => isAvailable).length
  const activeTab = query.listTab as ListTab
  const tab = (key: ListTab, label: string, count: number) => ({
    key,
    label,
    badge: <CountBadge count={count} hasZero tone={key === activeTab ? 'accent' : 'quiet'} />,
  })
  return (
    <Tabs
      className="w-auto!"
      tabsStripOnly
      tabSize="compact"
      tabs={[
        tab('installed', 'Installed', availableCount),
        tab('notInstalled', 'Not yet installed', systems.length - availableCount),
      ]}
      activeTab={activeTab}
      onTabChange={(listTab) => queryUpdate({ ...query, listTab, page: 1 })}
    />
  )
}

function columnsCreate({
  addFolderHelpers,
  actions,
  onFoldersOpen,
}: GameFoldersTableProps): TableColumn<SystemFolderRow>[] {
  return [
    {
      id: 'systemCode',
      label: 'System',
      width: '8rem',
      cell: ({ systemCode }) => <CodeChip>{systemCode}</CodeChip>,
    },
    {
      id: 'systemTitle',
      label: 'Title',
      width: 'auto',
      cell: ({ systemTitle }) => <CutText text={systemTitle} className="text-bright" />,
    },
    {
      id: 'folderCount',
      label: 'Folders',
      width: '6rem',
      cell: (row) => <FolderCountCell row={row} onOpen={() => onFoldersOpen(row.systemCode)} />,
    },
    { id: 'totalFiles', label: 'Files', width: '13rem', cell: (row) => <FilesCell row={row} /> },
    {
      id: 'extensions',
      label: 'Extensions',
      width: '11rem',
      cell: ({ extensions }) => <CutText text={extensions} />,
    },
    {
      id: 'viewGames',
      label: 'Games',
      width: '7.25rem',
      cell: ({ isAvailable, systemCode }) =>
        isAvailable ? (
          <Tooltip label="View games for this system">
            <ScreenLink to={gamesPageOf(systemCode)} className="whitespace-nowrap">
              View games
            </ScreenLink>
          </Tooltip>
        ) : (
          '—'
        ),
    },
    {
      id: 'actions',
      label: 'Actions',
      isLabelHidden: true,
      // In a narrow window, PC games have their buttons below each other, and the other columns pass behind them all.
      width: 'clamp(9rem, 100vw - 68rem, 22.5rem)',
      isPinned: true,
      align: 'right',
      cell: (row) => (
        <FolderActionsCell row={row} addFolderHelper={addFolderHelpers[row.systemCode]} actions={actions} />
      ),
    },
  ]
}

interface FolderCountCellProps {
  row: SystemFolderRow
  onOpen: () => void
}

function FolderCountCell({ row: { folders, folderCount }, onOpen }: FolderCountCellProps) {
  if (folders === undefined) return <div className="h-3 w-6 animate-pulse rounded-sm bg-elevated" />
  if (folders === null) return '—'
  if (folderCount === 0) return '0'
  return (
    <Tooltip label="View folders">
      <TextButton onClick={onOpen}>{folderCount}</TextButton>
    </Tooltip>
  )
}

/** The number of game files of a system, or the progress of the job that scans or matches them. */
function FilesCell({ row: { systemCode, totalFiles } }: { row: SystemFolderRow }) {
  const jobText = useJobQueueStore(({ jobQueueInfo, jobProgress }) =>
    folderJobText(jobQueueInfo.jobs, jobProgress, systemCode),
  )
  if (jobText === null) return totalFiles > 0 ? formatNumber(totalFiles) : '—'
  return (
    <span className="flex items-center gap-2 whitespace-nowrap text-accent tabular-nums">
      <Spinner size={13} />
      {jobText}
    </span>
  )
}
