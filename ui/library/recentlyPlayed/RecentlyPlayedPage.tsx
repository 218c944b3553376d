/*
 * Shows the recently played games as a paged table under a header with their count. The provider
 * calls recentGamesFetch with the current query, and the table and the count read the outcome from
 * the same table context, so both must be rendered inside it. The query and the scroll position go
 * into the screen memory while the page is in use and serve as starting values when it is opened
 * again.
 */
import { useEffect, useState } from 'react'
import { countText } from '../../../common/countText'
import type { UserGame } from '../../../common/records'
import { gamePageUrl } from '../../game/gamePageUrl'
import { TextButton } from '../../kit/ComponentKit'
import { PageCanvas } from '../../kit/PageCanvas'
import { PageHeader } from '../../kit/PageHeader'
import { DataTable } from '../../kit/table/DataTable'
import { type TableQuery, useTableData } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { SERVICE_SILENT } from '../../state/loader/channelErrors'
import { useAnswerWait } from '../../state/loader/useAnswerWait'
import { useScreenMemory, useScrollPlace } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { recentlyPlayedColumns } from './recentlyPlayedColumns'

/**
 * Upper bound of the list asked for. The total is the length of the answer, so it counts what came
 * back for this request.
 */
const GAMES_ASKED = 200

const QUERY: TableQuery = { page: 1, limit: 50, order: [{ column: 'recentlyPlayedAt', direction: 'DESC' }] }
/** Under this name the page keeps its query for the player's return. */
const QUERY_LEFT = 'query'

/** The service answers the whole list at once, of which the table shows a page. */
async function recentGamesFetch({ page, limit }: TableQuery) {
  const games = await ipc.apiVantor.recentlyPlayedGet({ limit: GAMES_ASKED, sortOrder: 'DESC' })
  // For an error with an empty message the table shows a text of its own.
  if (!Array.isArray(games)) throw new Error('')
  // Pages count from 1. For 51 games, page 2 with a limit of 50 takes slice(50, 100), which holds
  // one game, while total stays 51.
  return { data: games.slice((page - 1) * limit, page * limit), total: games.length }
}

/** The games that the player launched last, the latest first. */
export function RecentlyPlayedPage() {
  const memory = useScreenMemory()
  // The initializer runs once per mount, so the queries that the table saves later do not change
  // the default handed to the provider.
  const [query] = useState(() => memory.get<TableQuery>(QUERY_LEFT) ?? QUERY)
  return (
    <div className="h-full px-6 pb-4">
      <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasBottomPadding>
        <TableDataProvider fetchData={recentGamesFetch} defaultQuery={query} defaultColumns={recentlyPlayedColumns}>
          <RecentlyPlayedTable />
        </TableDataProvider>
      </PageCanvas>
    </div>
  )
}

function RecentlyPlayedTable() {
  const { navigate } = useHistoryNavigate()
  const memory = useScreenMemory()
  const { query } = useTableData()
  useEffect(() => memory.set(QUERY_LEFT, query), [memory, query])
  const [initialScrollTop, scrollTopSave] = useScrollPlace()
  return (
    <>
      <PageHeader variant="accent" title="Recently Played" subTitle={<RecentlyPlayedCount />} />
      <DataTable<UserGame>
        showPageSize={false}
        showFilterToolbar={false}
        rowClickable
        initialScrollTop={initialScrollTop}
        onScroll={scrollTopSave}
        onRowClick={({ data: { gameId, game } }) => {
          // A row without a usable page address does nothing when clicked.
          const url = gamePageUrl({ id: gameId, systemCode: game?.systemCode })
          if (url) navigate(url)
        }}
      />
    </>
  )
}

function RecentlyPlayedCount() {
  const { loading, hasError, total, refresh } = useTableData()
  // Goes up by one with each retry, so that the wait hook can tell a new attempt from the one
  // before.
  const [attempt, setAttempt] = useState(0)
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting: loading,
    hasFailed: hasError,
    attempt: String(attempt),
    // Fetches again only if the last attempt failed or is late; a list that loaded in time is left
    // as it is.
    onBack: () => {
      if (hasError || isLate) retry()
    },
  })
  const retry = () => {
    setAttempt(attempt + 1)
    void refresh()
  }
  // Comes before the loading check because a wait can be given up while the request is still
  // pending, and the player then needs the button, not the loading text.
  if (hasError || isGivenUp)
    return (
      <>
        {isGivenUp && SERVICE_SILENT} <TextButton onClick={retry}>Try again</TextButton>
      </>
    )
  if (loading) return 'Loading recently played games...'
  return `${countText(total, 'game')} in your recently played list`
}
