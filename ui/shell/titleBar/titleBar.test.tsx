/*
 * Tests the title bar as the player meets it, inside the real providers and a real browser router,
 * with `ipcStandIn` answering for the core. Each test calls `barOpen` first, which sets the
 * address, renders the tree and waits until it has settled. After that the tests act through
 * clicks, keys, emitted events or direct writes to a store, and check the address and the visible
 * elements. Stores live outside the rendered tree, so they are put back before each test.
 */
import { act, render, screen, waitFor, within } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { IpcFlags } from '../../../common/channel/Ipc'
import type { JobQueueInfo } from '../../../common/records'
import { GamepadProvider } from '../../input/GamepadProvider'
import { AppToastHost } from '../../kit/AppToasts'
import { AuthenticationProvider } from '../../state/account/AuthenticationProvider'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { AppApiStatusProvider } from '../../state/connection/AppApiStatusProvider'
import { JobQueueProvider } from '../../state/jobs/JobQueueProvider'
import { useJobQueueStore } from '../../state/jobs/JobQueueStore'
import { historyStartMark } from '../../state/navigation/historyStart'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { AppSettingsProvider } from '../../state/preferences/AppSettingsProvider'
import { LayoutProvider, useLayout } from '../../state/preferences/LayoutProvider'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { TitleBar } from './TitleBar'

/**
 * Filled by `Page` when it renders, so a test may call it only after `barOpen`, and inside `act`,
 * because it changes state from outside React's events.
 */
let minimalSet: (isMinimal: boolean) => void

function Page() {
  const { setTitleBarMode } = useLayout()
  minimalSet = (isMinimal) => setTitleBarMode(isMinimal ? 'minimal' : 'default')
  return <p>The page</p>
}

/**
 * With nothing given, a test starts signed in on the dashboard. A `token` of null starts it signed
 * out; undefined would bring the default token back.
 */
interface Start {
  path?: string
  token?: string | null
  flags?: Partial<IpcFlags>
}

/**
 * The address is set before the router is created, because `createBrowserRouter` reads the
 * window's location at that moment.
 */
async function barOpen({ path = '/library/dashboard/', token = 'token', flags }: Start = {}) {
  window.history.replaceState(null, '', path)
  const core = ipcStandIn(
    {
      apiLocalStorage: {
        // Any key but the token answers undefined, as if nothing had been stored under it yet.
        get: (key) => (key === 'TOKEN' ? token : undefined),
        set: () => undefined,
        remove: () => undefined,
      },
      apiApp: { appUpsert: () => ({}) as never },
      apiAuth: { profileGet: () => ({ id: 'player 1', name: 'Ada', thumb: null }) as never },
      apiBase: { computerNameGet: () => 'den' },
      apiJobQueue: { queueInfo: () => ({ isRunning: false, numJobs: 0, jobs: [] }) },
      apiVantor: { raUserCompletionProgress: () => ({ noCredentials: true }) },
      'is-full-screen': () => false,
      'is-window-maximized': () => false,
      'maximize-window': () => true,
    },
    flags,
  )
  const router = createBrowserRouter([
    {
      path: '*',
      element: (
        <AuthenticationProvider>
          <AppSettingsProvider>
            <LayoutProvider>
              <AppApiStatusProvider>
                <JobQueueProvider>
                  <GamepadProvider>
                    <TitleBar />
                    <AppToastHost />
                    <Page />
                  </GamepadProvider>
                </JobQueueProvider>
              </AppApiStatusProvider>
            </LayoutProvider>
          </AppSettingsProvider>
        </AuthenticationProvider>
      ),
    },
  ])
  render(<RouterProvider router={router} />)
  // The name appears once the profile has been loaded, so the start of the session is over when a
  // signed-in test begins. Signed out there is no name to wait for.
  if (token) await screen.findByText('Ada')
  await screen.findByText('The page')
  return { core, user: userEvent.setup(), router }
}

/**
 * Includes the query, since the tests tell one search from another by it.
 */
const shownPath = () => `${window.location.pathname}${window.location.search}`
const button = (name: string) => screen.getByRole('button', { name })
/**
 * Reads the attribute and not the accessible name, so a button that is named by its content gives
 * null.
 */
const buttonNames = () => screen.queryAllByRole('button').map((item) => item.getAttribute('aria-label'))

beforeEach(() => {
  // Requests get an answer without a network.
  vi.stubGlobal('fetch', async () => new Response('ok\n'))
  // The `true` replaces the whole state instead of merging into it, so no key left by an earlier
  // test survives.
  useNavHistoryStore.setState(useNavHistoryStore.getInitialState(), true)
  useJobQueueStore.setState(useJobQueueStore.getInitialState(), true)
  useBigPictureStore.setState({ isActive: false })
})

afterEach(() => {
  vi.unstubAllGlobals()
})

