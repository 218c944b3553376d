/*
 * Shows the library's games as a paged table and switches the hidden state of the selected ones.
 * The provider calls gamesFetch with the current query and shares rows, total, selection and
 * refresh with the header, the cells and HideOperation. After a switch the table is loaded again,
 * so the rows show what the service holds and not a guess made here.
 */
import { EyeOff } from 'lucide-react'
import type { UserGamesQuery } from '../../../common/channel/vantor/library'
import type { UserGame } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow, isAnswerLost, isServiceFailure } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { PageCanvas } from '../../kit/PageCanvas'
import { CodeChip, CutText } from '../../kit/table/cells'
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
import { useBusyAction } from '../../state/loader/useBusyAction'
import { searchFilter, searchText, useSystemFilter } from '../systemFilter'
import { ListHeader } from './ListHeader'

/**
 * The two added keys are the ones that the system filter and the title search fill. Their starting
 * values restrict nothing.
 */
const QUERY: TableQuery = { ...TABLE_QUERY_DEFAULT, title: '', systemCode: null }

const SEARCH: TableFilter = searchFilter({
  id: 'title',
  label: 'Search title',
  placeholder: 'Search by game title...',
  ariaLabel: 'Search games by title',
})

const PLAYED_FORMAT: Intl.DateTimeFormatOptions = {
  year: 'numeric',
  month: 'short',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
}

/**
 * The flag can arrive as a boolean or as a number, so both false and 0 count as hidden. A missing
 * flag does not: undefined and null leave the game shown as not hidden.
 */
const isHidden = ({ isSupported }: UserGame) => (isSupported as boolean | number) === 0 || isSupported === false

const COLUMNS: TableColumn<UserGame>[] = [
  { id: SELECTOR_COLUMN, label: '', width: '46px', align: 'center', cell: (row) => <TableRowSelect row={row} /> },
  { id: 'systemCode', label: 'System', width: '110px', cell: ({ systemCode }) => <CodeChip>{systemCode}</CodeChip> },
  {
    id: 'title',
    label: 'Game',
    width: 'auto',
    // The title of the linked game goes before the row's own. With || an empty title is passed
    // over like a missing one, so '' and 'Tetris' give 'Tetris'.
    cell: ({ game, title }) =>
      game?.title || title ? (
        <CutText text={game?.title || title} className="text-bright" />
      ) : (
        <span className="text-hint">Unknown title</span>
      ),
  },
  {
    id: 'timesPlayedCount',
    label: 'Plays',
    width: '90px',
    cell: ({ timesPlayedCount }) => <span className="font-mono">{timesPlayedCount ?? 0}</span>,
  },
  {
    id: 'minutesPlayedCount',
    label: 'Minutes',
    width: '100px',
    cell: ({ minutesPlayedCount }) => <span className="font-mono">{minutesPlayedCount ?? 0}</span>,
  },
  { id: 'recentlyPlayedAt', label: 'Last Played', width: '230px', cell: (game) => <LastPlayed {...game} /> },
  {
    id: 'isSupported',
    label: 'Hidden',
    width: '80px',
    align: 'center',
    cell: (userGame) =>
      isHidden(userGame) ? (
        <span title="Hidden" className="inline-flex text-amber-400">
          <EyeOff size={15} aria-label="Hidden" />
        </span>
      ) : (
        <span title="Not hidden">-</span>
      ),
  },
]

/**
 * Gives a dash for a game never played and for a time that cannot be read.
 */
function LastPlayed({ recentlyPlayedAt }: UserGame) {
  const time = recentlyPlayedAt ? utcTimeRead(recentlyPlayedAt) : null
  // Has to come before the formatting, because toISOString throws a RangeError on an invalid date
  // and would break the drawing of the table.
  if (!time || Number.isNaN(time.getTime())) return '—'
  // The cell shows the time in the user's locale and time zone, the title the exact moment in UTC.
  return <CutText text={time.toLocaleString(undefined, PLAYED_FORMAT)} title={time.toISOString()} />
}

/** The games of the library, hidden ones included. */
export function UserGamesPage() {
  const systemFilter = useSystemFilter()
  return (
    <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasBottomPadding className="pb-4">
      <TableDataProvider
        fetchData={gamesFetch}
        defaultQuery={QUERY}
        defaultColumns={COLUMNS}
        defaultColumnsFilters={[systemFilter, SEARCH]}
      >
        <ListHeader
          title="Games"
          loadingText="Loading library games..."
          textGet={(count, isOne) => `${count} game${isOne ? '' : 's'} in your supported library`}
        />
        <DataTable showPageSize={false} buttonPrimary={<HideOperation />} />
      </TableDataProvider>
    </PageCanvas>
  )
}

/**
 * Hidden games are asked for on every load. Without them a game would drop out of the table once
 * hidden, and could not be selected here to bring it back.
 */
async function gamesFetch({ page, limit, systemCode, title }: TableQuery) {
  const query = {
    page,
    limit,
    systemCode: systemCode || undefined,
    includeUnsupported: true,
    title: searchText(title),
  } as UserGamesQuery
  const answer = await answerWithin(ipc.apiVantor.userGamesGet(query))
  // Throws for a failed answer, so the total is read only from one that holds a list.
  const data = apiListOrThrow(answer, 'Failed to fetch user games')
  return { data, total: (answer as { total: number }).total }
}

/**
 * One operation serves both directions: it sends ids without a wanted state, and the service
 * switches each game. Sending the same ids again would therefore undo the first call, which is why
 * a lost answer is not simply tried again.
 */
function HideOperation() {
  const { selected, refresh } = useTableData<UserGame>()
  const [isBusy, run] = useBusyAction()
  const hideToggle = async () => {
    // Rows without a game id are left out, and rows of the same game count once: the ids 'a', 'a'
    // and null become ['a']. If none is left, nothing is sent and the table stays as it is.
    const gameIds = [...new Set([...selected.values()].map(({ gameId }) => gameId).filter(Boolean))]
    if (gameIds.length === 0) return toastError('No valid games were selected')
    // A rejected call is logged and turned into undefined, so the steps below still choose a
    // message and reload the table.
    const answer = await answerWithin(ipc.apiVantor.userGamesHide({ gameIds })).catch((error) => {
      console.error('[UserGames] The answer to hiding games did not come:', error)
      return undefined
    })
    // A failure and a missing answer both count as 0 updated games. What tells them apart is
    // isUnknown, which matters only for the wording of the error.
    const updated = isServiceFailure(answer) ? 0 : (answer?.updated ?? 0)
    // The answer may be all that was lost, and the games are switched.
    const isUnknown = isAnswerLost(answer)
    if (updated > 0) toastSuccess(`Toggled hide for ${updated} game(s)`)
    else
      toastError(isUnknown ? 'No answer came. Check in the list which games are hidden now.' : 'No games were updated')
    // Runs after failures too, since the games may have been switched all the same. It is awaited,
    // so the busy action ends only when the reload has.
    await refresh()
  }
  return (
    <TableOperationBar
      operationOptions={[{ value: 'toggleHideGames', label: 'Hide / Unhide' }]}
      isLoading={isBusy}
      onExecuteOperation={() => run(hideToggle)}
    />
  )
}
