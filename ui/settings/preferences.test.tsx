import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test } from 'vitest'
import type { System } from '../../common/records'
import { GamepadProvider } from '../input/GamepadProvider'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { AppSettingsProvider } from '../state/preferences/AppSettingsProvider'
import { useSystemsStore } from '../state/systems/SystemsStore'
import { menuSettingsLoader } from '../state/systems/systemsMenuSettings'
import { type IpcStandIn, ipcStandIn } from '../testing/ipcStandIn'
import { BehaviorSettingsPage } from './behavior/BehaviorSettingsPage'
import { LogViewer } from './developer/LogViewer'
import { SystemsMenuSettingsPage } from './systemsMenu/SystemsMenuSettingsPage'

/**
 * The content behind apiLocalStorage. Tests may fill it before rendering and read it after a
 * click.
 */
let stored: Record<string, unknown>
let core: IpcStandIn
const pageRender = (page: ReactNode) =>
  render(
    <MemoryRouter>
      <GamepadProvider>{page}</GamepadProvider>
    </MemoryRouter>,
  )
// The loader lives in its module and outlasts a test, so it is cleared here. Otherwise one test
// could start with the menu settings of the one before.
beforeEach(() => {
  stored = {}
  core = ipcStandIn({
    apiBase: { computerNameGet: () => 'Desk' },
    apiLocalStorage: {
      get: (key) => stored[key],
      set: (key, value) => {
        stored[key] = value
      },
    },
  })
  menuSettingsLoader.clear()
})

/**
 * The title equals the code, which is why the tests find the systems' buttons by code.
 */
const systemsSet = (...codes: string[]) =>
  useSystemsStore.setState({
    isLoaded: true,
    systems: codes.map(
      (code) => ({ code, title: code, manufacturer: 'SEGA', isAvailable: true }) as System & { isAvailable: true },
    ),
  })

test('unpinning, hiding and "Reset to Default" store what the menu reads', async () => {
  // Needed for the tabs and buttons to appear: while the emulators are not loaded, the page shows
  // a message instead, as the next test checks.
  useUserEmulatorStore.setState({ isLoaded: true })
  systemsSet('NES', 'GB', 'SMS')
  pageRender(<SystemsMenuSettingsPage />)
  fireEvent.click(await screen.findByRole('button', { name: 'GB' }))
  // Nothing was stored before, and all three systems start as pinned, so one click on GB leaves
  // the other two.
  await waitFor(() => expect(stored.SYSTEMS_MENU_SETTINGS).toMatchObject({ pinnedSystemCodes: ['NES', 'SMS'] }))
  fireEvent.click(screen.getByRole('tab', { name: 'Hide Systems' }))
  fireEvent.click(screen.getByRole('button', { name: 'NES' }))
  await waitFor(() => expect(stored.SYSTEMS_MENU_SETTINGS).toMatchObject({ hiddenSystemCodes: ['NES'] }))
  fireEvent.click(screen.getByRole('button', { name: 'Reset to Default' }))
  // Compares the whole object, unlike the checks above, so lists of pinned or hidden codes left
  // over after the reset would fail it.
  await waitFor(() => expect(stored.SYSTEMS_MENU_SETTINGS).toEqual({ groupByCategory: false }))
})

test('while the emulators are not known, the menu cannot be changed', () => {
  useUserEmulatorStore.setState({ isLoaded: false })
  systemsSet('PC')
  pageRender(<SystemsMenuSettingsPage />)
  expect(screen.getByText('Your emulators could not be loaded.')).toBeTruthy()
  expect(screen.queryByRole('tab')).toBeNull()
})

test('a switch is stored at once, and without a tray its own is off and locked', async () => {
  // Has to be stored before the page is rendered, for the settings to be loaded with it.
  stored.APP_SETTINGS = { closeToTray: true }
  core.answersAdd({ apiApp: { trayIsSupported: () => false }, 'is-full-screen': () => false })
  pageRender(
    <AppSettingsProvider>
      <BehaviorSettingsPage />
    </AppSettingsProvider>,
  )
  fireEvent.click(await screen.findByRole('button', { name: 'Legacy related games' }))
  // Storing one switch must keep the others: closeToTray stays true although there is no tray to
  // use it.
  await waitFor(() => expect(stored.APP_SETTINGS).toMatchObject({ relatedGamesLegacy: true, closeToTray: true }))
  expect(await screen.findByText(/^Tray is unavailable/)).toBeTruthy()
  expect(screen.queryByRole('button', { name: 'Close to system tray' })).toBeNull()
  // The event alone has to unlock the switch, without the page being loaded again.
  act(() => core.emit('tray-changed', true))
  expect(screen.getByRole('button', { name: 'Close to system tray' })).toBeTruthy()
})

test('the log shows its newest entry first, and passes over a line that a crash cut off', async () => {
  // Takes seconds of one digit, as the 0 before them is fixed.
  const line = (second: number, message: unknown) =>
    JSON.stringify({ level: 'info', message, timestamp: `2026-01-31T12:34:0${second}.000000Z` })
  // Four lines go in, oldest first: a whole entry, one cut off in its JSON, an empty one and
  // another whole entry.
  core.answersAdd({ apiLogger: { logsGet: () => [line(1, 'old'), '{"level":"in', '', line(2, { a: 1 })].join('\n') } })
  // The async act waits for the log to be loaded and drawn, and void keeps the render result out
  // of the callback.
  await act(async () => void pageRender(<LogViewer kind="combined" />))
  // Exactly two items may be left, the later one first. Only the end of each text is compared,
  // since the message stands there.
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent?.slice(-12))).toEqual([
    expect.stringContaining('"a": 1'),
    expect.stringMatching(/old$/),
  ])
})
