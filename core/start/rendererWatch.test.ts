import { EventEmitter } from 'node:events'
import { expect, test, vi } from 'vitest'
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import { rendererWatchInstall } from './rendererWatch'

test('a crashed page comes back, but not twice within a minute', async () => {
  const pageReload = vi.fn()
  const window = Object.assign(new EventEmitter(), { isDestroyed: false, pageReload }) as unknown as DesktopWindow
  const desktop = Object.assign(new EventEmitter(), { metricsGet: async () => [] }) as unknown as Desktop
  const logger = { info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  let now = 1_000_000
  rendererWatchInstall(desktop, window, logger, () => now)
  const reloadsAfter = async (seconds: number, reason: string) => {
    now += seconds * 1000
    window.emit('pageGone', { reason, exitCode: 1 })
    await new Promise(setImmediate)
    return pageReload.mock.calls.length
  }

  expect(await reloadsAfter(0, 'clean-exit')).toBe(0)
  expect(await reloadsAfter(0, 'crashed')).toBe(1)
  expect(await reloadsAfter(30, 'crashed')).toBe(1)
  expect(logger.error).toHaveBeenLastCalledWith('[VANTOR WINDOW] renderer crashed again within 60s; not reloading')
  expect(await reloadsAfter(31, 'oom')).toBe(2)
})
