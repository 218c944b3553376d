/*
 * Runs the discover page inside the whole program and checks when it asks the service and when it
 * does without. The prepared service answers with a full first page and short ones after it, and
 * the recorded queries show what was really requested. The tests cover the return from a
 * collection, the shelf of own collections with its retry, and the filters across both tabs.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import type { CollectionsQuery } from '../../../common/channel'
import type { Collection } from '../../../common/records'
import type { IpcAnswers } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'

/**
 * 48 items make a full page, so the list expects a second one; 3 items end it. A search gets a
 * short first page and thus stays at one request.
 */
const collectionsGet = ({ page = 1, name }: CollectionsQuery) => {
  const count = page === 1 && !name ? 48 : 3
  return Array.from({ length: count }, (_, at) => {
    // Labels carry page and place: 'Collection 2.3' is the third item of page two, 'mar 1.1' the
    // first hit of a search.
    const label = `${name ?? 'Collection'} ${page}.${at + 1}`
    return { id: label, name: label, urlFrontCover: null } as unknown as Collection
  })
}

/** The simulated page has no sizes, so the scrolling is told to it. */
function scrollTo(top: number) {
  const grid = document.querySelector('.cover-grid')!
  grid.scrollTop = top
  // The event is fired by hand, since setting the offset does not bring one in the simulated page.
  fireEvent.scroll(grid)
}

async function pageOpen(answers: IpcAnswers['apiVantor'] = {}) {
  const { core } = await programOpen({
    path: '/library/discover-collections/',
    stored: { TOKEN: 'good' },
    answers: {
      apiVantor: { collectionsGet, collectionGet: () => ({ statusCode: 404, message: 'Gone' }), ...answers },
    },
  })
  // Waiting for the first tile makes sure that the first query is already among the recorded
  // calls.
  await screen.findByLabelText('Collection 1.1')
  // A function rather than a list, so that each use reads the calls made up to then.
  const queries = () => core.callsOf('apiVantor', 'collectionsGet').map(([query]) => query as CollectionsQuery)
  return { core, queries }
}

test('the list stands as it was left when the player comes back from a collection', async () => {
  const { queries } = await pageOpen()
  // Far beyond the end of the first page, which makes the grid ask for the second.
  scrollTo(10_000)
  await waitFor(() => expect(queries()).toHaveLength(2))
  expect(queries().map(({ page, type, name }) => [page, type, name])).toEqual([
    [1, 'COLLECTION', undefined],
    [2, 'COLLECTION', undefined],
  ])
  await userEvent.click(await screen.findByLabelText('Collection 2.3'))
  await screen.findByText('Collection not found')
  await userEvent.click(screen.getByLabelText(/back/i))
  await screen.findByLabelText('Collection 1.1')
  scrollTo(10_000)
  await screen.findByLabelText('Collection 2.3')
  // Still two: the item of page two came from the kept list and not from a third request.
  expect(queries()).toHaveLength(2)
})

test("the player's own collections stand above the others, as far as they match the search", async () => {
  const own = ['Rainy days', 'Marathons'].map((title) => ({ id: title, title, kind: 'CUSTOM', collectionGames: [] }))
  const { core } = await pageOpen({
    userCollectionsGet: () => ({ statusCode: 500, message: 'Broken' }),
    userCollectionGet: () => ({ statusCode: 404, message: 'Gone' }),
  })
  // Replaces the failing answer before the retry is clicked. Until then the shelf stands for the
  // sake of its notice.
  core.answersAdd({ apiVantor: { userCollectionsGet: () => ({ data: own, total: 2 }) as never } })
  await userEvent.click(await screen.findByText('Try again'))
  expect(await screen.findByLabelText('Marathons')).toBeTruthy()
  // Matches 'Rainy days' in spite of the small letter, while 'Marathons' drops out.
  await userEvent.type(screen.getByLabelText('Search collections'), 'rain')
  await waitFor(() => expect(screen.queryByLabelText('Marathons')).toBeNull())
  await userEvent.click(screen.getByLabelText('Rainy days'))
  expect(window.location.search).toBe('?id=Rainy%20days&tab=grid&scope=user')
})

test('a search waits for the end of typing, and a letter holds for both tabs', async () => {
  const { queries } = await pageOpen()
  await userEvent.type(screen.getByLabelText('Search collections'), ' mar ')
  await screen.findByLabelText('mar 1.1')
  // Five keystrokes give one further query, and the spaces around the word are gone from it.
  expect(queries().map(({ name }) => name)).toEqual([undefined, 'mar'])
  await userEvent.click(screen.getByRole('button', { name: 'B' }))
  await waitFor(() => expect(queries()).toHaveLength(3))
  await userEvent.click(screen.getByRole('tab', { name: 'Franchises' }))
  await waitFor(() => expect(queries()).toHaveLength(4))
  // The first two queries belong to the steps above. The franchises are asked for without a name
  // because each tab has its own search, while the letter B is shared.
  expect(
    queries()
      .slice(2)
      .map(({ type, name, startingLetter }) => [type, name, startingLetter]),
  ).toEqual([
    ['COLLECTION', 'mar', 'B'],
    ['FRANCHISE', undefined, 'B'],
  ])
})
