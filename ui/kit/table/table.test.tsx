/*
 * Tests the table together with its provider, pagination, selection and operations, as a user and
 * a neighbouring control would use them. Most tests go through `tableRender`, which wraps the
 * fetch function in a mock to count its calls and exposes the live context as `table.current`.
 * Clicks on the page or calls to `queryUpdate` then drive the table, and the tests check the text
 * shown, the selection and the queries asked for. `pagesShown` and rows held by the page itself
 * are tested without a fetch.
 */
import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { DataTable } from './DataTable'
import { pagesShown } from './pagesShown'
import {
  TABLE_QUERY_DEFAULT,
  type TableColumn,
  type TableDataContextValue,
  type TableFetchResult,
  type TableQuery,
  useTableData,
} from './TableDataContext'
import { TableDataProvider } from './TableDataProvider'
import { TableOperationBar } from './TableOperationBar'
import { TableRowSelect } from './TableRowSelect'

interface Game {
  id: number
  title: string
}

const columns: TableColumn<Game>[] = [
  { id: 'selector', label: '', cell: (game) => <TableRowSelect row={game} /> },
  { id: 'title', label: 'Title', sortType: 'string' },
]
/**
 * With a limit of 10 these make pages of 10, 10 and 4.
 */
const games = Array.from({ length: 24 }, (_, at) => ({ id: at + 1, title: `Game ${at + 1}` }))
const queryAtStart: TableQuery = { ...TABLE_QUERY_DEFAULT, limit: 10 }
const gamesFetch = async ({ page, limit }: TableQuery) => ({
  data: games.slice((page - 1) * limit, page * limit),
  total: games.length,
})

function Neighbour({ table }: { table: { current: TableDataContextValue } }) {
  // Written at each render, so tests must read `table.current` afresh; a value taken out earlier
  // is a snapshot.
  table.current = useTableData()
  return null
}

/** The table in a provider; `table.current` is what a control beside it would see. */
function tableRender(
  fetchData: (query: TableQuery) => Promise<TableFetchResult<Game>>,
  props: React.ComponentProps<typeof DataTable> = {},
) {
  const table = {} as { current: TableDataContextValue }
  const queries = vi.fn(fetchData)
  render(
    <TableDataProvider fetchData={queries} defaultColumns={columns} defaultQuery={queryAtStart}>
      <Neighbour table={table} />
      <DataTable {...props} />
    </TableDataProvider>,
  )
  return { table, queries }
}

// Looking for them by role takes long among the buttons of a whole page.
const button = (text: string) => screen.getByText(text, { selector: 'button, th button *' }).closest('button')!
const pageBox = () => screen.getByLabelText('Select the page')
const boxOf = (title: string) => within(screen.getByText(title).closest('tr')!).getByRole('button', { name: 'Select' })
const isTicked = (box: HTMLElement) => box.getAttribute('aria-pressed') === 'true'

test('pages, a sort order and a filter each treat the page and the selection in their own way', async () => {
  const { table, queries } = tableRender(gamesFetch)
  fireEvent.click(boxOf((await screen.findByText('Game 7')).textContent!))
  const scrollArea = document.querySelector('.kit-table-scroll')!
  scrollArea.scrollTop = 300
  fireEvent.click(button('3'))
  await screen.findByText('21-24 of 24')
  // Another page starts at the top of the scroll area.
  expect(scrollArea.scrollTop).toBe(0)
  await screen.findByText('Game 24')
  expect(button('Next').disabled).toBe(true)

  fireEvent.click(boxOf('Game 21'))
  // Turns the whole page over: 21 goes, the other 3 come, and the one of page 1 stays.
  fireEvent.click(pageBox())
  // Game 7 from page 1, plus 22, 23 and 24.
  expect(table.current.selected.size).toBe(4)
  expect([isTicked(boxOf('Game 21')), isTicked(boxOf('Game 22'))]).toEqual([false, true])
  expect(isTicked(pageBox())).toBe(true)

  // Sorting goes back to page 1 but keeps the selection, as the tick on Game 7 shows.
  fireEvent.click(button('Title'))
  await screen.findByText('1-10 of 24')
  expect(isTicked(boxOf((await screen.findByText('Game 7')).textContent!))).toBe(true)
  // Leaves page 1 again, so that the filter below has a page to reset.
  fireEvent.click(button('3'))
  await screen.findByText('Game 24')

  // The query passed here still says page 3. A filter sets it to 1 and, unlike sorting, empties
  // the selection.
  table.current.queryUpdate({ ...table.current.query, systemCode: 'NES' })
  await waitFor(() => expect(table.current.selected.size).toBe(0))
  await screen.findByText('Game 1')
  expect(queries.mock.lastCall).toEqual([
    { page: 1, limit: 10, order: [{ column: 'title', direction: 'ASC' }], systemCode: 'NES' },
  ])
})

