/*
 * Shows the scanned files as a paged table and lets the user match them to games. The provider
 * calls filesFetch with the table's current query, and the header, the cells and the operation bar
 * read the result from the provider's context. A match can start from the file name in a row or
 * from the bar for the selected rows. Both ways go through useFilesMatch, which opens the dialog
 * and refreshes the table after a change.
 */
import type { UserFilesQuery } from '../../../common/channel/vantor/library'
import type { UserFile } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { toastSuccess } from '../../kit/AppToasts'
import { TextButton } from '../../kit/ComponentKit'
import { useModal } from '../../kit/ModalProvider'
import { PageCanvas } from '../../kit/PageCanvas'
import { CodeChip, CutFileName, CutText } from '../../kit/table/cells'
import { DataTable } from '../../kit/table/DataTable'
import {
  SELECTOR_COLUMN,
  TABLE_QUERY_DEFAULT,
  type TableColumn,
  type TableFilter,
  type TableQuery,
  useTableData,
} from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { TableOperationBar } from '../../kit/table/TableOperationBar'
import { TableRowSelect } from '../../kit/table/TableRowSelect'
import { answerWithin } from '../../state/loader/answerWithin'
import { searchFilter, searchText, useSystemFilter } from '../systemFilter'
import { ListHeader } from './ListHeader'

/**
 * The spread comes first, so the keys below win over the defaults. Null stands for "no
 * restriction", and filesFetch leaves such a filter out of the request.
 */
const QUERY: TableQuery = {
  ...TABLE_QUERY_DEFAULT,
  title: '',
  systemCode: null,
  matchPercentMax: null,
  hasGameMatch: null,
}

/**
 * Each id is a key of QUERY, and filesFetch reads the chosen value under that name. The 0 of "0%"
 * is a real limit and differs from the null of "Any".
 */
const FILTERS: TableFilter[] = [
  {
    id: 'matchPercentMax',
    type: 'select',
    label: 'Match %',
    options: [
      { value: null, label: 'Any' },
      ...[75, 50, 25].map((percent) => ({ value: percent, label: `≤ ${percent}%` })),
      { value: 0, label: '0%' },
    ],
    fieldLayout: true,
    className: 'w-40',
  },
  {
    id: 'hasGameMatch',
    type: 'select',
    label: 'Has match',
    options: [
      { value: null, label: 'Any' },
      { value: 'yes', label: 'Yes' },
      { value: 'no', label: 'No' },
    ],
    fieldLayout: true,
    className: 'w-40',
  },
  searchFilter({
    id: 'title',
    label: 'Search title',
    placeholder: 'Search by title or filename…',
    ariaLabel: 'Search files by title or path',
  }),
]

/**
 * Both bounds are inclusive: 90 is green, 89 and 60 are amber, 59 is red.
 */
const matchTone = (percent: number) =>
  percent >= 90 ? 'text-emerald-400' : percent >= 60 ? 'text-amber-400' : 'text-red-400'

/**
 * These cells are drawn inside the provider, which MatchLink needs, as it reads the table's
 * refresh from the context.
 */
const COLUMNS: TableColumn<UserFile>[] = [
  { id: SELECTOR_COLUMN, label: '', width: '46px', align: 'center', cell: (row) => <TableRowSelect row={row} /> },
  { id: 'systemCode', label: 'System', width: '110px', cell: ({ systemCode }) => <CodeChip>{systemCode}</CodeChip> },
  {
    id: 'matchPercent',
    label: 'Match',
    width: '90px',
    cell: ({ matchPercent }) => (
      <span className={`font-bold font-mono ${matchTone(matchPercent)}`}>{matchPercent}%</span>
    ),
  },
  {
    id: 'game',
    label: 'Matched Game',
    width: 'auto',
    cell: ({ game }) =>
      game ? <CutText text={game.title} className="text-bright" /> : <span className="text-hint">No match</span>,
  },
  { id: 'path', label: 'File', width: 'auto', cell: (file) => <MatchLink file={file} /> },
]

/** The game files that this computer's scans have found, and how well each matches a game of the catalogue. */
export function UserFilesPage() {
  // Comes from a hook, so it cannot stand in the constant FILTERS and is put before them on
  // render.
  const systemFilter = useSystemFilter()
  return (
    <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasBottomPadding className="pb-4">
      <TableDataProvider
        fetchData={filesFetch}
        defaultQuery={QUERY}
        defaultColumns={COLUMNS}
        defaultColumnsFilters={[systemFilter, ...FILTERS]}
      >
        <ListHeader
          title="Files"
          loadingText="Loading library files…"
          textGet={(count, isOne) => `${count} file${isOne ? '' : 's'} indexed across your ROM folders`}
        />
        <DataTable showPageSize={false} buttonPrimary={<MatchOperation />} />
      </TableDataProvider>
    </PageCanvas>
  )
}

async function filesFetch({ page, limit, systemCode, hasGameMatch, matchPercentMax, title }: TableQuery) {
  // An empty system code is dropped by ||, but the percentage needs ??, or the limit 0 would be
  // lost and "0%" would act like "Any". The choice of match becomes a flag with three states: 'no'
  // gives true, 'yes' gives false, and null gives undefined.
  const query = {
    page,
    limit,
    systemCode: systemCode || undefined,
    showUnknowns: hasGameMatch ? hasGameMatch === 'no' : undefined,
    matchPercentMax: matchPercentMax ?? undefined,
    title: searchText(title),
  } as UserFilesQuery
  const answer = await answerWithin(ipc.apiVantor.userFilesGet(query))
  // Stands before the total is read, so a failed answer ends in an error here and does not reach
  // the cast below.
  const data = apiListOrThrow(answer, 'Failed to fetch user files')
  return { data, total: (answer as { total: number }).total }
}

/** Opens the dialog that matches files by hand, and loads the page again when it has changed something. */
function useFilesMatch() {
  const { modalOpen } = useModal()
  const { refresh } = useTableData()
  // Called by the dialog with its two counts. With 0 and 0 nothing has changed, so there is
  // neither a message nor a reload. Matches take precedence in the message: 2 matched and 1
  // unmatched reads "Matched 2 file(s)".
  const onComplete = (matched: number, unmatched: number) => {
    if (matched <= 0 && unmatched <= 0) return
    toastSuccess(matched > 0 ? `Matched ${matched} file(s)` : `Unmatched ${unmatched} file(s)`)
    void refresh()
  }
  return (files: UserFile[]) => modalOpen('gameMatch', { files, onComplete })
}

function MatchOperation() {
  const { selected } = useTableData<UserFile>()
  const filesMatch = useFilesMatch()
  return (
    <TableOperationBar
      operationOptions={[{ value: 'matchGames', label: 'Match Games' }]}
      onExecuteOperation={() => filesMatch([...selected.values()])}
    />
  )
}

/**
 * Hands over a list of one, so a single file takes the same way as a selection.
 */
function MatchLink({ file }: { file: UserFile }) {
  const filesMatch = useFilesMatch()
  return (
    <TextButton className="block max-w-full font-mono text-xs" onClick={() => filesMatch([file])}>
      <CutFileName text={file.path} />
    </TextButton>
  )
}
