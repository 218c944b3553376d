import { act, fireEvent, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserGame } from '../../common/records'
import { useBigPictureStore } from '../state/bigPicture/BigPictureStore'
import { useSystemFiltersStore } from '../state/games/SystemFiltersStore'
import { useNavHistoryStore } from '../state/navigation/NavHistoryStore'
import { useSystemsStore } from '../state/systems/SystemsStore'
import type { IpcAnswers } from '../testing/ipcStandIn'
import { programOpen, userEmulatorsAnswer } from '../testing/programOpen'

/**
 * The entry and its game share one id, so a card can be found by its name, such as "Game 8" for id
 * 8.
 */
const userGame = (id: string): UserGame =>
  ({ id, gameId: id, systemCode: 'NES', userFiles: [], game: { id, title: `Game ${id}`, systemCode: 'NES' } }) as never
const systems = ['NES', 'SNES', 'GENESIS', 'GB'].map((code) => ({ code, title: code }))

beforeEach(() => {
  // Passing true replaces the whole state instead of merging into it, so nothing set by an earlier
  // test stays behind.
  for (const store of [useBigPictureStore, useSystemFiltersStore, useSystemsStore, useNavHistoryStore] as const)
    (store.setState as (state: object, replace: true) => void)(store.getInitialState(), true)
})

/**
 * The ids that the favorites answer is built from at each request. Changing this array in place
 * changes the next answer while the program is open. It is not reset between tests, so a test that
 * needs favorites fills it.
 */
const favorites: string[] = []

/**
 * Entries in stored and apiVantor take the place of the defaults with the same name as a whole;
 * they are not merged with them.
 */
async function tvOpen(path: string, stored: Record<string, unknown> = {}, apiVantor: IpcAnswers['apiVantor'] = {}) {
  // Kept here so that the question whether the window is full screen agrees with the toggles made
  // so far.
  let isFullScreen = false
  const toggleFullScreen = vi.fn(() => {
    isFullScreen = !isFullScreen
  })
  const program = await programOpen({
    path,
    stored: { TOKEN: 'good', SYSTEMS_MENU_SETTINGS: { hiddenSystemCodes: ['GB'] }, ...stored },
    answers: {
      'toggle-full-screen': toggleFullScreen,
      'is-full-screen': () => isFullScreen,
      apiBase: { eventCreate: () => ({}) as never },
      apiVantor: {
        accountAchievementsEvaluate: () => ({}) as never,
        systemsGet: () => ({ systems, systemsGrouped: {} }) as never,
        userEmulatorsGet: () =>
          userEmulatorsAnswer({
            systemsAvailability: systems.map(({ code }) => ({ systemCode: code, isAvailable: true })),
          }),
        recentlyPlayedGet: () => ['1', '2', '3'].map(userGame),
        userGamesGet: () => ({ data: ['7', '8', '9'].map(userGame), total: 3 }),
        gameGet: (id) => userGame(id).game,
        userGameGet: (id) => userGame(id),
        // The entry has an id of its own, "entry 4" for game 4, so mixing up the two would show.
        // Kinds other than FAVORITES are empty.
        userCollectionGamesGet: (kind) => {
          const items = kind === 'FAVORITES' ? favorites.map((id) => ({ ...userGame(id), id: `entry ${id}` })) : []
          return { items, total: items.length, numItems: items.length } as never
        },
        userCollectionSystemsGet: () => ({ systems: [{ systemCode: 'NES' }] }) as never,
        ...apiVantor,
      },
    },
  })
  const user = userEvent.setup()
  // The label of the button in the highlighted element, or undefined when nothing is highlighted.
  const selected = () => document.querySelector('.big-picture [data-highlighted] button')?.getAttribute('aria-label')
  const place = () => `${window.location.pathname}${window.location.search}`
  return { ...program, user, selected, place, toggleFullScreen }
}

