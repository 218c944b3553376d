import { expect, test, vi } from 'vitest'
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import { uncaughtErrorsHandle } from './uncaughtErrorsHandle'

test.each([
  { what: 'a program that is in use goes on', mainWindow: {} as DesktopWindow, exits: [] },
  { what: 'a program without a window says so and ends', mainWindow: null, exits: [[1]] },
])('after an unexpected failure $what', async ({ mainWindow, exits }) => {
  const listen = vi.spyOn(process, 'on').mockReturnThis()
  const desktop = { messageBoxShow: async () => 0, exit: vi.fn() }
  const logger = { error: vi.fn() }
  uncaughtErrorsHandle(desktop as unknown as Desktop, { mainWindow }, logger)
  const heard = new Map(listen.mock.calls as [string, (error: unknown) => void][])
  listen.mockRestore()
  expect([...heard.keys()]).toEqual(['uncaughtException', 'unhandledRejection'])
  heard.get('unhandledRejection')?.(new Error('no luck'))
  await new Promise(setImmediate)
  expect(logger.error).toHaveBeenCalledWith(expect.stringContaining('no luck'))
  expect(desktop.exit.mock.calls).toEqual(exits)
})
