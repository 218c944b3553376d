import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BrowserProcess } from './BrowserProcess'
import { pageAwait } from './pageOpen'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const URL = 'https://vantor.localhost/'
const opened = { targetInfo: { targetId: 'page', type: 'page', url: URL } }

test.each([
  { name: 'has opened it while this program stood still', isOpened: true },
  { name: 'opens none', isOpened: false },
])('a window is awaited from a browser that $name', async ({ isOpened }) => {
  const browser = Object.assign(new EventEmitter(), {
    // What the browser has said before comes first.
    async send() {
      if (isOpened) browser.emit(':Target.targetCreated', opened)
    },
  })
  const page = pageAwait(browser as unknown as BrowserProcess, URL).catch((error: Error) => error.message)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await page).toBe(isOpened ? 'page' : 'The browser did not open a window.')
})