test('the player goes from the strip into a system and a game, and back the same way', async () => {
  const { user, selected, place } = await tvOpen('/bigPicture')
  await screen.findByRole('tab', { name: 'NES' })
  expect(screen.queryByRole('tab', { name: 'GB' })).toBeNull()
  // From the dashboard over the last system round to the first.
  await user.keyboard('[[')
  await waitFor(() => expect(place()).toBe('/bigPicture?code=GENESIS'))
  await user.keyboard(']')
  await waitFor(() => expect(place()).toBe('/bigPicture?view=dashboard'))
  await user.keyboard(']')
  await screen.findByRole('button', { name: 'Game 8' })
  // Down leaves the strip for the cards 7, 8 and 9, and right moves on to the second.
  await user.keyboard('{ArrowDown}{ArrowRight}')
  expect(selected()).toBe('Game 8')
  await user.keyboard('{Enter}')
  await screen.findByRole('heading', { name: 'Game 8' })
  await user.keyboard('{Backspace}')
  await waitFor(() => expect(selected()).toBe('Game 8'))
  // Two presses lead from the card back to the dashboard.
  await user.keyboard('{Backspace}{Backspace}')
  await waitFor(() => expect(place()).toBe('/bigPicture?view=dashboard'))
})

test('a key that is held opens one page, and does nothing on it', async () => {
  const { user, place } = await tvOpen('/bigPicture?view=dashboard&zone=dashboard&ds=recentlyPlayed&dsi=1')
  await screen.findByRole('button', { name: 'Game 2' })
  fireEvent.keyDown(document.body, { key: 'm' })
  // Moves the clock a second ahead, so that the repeated key counts as held for long without the
  // test having to wait.
  const heldUntil = performance.now() + 1000
  vi.spyOn(performance, 'now').mockReturnValue(heldUntil)
  fireEvent.keyDown(document.body, { key: 'm', repeat: true })
  vi.restoreAllMocks()
  // The menu must still be open here: the repeat must not have closed it.
  await screen.findByRole('dialog', { name: 'Menu' })
  fireEvent.keyUp(document.body, { key: 'm' })
  // After the key was let go, a new press counts again and closes the menu.
  await user.keyboard('m')
  expect(screen.queryByRole('dialog')).toBeNull()
  await user.keyboard('{Enter}')
  // The address named the second card with dsi=1, which is game 2. The same place is carried along
  // in the new address.
  await waitFor(() => expect(place()).toBe('/bigPicture/game?id=2&code=NES&from=dashboard&ds=recentlyPlayed&dsi=1'))
})

test('a card that was stored is taken over when it arrives, and no other is stored in its place', async () => {
  // Index 2 is the third of the cards 7, 8 and 9, thus Game 9.
  const { user, selected, stored } = await tvOpen('/bigPicture?code=NES', {
    FILTERS_SYSTEM_NES: { bigPictureSelectedGameIndex: 2 },
  })
  await screen.findByRole('button', { name: 'Game 9' })
  await user.keyboard('{Enter}')
  expect(selected()).toBe('Game 9')
  // Gives a delayed write the time to happen, so that a wrong index would be seen in the store.
  await new Promise((resolve) => setTimeout(resolve, 500))
  expect(stored.FILTERS_SYSTEM_NES).toMatchObject({ bigPictureSelectedGameIndex: 2 })
})

// Both rows end on Game 6, the last of three: the grid gets there from its first card with two
// steps, the dashboard from its second with one.
test.each([
  { place: 'the grid of favorites', path: '/bigPicture/favorites', keys: '{ArrowRight}{ArrowRight}' },
  {
    place: 'the dashboard',
    path: '/bigPicture?view=dashboard&zone=dashboard&ds=favoritesCollection&dsi=1',
    keys: '{ArrowRight}',
  },
])('whoever comes back to $place, of which little is left, stands on its last card', async ({ path, keys }) => {
  // Replaces whatever the row before has left, so each row begins with three favorites.
  favorites.splice(0, 3, '4', '5', '6')
  const { user, selected } = await tvOpen(path)
  await screen.findByRole('button', { name: 'Game 6' })
  await user.keyboard(keys)
  await waitFor(() => expect(selected()).toBe('Game 6'))
  await user.keyboard('{Enter}')
  await screen.findByRole('heading', { name: 'Game 6' })
  // Shortens the same array the answers read, leaving game 4 alone for when the player comes back.
  favorites.length = 1
  await user.keyboard('{Backspace}')
  await waitFor(() => {
    // Waits for the old list to go first; the selection counts once the shorter one is shown.
    expect(screen.queryByRole('button', { name: 'Game 5' })).toBeNull()
    expect(selected()).toBe('Game 4')
  })
})

