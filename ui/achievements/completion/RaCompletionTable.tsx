/*
 * Lays the tracked games out as a table, with the same icon, chip, bar and pill that the cards
 * use. The columns are built from the function that opens a game, because the title cell is a
 * button that calls it. The provider gets rows, columns and starting query, and DataTable draws
 * from them without filter toolbar or page size choice.
 */
import { useMemo } from 'react'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { DataTable } from '../../kit/table/DataTable'
import { TABLE_QUERY_DEFAULT, type TableColumn } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { raShortDate } from '../../state/achievements/raProgress'
import { CompletionBar, ConsoleChip, RaGameIcon, StatusPill } from './completionParts'
import type { TrackedGame } from './useTrackedGames'

/**
 * A time that cannot be read gives a date whose getTime is NaN, and the cell then shows a dash.
 */
const dayText = (time: string | null): string => {
  const date = utcTimeRead(time ?? '')
  return Number.isNaN(date.getTime()) ? '—' : raShortDate(date)
}

const columnsCreate = (onGameOpen: (raGameId: number) => void): TableColumn<TrackedGame>[] => [
  {
    id: 'icon',
    label: 'Picture',
    isLabelHidden: true,
    width: '4rem',
    cell: (game) => <RaGameIcon game={game} className="size-9" />,
  },
  {
    id: 'title',
    label: 'Game',
    width: 'auto',
    // Passes on the numeric gameId, since the id of a row is the same number as text.
    cell: ({ title, gameId }) => (
      <button type="button" title={title} className="tracked-game-title" onClick={() => onGameOpen(gameId)}>
        {title}
      </button>
    ),
  },
  { id: 'system', label: 'System', width: '10rem', cell: (game) => <ConsoleChip game={game} /> },
  { id: 'progress', label: 'Progress', width: '12rem', cell: (game) => <CompletionBar game={game} /> },
  { id: 'status', label: 'Status', width: '9rem', cell: (game) => <StatusPill game={game} /> },
  {
    id: 'achievements',
    label: 'Unlocks',
    width: '7rem',
    cell: ({ numAwarded, maxPossible }) => `${numAwarded} / ${maxPossible}`,
  },
  { id: 'hardcore', label: 'HC', width: '4rem', cell: ({ numAwardedHardcore: count }) => (count > 0 ? count : '—') },
  {
    id: 'lastUnlock',
    label: 'Last unlock',
    width: '9rem',
    cell: ({ mostRecentAwardedDate }) => dayText(mostRecentAwardedDate),
  },
]

/**
 * Stands outside the component, so each render passes the same object.
 */
const QUERY = { ...TABLE_QUERY_DEFAULT, limit: 50 }

export function RaCompletionTable({
  games,
  onGameOpen,
}: {
  games: TrackedGame[]
  onGameOpen: (raGameId: number) => void
}) {
  // The columns are made anew when onGameOpen changes. The tab gets that function from
  // useCallback, so loading more games does not rebuild them.
  const columns = useMemo(() => columnsCreate(onGameOpen), [onGameOpen])
  return (
    <TableDataProvider rows={games} defaultColumns={columns} defaultQuery={QUERY}>
      <DataTable showFilterToolbar={false} showPageSize={false} />
    </TableDataProvider>
  )
}
