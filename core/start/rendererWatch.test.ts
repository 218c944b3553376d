import { EventEmitter } from 'node:events'
import { expect, test, vi } from 'vitest'
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import { rendererWatchInstall } from './rendererWatch'

test('a crashed page comes back by itself, and within a minute only when the player wants it', async () => {
  const pageReload = vi.fn()
  const parts = { isDestroyed: false, pageReload, hide: vi.fn(), show: vi.fn() }
  const window = Object.assign(new EventEmitter(), parts) as unknown as DesktopWindow
  const messageBoxShow = vi.fn(async (): Promise<number | null> => 0)
  const quit = vi.fn()
  const desktop = Object.assign(new EventEmitter(), { metricsGet: async () => [], messageBoxShow, quit })
  const logger = { info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  let now = 1_000_000
  rendererWatchInstall(desktop as unknown as Desktop, window, logger, () => now)
  const reloadsAfter = async (seconds: number, reason: string) => {
    now += seconds * 1000
    window.emit('pageGone', { reason, exitCode: 1 })
    await new Promise(setImmediate)
    return pageReload.mock.calls.length
  }

  expect(await reloadsAfter(0, 'clean-exit')).toBe(0)
  expect(await reloadsAfter(0, 'crashed')).toBe(1)
  expect(await reloadsAfter(61, 'oom')).toBe(2)
  expect(messageBoxShow).not.toHaveBeenCalled()

  expect(await reloadsAfter(30, 'crashed')).toBe(3)
  expect(logger.error).toHaveBeenLastCalledWith('[VANTOR WINDOW] renderer crashed again within 60s; not reloading')
  // The browser's own page about the crash is never seen.
  expect(parts.hide).toHaveBeenCalledOnce()
  expect(parts.show).not.toHaveBeenCalled()
  window.emit('pageLoaded')
  expect(parts.show).toHaveBeenCalledOnce()

  messageBoxShow.mockResolvedValue(null)
  expect(await reloadsAfter(30, 'crashed')).toBe(3)
  expect(quit).toHaveBeenCalledOnce()
})