test('signed out, only the window can be handled', async () => {
  const { core, user } = await barOpen({ token: null })
  // Without a stored token the provider itself goes to the sign-up screen, but only after an
  // asynchronous read, hence the wait.
  await waitFor(() => expect(shownPath()).toBe('/signup/'))
  expect(buttonNames()).toEqual(['Minimize', 'Maximize', 'Close'])

  await user.click(button('Maximize'))
  await screen.findByRole('button', { name: 'Restore' })
  // The window may also change without the bar's button. The event alone has to bring the label
  // back from "Restore" to "Maximize".
  act(() => core.emit('window-maximized', false))
  expect(button('Maximize')).toBeDefined()
})

test("the system's frame has window buttons of its own", async () => {
  await barOpen({ token: null, flags: { hasSystemFrame: true } })
  expect(buttonNames()).toEqual([])
})

test('the minimal bar keeps the player and leaves out the ways through the program', async () => {
  await barOpen()
  expect(await screen.findByText('Sync')).toBeDefined()
  expect(screen.getByRole('button', { name: /0P/ }).matches(':disabled')).toBe(true)
  act(() => minimalSet(true))
  expect(screen.getByText('Ada')).toBeDefined()
  expect(screen.queryByText('Sync')).toBeNull()
  expect(screen.queryByRole('textbox')).toBeNull()
  // The null is the player's button, which has no `aria-label` and is named by its content.
  expect(buttonNames()).toEqual([null, 'Minimize', 'Maximize', 'Close'])
})

test('a search starts from anywhere by Ctrl+K', async () => {
  const { user } = await barOpen({ path: '/library/systems?code=NES' })
  // `{Control>}` holds the key down and `{/Control}` lets it go, so the title is typed without it.
  // The "&" must arrive as %26, or it would end the title within the query.
  await user.keyboard('{Control>}k{/Control}Pac & Co{Enter}')
  expect(shownPath()).toBe('/library/search?title=Pac%20%26%20Co')
  await user.keyboard('{Control>}k{/Control}Chess{Enter}')
  expect(shownPath()).toBe('/library/search?title=Chess')
  await user.click(button('Back'))
  // The history now holds the systems, "Pac & Co" and "Chess", and Back has led to the middle one.
  // Clearing the field adds no entry: the next Back reaches the systems, and Forward finds the
  // first search again.
  await user.click(button('Clear search'))
  expect(document.activeElement).toBe(screen.getByLabelText('Search'))
  expect((document.activeElement as HTMLInputElement).value).toBe('')

  await user.click(button('Back'))
  expect(shownPath()).toBe('/library/systems?code=NES')
  await user.click(button('Forward'))
  expect(shownPath()).toBe('/library/search?title=Pac%20%26%20Co')
})

test('Alt with an arrow key or Home goes through the screens, but not out of a running game', async () => {
  const { user, router } = await barOpen({ path: '/library/systems?code=NES' })
  await user.keyboard('{Control>}k{/Control}Chess{Enter}')
  // Opens the user menu, so that the next key has to close it as well as go back.
  await user.click(screen.getByText('Ada'))
  await user.keyboard('{Alt>}{ArrowLeft}{/Alt}')
  expect(shownPath()).toBe('/library/systems?code=NES')
  expect(screen.queryByRole('menu')).toBeNull()
  await user.keyboard('{Alt>}{ArrowRight}{/Alt}')
  expect(shownPath()).toBe('/library/search?title=Chess')
  await user.keyboard('{Alt>}{Home}{/Alt}')
  expect(shownPath()).toBe('/library/dashboard/')

  await act(() => router.navigate('/webEmulator/play?id=1'))
  // F11 shows the bar over the game first. Alt with the arrow still has to do nothing, because the
  // path of a running game holds it back.
  await user.keyboard('{F11}{Alt>}{ArrowLeft}{/Alt}')
  expect(shownPath()).toBe('/webEmulator/play?id=1')
})

test("Back without a history of its own takes the window's, up to where the player's pages begin", async () => {
  const { user, router } = await barOpen({ path: '/settings/account/' })
  // Swallows just the first call, so that the step back is recorded without moving the window's
  // history. Later calls reach the real router.
  const navigate = vi.spyOn(router, 'navigate').mockResolvedValueOnce()
  // An index of 4 means that the window has entries before this one, although the program's own
  // history is empty.
  vi.stubGlobal('navigation', { currentEntry: { index: 4 } })
  await user.click(button('Back'))
  expect(navigate).toHaveBeenCalledWith(-1)
  // Marks the current entry as the beginning. Back may not go behind it now and leads to the
  // dashboard instead.
  historyStartMark()
  await user.click(button('Back'))
  expect(shownPath()).toBe('/library/dashboard/')
})

