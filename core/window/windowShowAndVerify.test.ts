import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import { windowShowAndVerify } from './windowShowAndVerify'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a page that believes it is hidden gets its window hidden and shown again, once', async () => {
  const steps: string[] = []
  const window = Object.assign(new EventEmitter(), {
    isDestroyed: false,
    isMinimized: true,
    isVisible: true,
    restore: () => {
      window.isMinimized = false
      steps.push('restore')
    },
    focus: () => {},
    hide: () => steps.push('hide'),
    show: () => steps.push('show'),
    pageEvaluate: async () => (steps.includes('show') ? 'visible' : 'hidden'),
  })
  const desktop = { metricsGet: async () => [{ type: 'Tab', processId: 7, workingSetKb: 2048, cpuPercent: 1.25 }] }
  const logger = { warn: vi.fn(), error: vi.fn() }
  const show = () =>
    windowShowAndVerify(desktop as unknown as Desktop, window as unknown as DesktopWindow, logger, 'tray')
  show()
  show()
  await vi.advanceTimersByTimeAsync(5000)
  expect(steps).toEqual(['restore', 'hide', 'show'])
  expect(logger.warn.mock.calls.flat()).toEqual([
    '[VANTOR WINDOW] page hidden after show (source=tray); recovering with hide/show. metrics=Tab:7:2MB:1.3%',
    '[VANTOR WINDOW] after recovery page=visible (source=tray)',
  ])
})
