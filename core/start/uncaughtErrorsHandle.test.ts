import { expect, test, vi } from 'vitest'
import type { DesktopWindow } from '../../desktop/Desktop'
import { uncaughtErrorsHandle } from './uncaughtErrorsHandle'

test.each([
  { what: 'a program that is in use goes on', mainWindow: {} as DesktopWindow, failures: [] },
  { what: 'a program without a window says so and ends', mainWindow: null, failures: [[new Error('no luck')]] },
])('after an unexpected failure $what', ({ mainWindow, failures }) => {
  const listen = vi.spyOn(process, 'on').mockReturnThis()
  const startFail = vi.fn()
  const logger = { error: vi.fn() }
  uncaughtErrorsHandle(startFail, { mainWindow }, logger)
  const heard = new Map(listen.mock.calls as [string, (error: unknown) => void][])
  listen.mockRestore()
  expect([...heard.keys()]).toEqual(['uncaughtException', 'unhandledRejection'])
  heard.get('unhandledRejection')?.(new Error('no luck'))
  expect(logger.error).toHaveBeenCalledWith(expect.stringContaining('no luck'))
  expect(startFail.mock.calls).toEqual(failures)
})