test('filters changed in one moment all count and cost one fetch; an answer to an older query is dropped', async () => {
  const answers: ((answer: TableFetchResult<Game>) => void)[] = []
  const { table, queries } = tableRender(() => new Promise((resolve) => answers.push(resolve)))
  // All three updates below are copies of this one older query. The last copy has no `systemCode`,
  // yet the code must survive, so each update may count only for the keys it changed.
  const { query, queryUpdate } = table.current
  queryUpdate({ ...query, search: 'a' })
  queryUpdate({ ...query, systemCode: 'NES' })
  queryUpdate({ ...query, search: 'ab' })
  // One call for the first render and one for the three changes together.
  await waitFor(() => expect(queries).toHaveBeenCalledTimes(2))
  expect(queries.mock.lastCall).toEqual([{ ...queryAtStart, search: 'ab', systemCode: 'NES' }])

  // The answers arrive in reverse: the newer query is answered first, then the older one, whose
  // Game 2 must not show.
  answers[1]!({ data: games.slice(0, 1), total: 1 })
  await screen.findByText('Game 1')
  answers[0]!({ data: games.slice(1, 2), total: 1 })
  await Promise.resolve()
  expect(screen.queryByText('Game 2')).toBeNull()

  // Back to the first value before anything was asked: there is nothing to ask.
  act(() => table.current.queryUpdate({ ...table.current.query, search: 'abc' }))
  // Each change has its own `act`, so the table renders with "abc" before the text goes back.
  act(() => table.current.queryUpdate({ ...table.current.query, search: 'ab' }))
  // A call that should not happen cannot be waited for, so it gets 150 ms to show up.
  await new Promise((resolve) => setTimeout(resolve, 150))
  expect(queries).toHaveBeenCalledTimes(2)
})

test('a failed fetch says so, and the next one starts afresh', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { table, queries } = tableRender(gamesFetch)
  await screen.findByText('Game 1')
  queries.mockRejectedValueOnce(new Error('The list is closed.'))
  // Even a silent refresh shows its failure, and the old rows and total go.
  await table.current.refresh({ silent: true })
  await screen.findByText('The list is closed.')
  expect(screen.getByText('0-0 of 0')).toBeTruthy()
  // A rejection without an error has no message to show, so a general one appears.
  queries.mockRejectedValueOnce(undefined)
  await table.current.refresh()
  await screen.findByText('The API is currently unavailable.')
  queries.mockResolvedValueOnce({ data: [], total: 0 })
  fireEvent.click(button('Try again'))
  await screen.findByText('There is nothing for you to see here...Keep moving!')
  // A total of 0 means 0 pages, so page 1 has nothing before or after it.
  expect([button('Previous').disabled, button('Next').disabled]).toEqual([true, true])
})

test('an operation gets the selection, which is empty afterwards', async () => {
  const ids: unknown[] = []
  const options = [{ value: 'hide', label: 'Hide' }]
  // `table` is declared further down; that works because this runs only on the click, after the
  // render has assigned it.
  const onExecute = (operation: unknown) => ids.push(operation, ...table.current.selected.keys())
  const buttonPrimary = <TableOperationBar operationOptions={options} onExecuteOperation={onExecute} />
  const { table, queries } = tableRender(gamesFetch, { buttonPrimary })
  await screen.findByText('Game 2')
  expect(button('Hide').disabled).toBe(true)
  fireEvent.click(boxOf('Game 2'))
  fireEvent.click(button('Hide'))
  // The ids are read during the click itself. The bar empties the selection in a timeout, hence
  // the wait below.
  expect(ids).toEqual(['hide', 2])
  await waitFor(() => expect(isTicked(boxOf('Game 2'))).toBe(false))
  // Running an operation does not fetch the list again by itself.
  expect(queries).toHaveBeenCalledTimes(1)
})

test('content below the table belongs to one row, until another page shows', async () => {
  tableRender(gamesFetch, {
    expandable: true,
    expandOutsideTable: true,
    initialExpandedRowId: 2,
    expandedContent: ({ key }) => `Saves of ${key}`,
  })
  await screen.findByText('Saves of 2')
  // A click anywhere in the row opens its content, and row 2 closes because only one can be open.
  fireEvent.click(screen.getByText('Game 5'))
  expect([screen.queryByText('Saves of 2'), screen.queryByText('Saves of 5')?.textContent]).toEqual([
    null,
    'Saves of 5',
  ])
  fireEvent.click(button('2'))
  await waitFor(() => expect(screen.queryByText('Saves of 5')).toBeNull())
})

// The four cases are near the start, in the middle (12 - 5 = 7 and 12 + 4 = 16), near the end,
// where the window moves back to keep ten buttons, and fewer than ten pages.
test.each([
  { page: 3, pages: 20, first: 1, last: 10 },
  { page: 12, pages: 20, first: 7, last: 16 },
  { page: 18, pages: 20, first: 11, last: 20 },
  { page: 6, pages: 7, first: 1, last: 7 },
])('page $page of $pages offers $first to $last', ({ page, pages, first, last }) => {
  const numbers = pagesShown(page, pages)
  expect([numbers[0], numbers.at(-1), numbers.length]).toEqual([first, last, last - first + 1])
})

test('rows that the page holds itself are paged like those of the service, and new ones show at once', () => {
  const table = {} as { current: TableDataContextValue }
  const tableOf = (rows: Game[]) => (
    <TableDataProvider
      rows={({ search }) => rows.filter(({ title }) => title.includes(String(search ?? '')))}
      defaultColumns={columns}
      defaultQuery={queryAtStart}
    >
      <Neighbour table={table} />
    </TableDataProvider>
  )
  const { rerender } = render(tableOf(games))
  // Read straight after each change without waiting: rows from the page itself need no loading
  // phase.
  const shown = () => [table.current.total, table.current.loading, ...table.current.rows.map(({ key }) => key)]
  act(() => table.current.queryUpdate({ ...table.current.query, page: 3 }))
  expect(shown()).toEqual([24, false, 21, 22, 23, 24])
  // Page 3 stays open and shrinks from four rows to two.
  rerender(tableOf(games.slice(0, 22)))
  expect(shown()).toEqual([22, false, 21, 22])
  act(() => table.current.queryUpdate({ ...table.current.query, page: 1, search: '2' }))
  // Among the 22 titles left, five contain a "2"; the total counts the filtered rows.
  expect(shown()).toEqual([5, false, 2, 12, 20, 21, 22])
})
