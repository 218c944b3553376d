import { act, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter, useLocation } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { GamepadProvider } from '../../input/GamepadProvider'
import { ErrorBoundary } from '../../kit/ErrorBoundary'
import { AppApiStatusProvider, useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { closeFlushRegister } from '../../state/files/closeFlushes'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'
import { AppBootstrapProvider } from '../layouts/AppBootstrapProvider'
import { ErrorPage } from './ErrorPage'
import { UserFileDataFlushOnClose } from './UserFileDataFlushOnClose'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('the service is online while it answers "OK" in time', async () => {
  vi.useFakeTimers()
  const answers = [
    () => new Response('ok\n'),
    () => new Response('OK', { status: 503 }),
    () => new Response('OK'),
    () => new Response('<html>'),
    (signal: AbortSignal) => new Promise((_, reject) => signal.addEventListener('abort', reject)),
  ]
  vi.stubGlobal('fetch', async (_url: string, { signal }: { signal: AbortSignal }) => answers.shift()?.(signal))
  const { result } = renderHook(useAppApiStatus, { wrapper: AppApiStatusProvider })
  expect(result.current.apiIsOnline).toBeNull()
  const timePass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  const states: (boolean | null)[] = []
  for (const ms of [0, 30_000, 30_000, 30_000]) {
    await timePass(ms)
    states.push(result.current.apiIsOnline)
  }
  expect(states).toEqual([true, false, true, false])

  answers.unshift(() => new Response('OK'))
  await timePass(30_000)
  await timePass(30_000 + 3400)
  expect(result.current.apiIsOnline).toBe(true)
  await timePass(100)
  expect(result.current.apiIsOnline).toBe(false)
})

const Path = () => useLocation().pathname

test.each([
  { start: 'without the service', isAway: true, first: SERVICE_FAILURE_FALLBACK },
  { start: 'whose answers were lost', isAway: false, first: new Promise(() => {}) },
])('what a start $start could not load comes as soon as it can', async ({ isAway, first }) => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let isUp = false
  vi.stubGlobal('fetch', async () => new Response(isUp || !isAway ? 'OK' : 'Away'))
  ipcStandIn({
    apiApp: { appGet: () => (isAway ? undefined : (first as never)) },
    apiLocalStorage: { get: () => undefined, set: () => undefined, remove: () => undefined },
    apiVantor: {
      userEmulatorsGet: () => (isUp ? { installCatalog: {} } : first) as never,
      systemsGet: () => ({ systems: [], systemsGrouped: {} }) as never,
    },
  })
  render(<AppBootstrapProvider>Your games</AppBootstrapProvider>, {
    wrapper: ({ children }) => (
      <MemoryRouter>
        <AppApiStatusProvider>{children}</AppApiStatusProvider>
        <Path />
      </MemoryRouter>
    ),
  })
  await act(() => vi.advanceTimersByTimeAsync(8000))
  screen.getByText(/Your games/)
  expect(useUserEmulatorStore.getState().isLoaded).toBe(false)
  isUp = true
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  expect(useUserEmulatorStore.getState().isLoaded).toBe(true)
  // He has no emulator yet.
  screen.getByText(/welcome/)
})

test('the window closes after everything is stored, or has failed to be', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const core = ipcStandIn()
  render(<UserFileDataFlushOnClose />)
  let storeEnd = () => {}
  const flushes = [
    () => new Promise<void>((resolve) => (storeEnd = resolve)),
    () => Promise.reject(new Error('offline')),
  ]
  const ends = flushes.map(closeFlushRegister)
  core.emit('app-request-user-file-data-flush')
  await vi.waitFor(() => storeEnd())
  await waitFor(() => expect(core.messages).toEqual(['app-user-file-data-flush-done']))
  expect(warn).toHaveBeenCalledWith('userFileData flush on app close failed:', new Error('offline'))

  for (const end of ends) end()
  core.emit('app-request-user-file-data-flush')
  await waitFor(() => expect(core.messages).toHaveLength(2))
})

test('a screen that cannot be drawn can be tried again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let isBroken = true
  const BrokenScreen = vi.fn(() => {
    if (isBroken) throw new Error('no data')
    return <p>The screen</p>
  })
  render(
    <ErrorBoundary fallback={ErrorPage}>
      <BrokenScreen />
    </ErrorBoundary>,
    { wrapper: GamepadProvider },
  )
  expect(screen.getByRole('heading', { name: 'Something went wrong' })).toBeTruthy()
  isBroken = false
  await userEvent.click(screen.getByRole('button', { name: 'Try Again' }))
  expect(screen.getByText('The screen')).toBeTruthy()
})

test("the core's toasts are shown for as long as it says", async () => {
  const { core } = await programOpen({ stored: { TOKEN: 'good' } })
  await screen.findByText('Your library is empty.')
  vi.useFakeTimers()
  act(() => {
    core.emit('toastMessage', 'error', 'The disk is full')
    core.emit('toastMessage', 'success', 'All is well', 6000)
  })
  const timePass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  await timePass(3900)
  expect(screen.getByText('The disk is full')).toBeTruthy()
  await timePass(200)
  await timePass(1200)
  expect(screen.queryByText('The disk is full')).toBeNull()
  expect(screen.getByText('All is well')).toBeTruthy()
})