test('a search stays with its system, and finds the games of it that come after a page without any', async () => {
  // Builds one page of hits with ids that run on from first, one for each system code.
  const rows = (first: number, codes: string[]) =>
    codes.map((systemCode, at) => ({ game: { id: `${first + at}`, title: `Game ${first + at}`, systemCode } }))
  // Each request takes the next page off the list, so their order matters: a mixed page, one
  // without any SNES game, a failure and a last one with two.
  const pages: unknown[] = [
    rows(1, [...Array(31).fill('SNES'), ...Array(29).fill('NES')]),
    rows(61, Array(60).fill('NES')),
    { statusCode: 500, message: 'Out of order' },
    rows(121, ['SNES', 'SNES']),
  ]
  const { user } = await tvOpen('/bigPicture/search?title=game', {}, { gamesSearch: () => pages.shift() as never })
  // The strip of all systems stands above.
  const chips = () => within(screen.getAllByRole('tablist', { name: 'Systems' }).at(-1)!).getAllByRole('tab')
  const chosen = () => chips().find((chip) => chip.getAttribute('aria-selected') === 'true')?.textContent
  await waitFor(() => expect(chosen()).toBe('SNES31'))
  // Near the end of the list the next pages are loaded.
  await user.keyboard('ee')
  await screen.findByText('Out of order')
  // NES has 29 from the first page and 60 from the second, which makes 89 and puts it in front.
  // The choice must stay on SNES all the same.
  expect(chips().map(({ textContent }) => textContent)).toEqual(['NES89', 'SNES31'])
  expect(chosen()).toBe('SNES31')
  // Whoever moves on asks again for the page that has failed.
  await user.keyboard('{ArrowDown}')
  // The two games of the last page join the 31.
  await waitFor(() => expect(chosen()).toBe('SNES33'))
  expect(screen.queryByText('Out of order')).toBeNull()
})

test('favorites that have left the catalogue do not hide those on the next page', async () => {
  // The first page holds a single entry whose game is null, so there is no card on it to move on
  // from. The second must be loaded without a key being pressed.
  const pages = [[{ id: 'gone', game: null }], [{ ...userGame('5'), id: 'entry 5' }]]
  const userCollectionGamesGet = (_: string, { page = 1 } = {}) =>
    ({ items: pages[page - 1], total: 2, numItems: 2 }) as never
  await tvOpen('/bigPicture/favorites', {}, { userCollectionGamesGet })
  await screen.findByRole('button', { name: 'Game 5' })
})

test('a new search among the collections begins at its first card', async () => {
  const collection = (id: string) => ({ id, name: `Collection ${id}`, gameCount: 1 })
  // The answer depends on whether a name is searched for: collections 4 and 5 with one, 1 to 3
  // without.
  const { user, selected } = await tvOpen(
    '/bigPicture/discover-collections',
    {},
    { collectionsGet: ({ name }) => (name ? ['4', '5'] : ['1', '2', '3']).map(collection) as never },
  )
  await screen.findByRole('button', { name: 'Collection 3' })
  await user.keyboard('{ArrowRight}')
  expect(selected()).toBe('Collection 2')
  // Q, and from there down and across to SEARCH.
  await user.keyboard('f{Enter}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowRight}{ArrowRight}{Enter}')
  await screen.findByRole('button', { name: 'Collection 5' })
  // Had the old position been kept, the second card, Collection 5, would be selected.
  expect(selected()).toBe('Collection 4')
})

test('a system that has no games without its filters either gives the selection back to the strip', async () => {
  // The list is empty with and without the stored filter, so clearing it takes away the button and
  // brings no card to select.
  const { user } = await tvOpen(
    '/bigPicture?code=NES',
    { FILTERS_SYSTEM_NES: { ratingMin: 9 } },
    { userGamesGet: () => ({ data: [], total: 0 }) },
  )
  // The tab of the chosen system has tabIndex 0 as long as the selection is on the strip.
  const isStripFocused = () => screen.getByRole('tab', { name: 'NES' }).tabIndex === 0
  await screen.findByRole('button', { name: 'Clear filters' })
  await user.keyboard('{ArrowDown}')
  expect(isStripFocused()).toBe(false)
  await user.keyboard('{Enter}')
  await screen.findByText('No games found for this system')
  // The button that held the selection is gone; without handing it back the keys would have
  // nothing to act on.
  await waitFor(() => expect(isStripFocused()).toBe(true))
})

test('a reward that is still locked leads to the challenges of the TV mode', async () => {
  const campaign = { id: '1', slug: 'summit', groupSlug: 'summit', title: 'Summit', setCount: 1 }
  const { core, user, place } = await tvOpen('/bigPicture')
  // Added once the program is open, before the menu leads to the screen that needs the campaigns.
  core.answersAdd({ apiChallenges: { campaignsGet: () => [campaign as never] } })
  await user.keyboard('m')
  // Three steps down in the menu and Enter open the rewards.
  await user.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{Enter}')
  await screen.findByText('Locked')
  await user.keyboard('{Enter}')
  await waitFor(() => expect(place()).toBe('/bigPicture/challenges'))
})

