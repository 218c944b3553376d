/*
 * Shows the cloud's save states as a table with one row for each game, which expands into the
 * cards of its states. The provider calls the fetch with the current page and filters; the fetch
 * loads the states, groups them by game and returns one page of groups. The cards then work from
 * the states held in their group, without a request of their own.
 */
import type { UserFileStatesQuery } from '../../../common/channel/saves'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { DataTable } from '../../kit/table/DataTable'
import type { TableColumn, TableFilter, TableQuery } from '../../kit/table/TableDataContext'
import { TableDataProvider } from '../../kit/table/TableDataProvider'
import { answerWithin } from '../../state/loader/answerWithin'
import { searchFilter, searchText, useSystemFilter } from '../systemFilter'
import { SaveStateCardsRow } from './SaveStateCardsRow'
import { GAME_COLUMNS, ORIGIN_COLUMNS } from './saveColumns'
import { type SaveStateGroup, saveStateGroupsGet } from './saveStateGroups'

/**
 * States beyond this limit are not loaded, so they are missing from the groups and from their
 * counts.
 */
const STATES_LIMIT = 4000

const QUERY: TableQuery = {
  page: 1,
  limit: 50,
  order: [{ column: 'userFileState.createdAt', direction: 'DESC' }],
  systemCode: null,
  sourceType: null,
  search: '',
}

/**
 * Null is the choice for any source, and is left out of the request later on.
 */
const FILTERS: TableFilter[] = [
  {
    id: 'sourceType',
    type: 'select',
    label: 'Source',
    options: [
      { value: null, label: 'Any source' },
      { value: 'AUTO', label: 'Auto' },
      { value: 'MANUAL', label: 'Manual' },
    ],
    fieldLayout: true,
    className: 'w-40',
  },
  searchFilter({
    id: 'search',
    label: 'Search',
    placeholder: 'Game title or save file name…',
    ariaLabel: 'Search cloud save states',
  }),
]

/**
 * The shared columns fit because a group carries the same text fields as a single save.
 */
const COLUMNS: TableColumn<SaveStateGroup>[] = [
  { id: 'type', label: 'Type', width: '100px', cell: () => <span className="whitespace-nowrap">Save state</span> },
  ...GAME_COLUMNS,
  { id: 'stateCount', label: 'States', width: '92px' },
  ...ORIGIN_COLUMNS,
]

/** The cloud's save states, game by game. A game opens into the states themselves. */
export function SaveStatesTab() {
  const systemFilter = useSystemFilter()
  return (
    <TableDataProvider
      fetchData={groupsFetch}
      defaultQuery={QUERY}
      defaultColumns={COLUMNS}
      defaultColumnsFilters={[systemFilter, ...FILTERS]}
    >
      <DataTable<SaveStateGroup>
        showPageSize={false}
        expandable
        expandOutsideTable
        expandedContent={({ key, data }) => <SaveStateCardsRow key={key} states={data.states} />}
      />
    </TableDataProvider>
  )
}

/** The service pages by states, this list by games. So all states are loaded, and paged here. */
async function groupsFetch({ page, limit, order, systemCode, sourceType, search }: TableQuery) {
  // The page is fixed at 1, as the table's page counts games and not states. Empty filters become
  // undefined.
  const query = {
    page: 1,
    limit: STATES_LIMIT,
    order,
    systemCode: systemCode || undefined,
    sourceType: sourceType || undefined,
    search: searchText(search),
  } as UserFileStatesQuery
  const answer = await answerWithin(ipc.apiUserFileStates.userFileStatesListGet(query))
  const groups = saveStateGroupsGet(apiListOrThrow(answer, 'The save states could not be loaded.'))
  // 120 states of 3 games give a total of 3, all on page 1. Paging the states instead would tear a
  // game apart.
  return { data: groups.slice((page - 1) * limit, page * limit), total: groups.length }
}
