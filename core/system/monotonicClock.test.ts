/*
 * Drives the clock with faked run time and uptime.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { monotonicClock } from './monotonicClock'

afterEach(() => void vi.useRealTimers())

test('time goes on through a night of sleep, and does not follow a clock that is set', () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const run = vi.fn(() => 500)
  const uptime = vi.fn(() => 60)
  const now = monotonicClock(run, uptime)
  run.mockReturnValue(2500)
  uptime.mockReturnValue(62.9)
  vi.setSystemTime(0)
  // Run time grew by 2000 ms and uptime by 2900 ms; the 900 ms between them are below the limit of
  // 5000 ms, so no sleep is added.
  expect(now()).toBe(1_002_000)
  uptime.mockReturnValue(62 + 8 * 3600)
  expect(now()).toBe(1_002_000 + 8 * 3_600_000)
  run.mockReturnValue(3500)
  expect(now()).toBe(1_003_000 + 8 * 3_600_000)
})
