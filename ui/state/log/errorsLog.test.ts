import { beforeEach, expect, test, vi } from 'vitest'
import { ipcStandIn } from '../../testing/ipcStandIn'

// Before the module wraps it.
const consoleError = vi.spyOn(console, 'error').mockImplementation(() => undefined)
// A static import would run before the spy is set, and both modules would keep the real
// `console.error`.
await import('./errorsLog')

const logAdd = vi.fn((_level: string, _text: string): void => undefined)
const eventSend = (name: string, members: object) => window.dispatchEvent(Object.assign(new Event(name), members))

beforeEach(() => {
  logAdd.mockClear()
  ipcStandIn({ apiLogger: { logAdd } })
})

test('errors that were written or that nobody caught reach the log, and a flood of them does not', async () => {
  console.error('[Games] Not loaded:', new Error('no connection'), { gameId: 7 })
  eventSend('error', { message: 'Uncaught', error: new Error('in a timer') })
  eventSend('unhandledrejection', { reason: new Error('in a promise') })
  eventSend('error', { message: 'ResizeObserver loop completed with undelivered notifications.' })
  // Window events go straight to the log, so only the direct call reaches the console.
  expect(consoleError).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(logAdd).toHaveBeenCalledTimes(3))
  const texts = logAdd.mock.calls.map(([level, text]) => `${level} ${text}`)
  expect(texts[0]).toMatch(/^error \[Games\] Not loaded: Error: no connection.*\{"gameId":7\}$/s)
  expect(texts[1]).toContain('Error: in a timer')
  expect(texts[2]).toContain('Error: in a promise')

  for (let count = 0; count < 1000; count++) console.error('[Games] Not drawn')
  // Three entries are used up, so 27 of the 1000 still pass: 1003 - 30 leaves the 973 that are
  // reported once the next period opens.
  await vi.waitFor(() => expect(logAdd).toHaveBeenCalledTimes(30))
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)
  console.error('[Games] Later')
  await vi.waitFor(() => expect(logAdd).toHaveBeenCalledTimes(32))
  expect(logAdd.mock.calls.slice(-2)).toEqual([
    ['error', '973 more errors were not logged.'],
    ['error', '[Games] Later'],
  ])
})

test('a logger that fails is not told of it', async () => {
  // Opens a new period after one with a single entry, so no line about dropped errors adds to the
  // one `logAdd` call.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 600_000)
  logAdd.mockImplementation(() => {
    throw new Error('The disk is full')
  })
  consoleError.mockClear()
  console.error('[Games] Not loaded')
  // One call is the error itself, the other is `uiLog` telling of the failed write through the
  // `console.error` it took before the wrapping. The pause below gives a loop time to show.
  await vi.waitFor(() => expect(consoleError).toHaveBeenCalledTimes(2))
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(logAdd).toHaveBeenCalledOnce()
})