test('the user menu opens its pages to the mouse as to keys and pad', async () => {
  const { user } = await barOpen()
  await user.click(screen.getByText('Ada'))
  await user.click(within(screen.getByRole('menu')).getByText('Folders'))
  expect(shownPath()).toBe('/settings/folders/')
  expect(screen.queryByRole('menu')).toBeNull()

  // Opened by key, the menu marks its first entry, Profile. One ArrowUp wraps round to "Sign out",
  // the second reaches Settings. This counts on community rows being absent, as they would stand
  // between the two.
  await user.keyboard('m{ArrowUp}{ArrowUp}{Enter}')
  expect(shownPath()).toBe('/settings/systems/')
  expect(screen.queryByRole('menu')).toBeNull()

  // One step left of the user menu, at index 1 of two, is index (1 - 1 + 2) % 2 = 0, the display
  // mode menu.
  await user.keyboard('m{ArrowLeft}')
  expect(screen.getAllByRole('menuitem').map((entry) => entry.textContent)).toEqual(['Full screen app', 'Big picture'])
  await user.keyboard('{Escape}')
  expect(screen.queryByRole('menu')).toBeNull()
})

test('sign-out first removes the stored token, and says so when that fails', async () => {
  const { core, user } = await barOpen()
  // The failed sign-out logs to the console, which would clutter the output of a passing test.
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  core.answersAdd({ apiLocalStorage: { remove: () => Promise.reject(new Error('The disk is full')) } })
  await user.click(screen.getByText('Ada'))
  await user.click(screen.getByText('Sign out'))
  await screen.findByText('Sign-out failed, you are still signed in: The disk is full')
  expect(screen.getByText('Ada')).toBeDefined()
  expect(shownPath()).toBe('/library/dashboard/')

  // The same bar gets a working answer, which shows that a failed attempt does not stand in the
  // way of the next.
  core.answersAdd({ apiLocalStorage: { remove: () => undefined } })
  await user.click(screen.getByText('Ada'))
  await user.click(screen.getByText('Sign out'))
  await waitFor(() => expect(shownPath()).toBe('/signup'))
  expect(core.callsOf('apiLocalStorage', 'remove').at(-1)).toEqual(['TOKEN'])
  expect(screen.queryByText('Ada')).toBeNull()
})

test('a game has the window to itself until F11 shows the bar', async () => {
  const { user, router } = await barOpen()
  // The player's name stands for the whole bar.
  const isShown = () => screen.queryByText('Ada') !== null
  await act(() => router.navigate('/webEmulator/play?id=1'))
  expect(isShown()).toBe(false)
  await user.keyboard('{F11}')
  expect(isShown()).toBe(true)
  // Leaving the game resets what F11 had switched on, and F11 on an ordinary screen does not set
  // it again. The next game therefore starts without the bar.
  await act(() => router.navigate('/library/dashboard/'))
  await user.keyboard('{F11}')
  expect(isShown()).toBe(true)
  await act(() => router.navigate('/webEmulator/play?id=1'))
  expect(isShown()).toBe(false)

  await act(() => router.navigate('/library/dashboard/'))
  // Big picture hides the bar even on a screen that otherwise shows it.
  act(() => useBigPictureStore.setState({ isActive: true }))
  expect(isShown()).toBe(false)
})

test('the job panel opens by itself once for each stretch of work', async () => {
  const { user } = await barOpen()
  const job = { type: 'SYSTEM_GAMES_SCAN', status: 'PENDING', systemCode: 'SNES', titleSuccess: '', titleFailed: '' }
  const jobs = ['Scan', 'Match', 'Clean'].map((titlePending) => ({ ...job, id: titlePending, titlePending }))
  // Writes to the store directly. List and count are cut from the same number, so they agree, and
  // 0 also means that nothing runs.
  const queueSet = (numJobs: number) =>
    act(() => {
      const jobQueueInfo = { isRunning: numJobs > 0, numJobs, jobs: jobs.slice(0, numJobs) } as JobQueueInfo
      useJobQueueStore.setState({ jobQueueInfo })
    })
  const isOpen = () => screen.getByRole('button', { name: /^Jobs/ }).getAttribute('aria-expanded') === 'true'

  queueSet(3)
  expect(isOpen()).toBe(true)
  expect(screen.getAllByRole('listitem').map((item) => item.textContent)).toEqual([
    'ScanqueuedQueued · SNES0%',
    'MatchqueuedQueued · SNES0%',
  ])
  // Of three jobs the panel lists two and counts the rest: 3 - 2 = 1.
  expect(screen.getByText('+1 more in queue')).toBeDefined()
  await user.keyboard('{Escape}')
  expect(isOpen()).toBe(false)
  // Fewer jobs are still the same stretch of work, so the panel that the player closed stays
  // closed.
  queueSet(2)
  expect(isOpen()).toBe(false)
  expect(screen.queryByText(/more in queue/)).toBeNull()
  // An empty queue ends the stretch and takes the button away; the next job begins a new one and
  // opens the panel again.
  queueSet(0)
  expect(screen.queryByRole('button', { name: /^Jobs/ })).toBeNull()
  queueSet(1)
  expect(isOpen()).toBe(true)
  await user.click(screen.getByText('The page'))
  expect(isOpen()).toBe(false)
})
