/*
 * Tests when the update notice appears, how long it stays away and what its buttons do.
 * `noticeOpen` renders the provider over a small store in memory, and `timePass` moves a fake
 * clock, so hours pass at once.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import toast from 'react-hot-toast'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AppUpdateState } from '../../../common/records'
import { AppToastHost } from '../../kit/AppToasts'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { UpdateReminderProvider } from './UpdateReminderProvider'

const MINUTE_MS = 60_000

beforeEach(() => {
  // Replaces `Date` too, so the stored times and the provider's timer follow the same clock.
  vi.useFakeTimers()
})

afterEach(() => {
  // Toasts are kept outside the rendered tree and would show up in the next test.
  toast.remove()
  vi.useRealTimers()
})

const updateState = (status: AppUpdateState['status'], version: string | null = '2.0.0'): AppUpdateState => ({
  status,
  currentVersion: '1.0.0',
  updateInfo: version === null ? null : { version, releaseName: null, releaseNotes: null, releaseDate: null },
  errorMessage: null,
})

/**
 * What the provider writes goes back into `stored`, so its next check reads its own reminder.
 * `reminders` keeps each write in order.
 */
async function noticeOpen(state: AppUpdateState, reminder?: object) {
  const stored: Record<string, unknown> = { APP_UPDATE_REMINDER: reminder }
  const reminders: { version: string; remindAfter: number }[] = []
  const core = ipcStandIn({
    apiLocalStorage: {
      get: (key) => stored[key],
      set: (key, value) => {
        stored[key] = value
        reminders.push(value as (typeof reminders)[number])
      },
    },
    apiJobQueue: { jobAdd: ({ id }) => id ?? null },
    'app-update-state-get': () => state,
    'app-update-restart-and-install': () => undefined,
  })
  render(
    <UpdateReminderProvider>
      <AppToastHost />
    </UpdateReminderProvider>,
  )
  await timePass(0)
  return { core, reminders }
}

const timePass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
/**
 * The first pass settles the click's promises; the further 1.5 seconds let the dismissed toast
 * leave the page.
 */
const press = async (name: string) => {
  fireEvent.click(screen.getByRole('button', { name }))
  await timePass(0)
  await timePass(1500)
}
const isShown = () => screen.queryByRole('button', { name: 'Remind me later' }) !== null

test.each([
  { state: updateState('available'), isDue: true },
  { state: updateState('downloaded'), isDue: true },
  { state: updateState('downloading'), isDue: false },
  { state: updateState('error'), isDue: false },
  { state: updateState('available', null), isDue: false },
])('in the state $state.status the notice is shown: $isDue', async ({ state, isDue }) => {
  await noticeOpen(state)
  expect(isShown()).toBe(isDue)
})

test('a notice left alone comes again after half an hour, and at once after a restart', async () => {
  // Its pause runs far into the future, but it was shown a millisecond before the provider
  // mounted, and so it does not count.
  const earlier = { version: '2.0.0', status: 'available', lastShownAt: Date.now() - 1, remindAfter: Date.now() + 1e9 }
  const { reminders } = await noticeOpen(updateState('available'), earlier)
  expect(reminders).toHaveLength(1)
  // A reminder is written with each notice, so their number counts the notices: still one after 29
  // minutes, two after 31.
  await timePass(29 * MINUTE_MS)
  expect(reminders).toHaveLength(1)
  await timePass(2 * MINUTE_MS)
  expect(reminders).toHaveLength(2)
  expect(reminders[1]!.remindAfter - reminders[0]!.remindAfter).toBeGreaterThanOrEqual(30 * MINUTE_MS)
})

test('the player puts the notice off for an hour; a finished download does not wait', async () => {
  const { core } = await noticeOpen(updateState('available'))
  await press('Remind me later')
  expect(isShown()).toBe(false)
  // The hour runs from the click. After 58 minutes the notice is still away, after 61 a check has
  // passed the end of the pause.
  await timePass(58 * MINUTE_MS)
  expect(isShown()).toBe(false)
  await timePass(3 * MINUTE_MS)
  expect(isShown()).toBe(true)

  await press('Remind me later')
  // The stored pause belongs to the status "available", so it does not hold back the finished
  // download.
  core.emit('app-update-state', updateState('downloaded'))
  await timePass(0)
  expect(screen.getByText('Update ready to install')).toBeTruthy()
  await press('Restart now')
  expect(isShown()).toBe(false)
})

test('a download is a job of its own', async () => {
  const { core } = await noticeOpen(updateState('available'))
  await press('Download now')
  expect(isShown()).toBe(false)
  // Compares only the fields named here; the id joins the job's type and the version.
  expect(core.callsOf('apiJobQueue', 'jobAdd')).toMatchObject([
    [{ id: 'APP_UPDATE_DOWNLOAD_2.0.0', type: 'APP_UPDATE_DOWNLOAD', toast: { success: false } }],
  ])
})
