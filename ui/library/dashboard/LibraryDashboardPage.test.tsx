/*
 * Opens the whole program at the dashboard with scripted service answers and checks what the
 * player can read and click. The tests cover sections that fail, are empty or hold damaged
 * records, the removal of a recently played game, and the welcome for a new player. Where a retry
 * must turn out differently, the answers are changed while the program runs.
 */
import { screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import type { Collection, CollectionGame, UserGame } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import type { IpcAnswers } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'

/**
 * The title doubles as the id, so a test names a game by one word.
 */
const game = (title: string) => ({ id: title, title, systemCode: 'NES' })
const played = (title: string) => ({ id: `played ${title}`, gameId: title, game: game(title) }) as UserGame
/**
 * A null title gives an entry whose game is null as well.
 */
const entry = (title: string | null) =>
  ({ id: `entry ${title}`, gameId: title, game: title && game(title) }) as CollectionGame

const dashboardOpen = (apiVantor: IpcAnswers['apiVantor']) =>
  programOpen({ path: '/library/dashboard/', stored: { TOKEN: 'good' }, answers: { apiVantor } })

/**
 * Keeps the order of the page, so comparing the list also checks the order of the sections.
 */
const headings = () =>
  within(screen.getByRole('main'))
    .getAllByRole('heading', { level: 2 })
    .map(({ textContent }) => textContent)

test('each section stands for itself: what has no games is not there, and what failed can be asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const recentlyPlayedGet = vi.fn(() => [played('Pong')])
  // Applies to the first call only. The retry further down reaches the default answer and gets
  // Pong.
  recentlyPlayedGet.mockReturnValueOnce({ statusCode: 500, message: 'Broken' } as never)
  await dashboardOpen({
    recentlyPlayedGet,
    // Every kind but the favorites gets an entry without a game, which is why "Recommended for
    // you" is missing from the headings below.
    userCollectionGamesGet: (kind) => ({ items: kind === 'FAVORITES' ? [entry('Chess')] : [entry(null)] }) as never,
    collectionsGet: ({ type }) =>
      type === 'FRANCHISE'
        ? [{ id: 'f', name: 'Golf', gameCount: 1 } as Collection]
        : (SERVICE_FAILURE_FALLBACK as never),
  })
  expect(await screen.findByLabelText('Chess')).toBeTruthy()
  expect(await screen.findByText('Could not load collections.')).toBeTruthy()
  // The whole list is compared, so a section that should be absent would fail the test. The last
  // heading is the title of the failure notice inside the Discover section.
  expect(headings()).toEqual([
    'Continue Playing',
    'Favorites',
    'Discover Music',
    'Discover Collections & Franchises',
    'Could not load collections.',
  ])
  // A failed load must not pass for an empty list, which would bring up the welcome.
  expect(screen.queryByText('Play a game to get started!')).toBeNull()

  // Two "Try again" buttons are on the page. The status role belongs to the notice of the recently
  // played row and singles out its button.
  await userEvent.click(within(screen.getByRole('status')).getByText('Try again'))
  expect(await screen.findByLabelText('Pong')).toBeTruthy()
  await userEvent.click(screen.getByRole('tab', { name: 'Franchises' }))
  expect(await screen.findByText('1 game in franchise')).toBeTruthy()
  expect(screen.queryByLabelText('View all collections')).toBeNull()
})

test('a damaged record costs only its own section, which comes back when it is asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The title is an object where text is expected, so the card cannot be drawn.
  const damaged = { ...played('Pong'), game: { title: { text: 'Pong' } } } as unknown as UserGame
  const { core } = await dashboardOpen({
    recentlyPlayedGet: () => [damaged],
    // The null entry must be passed over without harm. Chess is then found twice, once under the
    // recommendations and once under the favorites.
    userCollectionGamesGet: () => ({ items: [null, entry('Chess')] }) as never,
  })
  expect(await screen.findByText(/This section could not be shown/)).toBeTruthy()
  expect((await screen.findAllByLabelText('Chess')).length).toBe(2)
  // Replaced before the click, since the retry has to load anew instead of drawing the damaged
  // record again.
  core.answersAdd({ apiVantor: { recentlyPlayedGet: () => [null as never, played('Golf')] } })
  await userEvent.click(screen.getByText('Try again'))
  expect(await screen.findByLabelText('Golf')).toBeTruthy()
})

test('a game leaves the row once the service has taken it out, and stays when it refuses', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { core } = await dashboardOpen({
    recentlyPlayedGet: () => [played('Pong'), played('Chess')],
    recentlyPlayedHide: () => ({ statusCode: 403, message: 'No' }),
  })
  const pongRemove = async () => {
    await userEvent.click(await screen.findByLabelText('Actions for Pong'))
    await userEvent.click(screen.getByText('Remove from Recently Played'))
  }
  await pongRemove()
  expect(await screen.findByText('Could not remove the game from the recently played ones.')).toBeTruthy()
  expect(screen.getByLabelText('Pong')).toBeTruthy()

  core.answersAdd({ apiVantor: { recentlyPlayedHide: () => ({}) } })
  await pongRemove()
  await waitFor(() => expect(screen.queryByLabelText('Pong')).toBeNull())
  expect(screen.getByLabelText('Chess')).toBeTruthy()
  // A single load in all: the game is taken out of the held list, and the list is not fetched
  // again.
  expect(core.callsOf('apiVantor', 'recentlyPlayedGet')).toHaveLength(1)
})

// The data is empty in both cases, so the text has to follow the total and not the number of rows
// received.
test.each([
  { total: 0, text: 'Your library is empty.' },
  { total: 3, text: 'Play a game to get started!' },
])('a player who has played nothing and has $total games reads "$text"', async ({ total, text }) => {
  await dashboardOpen({ userGamesGet: () => ({ data: [], total }) })
  expect(await screen.findByText(text)).toBeTruthy()
  expect(screen.queryByText('Continue Playing')).toBeNull()
})