test('with the setting the program starts in the TV mode, and a session that ends leads to the title bar', async () => {
  const { core, place, toggleFullScreen } = await tvOpen('/auth/', { APP_SETTINGS: { startInBigPicture: true } })
  await screen.findByRole('tablist', { name: 'Systems' })
  expect(place()).toBe('/bigPicture')
  // The Minimize button belongs to the title bar, so its absence shows that the TV mode has the
  // whole window.
  expect(screen.queryByRole('button', { name: 'Minimize' })).toBeNull()
  expect(toggleFullScreen).toHaveBeenCalledOnce()
  act(() => core.emit('full-screen-changed', true))
  act(() => core.emit('auth-error', { statusCode: 401, message: 'Session expired' }))
  await screen.findByRole('button', { name: 'Minimize' })
  expect(place()).toContain('/login')
  // The second call is the one that leaves full screen when the session ends.
  expect(toggleFullScreen).toHaveBeenCalledTimes(2)
})

test('the TV mode asks which save the player wants, and once more after he has exchanged them', async () => {
  const { core, user } = await tvOpen('/bigPicture')
  // Three stages of one notice, each with a higher exchangeCount and its own id.
  const notices = [0, 1, 2].map((exchangeCount) => {
    return { id: `NES/Hero/${exchangeCount}`, text: 'The other one was set aside.', canPutBack: true, exchangeCount }
  })
  const notice = notices[0]!
  // Putting a save back answers with the next stage, as NES/Hero/0 leads to NES/Hero/1. The last
  // stage has no successor, and the test does not put that one back.
  const savePutBack = (id: string) =>
    core.emit('saveNotices', [notices[notices.findIndex((one) => one.id === id) + 1]!])
  core.answersAdd({ apiEmulator: { savePutBack, saveNoticesGet: () => [notice] } })
  await waitFor(() => expect(useBigPictureStore.getState().showTransition).toBe(true))
  // Ends the opening transition by hand, since the dialog is awaited right after it.
  act(() => useBigPictureStore.setState({ showTransition: false }))
  await screen.findByRole('dialog', { name: 'Which save do you want?' })
  expect(screen.getAllByText(notice.text)).toHaveLength(1)
  // This Enter was meant for the screen below, which the player saw when he pressed it.
  await user.keyboard('{Enter}')
  // The dialog takes no choice right after it appears, so the test waits before it presses keys
  // that should count.
  await new Promise((resolve) => setTimeout(resolve, 1000))
  await user.keyboard('{Backspace}{ArrowDown}')
  // Neither the early Enter nor Backspace may have exchanged anything; the dialog is still there
  // for the next Enter.
  expect(core.callsOf('apiEmulator', 'savePutBack')).toEqual([])
  await user.keyboard('{Enter}')
  await screen.findByText('Your save is back.')
  await screen.findByRole('dialog', { name: 'Is this the right save?' })
  // The second question is a new dialog and needs the same wait.
  await new Promise((resolve) => setTimeout(resolve, 1000))
  await user.keyboard('{ArrowDown}{Enter}')
  // The second exchange brings the stage with exchangeCount 2, which must not be asked about
  // again.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(core.callsOf('apiEmulator', 'savePutBack')).toEqual([['NES/Hero/0'], ['NES/Hero/1']])
  // The library still offers it.
  expect(core.callsOf('apiEmulator', 'saveNoticeClose')).toEqual([])
})

test('one press shows the music player over any screen and dialog, and the next hides it', async () => {
  const { user } = await tvOpen('/bigPicture?view=dashboard')
  await screen.findByRole('tab', { name: 'NES' })
  const player = () => screen.queryByRole('dialog', { name: 'Music player' })
  // The rounds build on each other: the first has no dialog open, the second opens the menu with m
  // and leaves it open, and the third closes it with m before f opens the next.
  for (const keys of ['', 'm', 'mf']) {
    await user.keyboard(`${keys}p`)
    await waitFor(() => expect(player()?.textContent).toContain('Nothing playing yet'))
    // The arrow key goes first to show that the player stays open until p is pressed again.
    await user.keyboard('{ArrowDown}p')
    expect(player()).toBeNull()
  }
})
