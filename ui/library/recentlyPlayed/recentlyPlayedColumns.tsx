/*
 * Defines how a recently played game is drawn across the table, including the button that takes it
 * off the list. Most cells are plain functions of the row and put a dash or a default where a
 * value is missing. The remove button also works on the shared table context: it waits for the
 * service and then has the table load again, so a row is never dropped on the client alone.
 */
import { useState } from 'react'
import type { UserGame } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { gameBannerCandidates } from '../../game/GameAssetSelect'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { type TableColumn, useTableData } from '../../kit/table/TableDataContext'
import { recentlyPlayedHide } from '../../state/games/recentlyPlayedHide'

const MISSING = '—'

/**
 * An undefined locale means the runtime's default, and without a timeZone the time is shown in the
 * local zone.
 */
const timeFormat = new Intl.DateTimeFormat(undefined, {
  year: 'numeric',
  month: 'short',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
})

export const recentlyPlayedColumns: TableColumn<UserGame>[] = [
  { id: 'thumb', label: 'Picture', isLabelHidden: true, width: '96px', cell: ({ game }) => <Thumbnail game={game} /> },
  {
    id: 'game.title',
    label: 'Game',
    width: 'auto',
    cell: ({ game }) =>
      game?.title ? (
        // Keyboard and gamepad cannot focus the row, so they press this button. Its click reaches the row's own
        // handler.
        <button type="button" title={game.title} className="block max-w-full truncate font-medium text-bright">
          {game.title}
        </button>
      ) : (
        <span className="text-hint">Unknown title</span>
      ),
  },
  {
    id: 'systemCode',
    label: 'System',
    width: '130px',
    cell: ({ game }) =>
      game?.systemCode ? (
        <span className="rounded bg-elevated px-2 py-0.5 font-semibold text-2xs text-bright">{game.systemCode}</span>
      ) : (
        MISSING
      ),
  },
  { id: 'year', label: 'Year', width: '80px', cell: ({ game }) => game?.year || MISSING },
  { id: 'timesPlayedCount', label: 'Plays', width: '80px', cell: ({ timesPlayedCount }) => timesPlayedCount ?? 0 },
  {
    id: 'recentlyPlayedAt',
    label: 'Last played',
    width: '240px',
    cell: ({ recentlyPlayedAt }) => <LastPlayed time={recentlyPlayedAt} />,
  },
  {
    id: 'actions',
    label: 'Actions',
    isLabelHidden: true,
    width: '110px',
    align: 'right',
    cell: (game) => <RemoveButton game={game} />,
  },
]

const Thumbnail = ({ game }: Pick<Partial<UserGame>, 'game'>) => (
  <span className="relative flex h-11 w-18 items-center justify-center overflow-hidden rounded bg-elevated text-2xs text-hint">
    <CoverPicture source={gameBannerCandidates(game)} placeholder="No art" />
  </span>
)

function LastPlayed({ time }: { time: string | null }) {
  // A null or empty time skips the parser.
  const date = time ? utcTimeRead(time) : null
  // This check has to come before the element below, since toISOString and format both throw a
  // RangeError for an invalid date.
  if (!date || Number.isNaN(date.getTime())) return MISSING
  // The tooltip gives the same moment in UTC, as toISOString always does.
  return <time title={date.toISOString()}>{timeFormat.format(date)}</time>
}

function RemoveButton({ game: { gameId } }: { game: UserGame }) {
  const { rows, query, queryUpdate, refresh } = useTableData()
  const [isBusy, setIsBusy] = useState(false)
  // Marks the button busy until the service has answered, which keeps a second click from sending
  // the request twice. On page 2 with one row left, the query moves to page 1; with more rows, or
  // on page 1, the same page is fetched again silently.
  const remove = async () => {
    setIsBusy(true)
    const isHidden = await recentlyPlayedHide(gameId)
    setIsBusy(false)
    // After a refusal the row stays and the button can be pressed again.
    if (!isHidden) return
    // Without its only row the last page would be empty, so the table goes back by one.
    if (rows.length === 1 && query.page > 1) queryUpdate({ ...query, page: query.page - 1 })
    else await refresh({ silent: true })
  }
  return (
    <button
      type="button"
      disabled={isBusy}
      className="rounded-md px-3 py-1.5 font-medium text-steel text-xs hover:bg-elevated hover:text-bright disabled:opacity-50"
      onClick={(event) => {
        // Without this the click would bubble to the row and open the page of the game being
        // removed.
        event.stopPropagation()
        void remove()
      }}
    >
      Remove
    </button>
  )
}
