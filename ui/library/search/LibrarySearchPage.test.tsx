/*
 * Runs the library search from the title bar's field to the results, with the service's answers
 * under the test's control. Each test opens the program on the dashboard through programWithSearch
 * and then types its searches into the same field. Recorded service calls show what was really
 * asked, which the screen alone cannot tell.
 */
import { screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { GameSearchHit } from '../../../common/channel'
import type { SystemCodeType } from '../../../common/enumerations'
import { answerLater } from '../../testing/answerLater'
import { programOpen } from '../../testing/programOpen'

/**
 * Builds numbered games whose id equals their title. The padding gives names of equal length such
 * as Star 07, so they also sort by number when sorted as text.
 */
const hits = (systemCode: SystemCodeType, name: string, count: number) =>
  Array.from({ length: count }, (_, at) => {
    const title = `${name} ${String(at + 1).padStart(2, '0')}`
    return { game: { id: title, systemCode, title, year: 1990 } } as GameSearchHit
  })

async function programWithSearch(
  gamesSearch: (query: { title: string }) => GameSearchHit[] | Promise<GameSearchHit[]>,
) {
  const { core } = await programOpen({
    path: '/library/dashboard/',
    stored: { TOKEN: 'good' },
    answers: {
      apiVantor: { gamesSearch, accountAchievementsEvaluate: () => null },
      apiBase: { eventCreate: () => null },
    },
  })
  const field = await screen.findByLabelText('Search')
  // Clears the field first, as typing would otherwise add to the previous search.
  const search = async (text: string) => {
    await userEvent.clear(field)
    await userEvent.type(field, `${text}{Enter}`)
  }
  return { core, search }
}

test('a second search shows only its own games, whichever answers first', async () => {
  // Held back until the test resolves it, so the older search is sure to answer after the newer
  // one.
  const first = answerLater<GameSearchHit[]>()
  const { core, search } = await programWithSearch(({ title }) =>
    title === 'slow' ? first.answer() : hits('NES', 'Quick', 1),
  )
  await search('slow')
  await search(' quick ')
  expect(await screen.findByLabelText('Quick 01')).toBeTruthy()
  // The heading keeps the typed blanks, while the service receives the trimmed title, as the last
  // check shows.
  expect(screen.getByRole('heading', { level: 1 }).textContent).toBe('Results for " quick "')
  expect(screen.getByText('1 RESULT')).toBeTruthy()
  first.resolve(hits('NES', 'Slow', 2))
  // Waiting for the second event gives the late answer time to arrive; checking for the absent
  // game at once would prove nothing.
  await waitFor(() => expect(core.callsOf('apiBase', 'eventCreate')).toHaveLength(2))
  expect(screen.queryByLabelText('Slow 01')).toBeNull()
  expect(core.callsOf('apiVantor', 'gamesSearch')).toEqual([
    [{ title: 'slow', limit: 100 }],
    [{ title: 'quick', limit: 100 }],
  ])
})

test('a system shows its first games until all are asked for, and the list its rows by page', async () => {
  // 33 and 6 games make 39 results. A group previews six, so SNES hides 27 and NES hides none and
  // gets no button.
  const { core, search } = await programWithSearch(({ title }) =>
    title === 'none' ? [] : [...hits('SNES', 'Star', 33), ...hits('NES', 'Moon', 6)],
  )
  await search('star')
  expect(await screen.findByText('39 RESULTS')).toBeTruthy()
  expect(screen.queryByLabelText('Star 07')).toBeNull()
  expect(screen.queryByText('More NES')).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: '+27 More SNES' }))
  expect(screen.getByLabelText('Star 33')).toBeTruthy()
  await userEvent.click(screen.getByText('Collapse'))
  expect(screen.queryByLabelText('Star 07')).toBeNull()

  await userEvent.click(screen.getByRole('tab', { name: 'List' }))
  await userEvent.click(screen.getByRole('button', { name: '2' }))
  // Page 2 starts after 25 rows, so it holds results 26 to 39.
  expect(screen.getByText(/Showing 26–39 of 39/)).toBeTruthy()
  await userEvent.click(screen.getByRole('button', { name: 'Title' }))
  // Row 0 is the table's heading. Finding Moon 01 right below it shows that sorting also went back
  // to page 1.
  expect(screen.getAllByRole('row')[1]!.textContent).toContain('Moon 01')
  await userEvent.click(screen.getByRole('tab', { name: /SNES/ }))
  expect(screen.getByText(/Showing 1–25 of 33/)).toBeTruthy()

  await search('none')
  expect(await screen.findByText('No games found')).toBeTruthy()
  // Still one event, from the first search: a search without hits records none.
  expect(core.callsOf('apiBase', 'eventCreate')).toHaveLength(1)
  // A blank search never reaches the service, so the number of calls below stays at two.
  await search(' ')
  expect(await screen.findByText('0 RESULTS')).toBeTruthy()
  expect(core.callsOf('apiVantor', 'gamesSearch')).toHaveLength(2)
})

test('a search that failed says so and can be repeated', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const gamesSearch = vi.fn(() => hits('NES', 'Star', 1))
  // Applies to the first call only; the retry falls back to the function above and succeeds.
  gamesSearch.mockReturnValueOnce({ statusCode: 500, message: 'Out of order' } as never)
  const { search } = await programWithSearch(gamesSearch)
  await search('star')
  expect(await screen.findByText('The search for “star” failed.')).toBeTruthy()
  expect(screen.getByText('Out of order')).toBeTruthy()
  await userEvent.click(screen.getByText('Try again'))
  expect(await screen.findByLabelText('Star 01')).toBeTruthy()
})
