import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PageSession } from '../browser/PageSession'
import { ProtocolFrame } from './ProtocolFrame'

const BOUNDS = { x: 100, y: 80, width: 900, height: 600 }

/** Chromium's window, with the rules that it has for each state. */
class BrowserStandIn {
  isMinimized = false
  // Chromium opens a window as the one before it was left.
  isMaximized = true
  isFullScreen = false
  bounds = { left: 10, top: 10, width: 1600, height: 720 }

  /** Also says "fullscreen" when the system has minimised a window in full screen. */
  get windowState() {
    if (this.isFullScreen) return 'fullscreen'
    if (this.isMinimized) return 'minimized'
    return this.isMaximized ? 'maximized' : 'normal'
  }

  readonly send = async (method: string, { bounds = {} }: { bounds?: { windowState?: string } }) => {
    if (method === 'Browser.setWindowBounds') this.boundsSet(bounds)
    return { windowId: 1, bounds: { ...this.bounds, windowState: this.windowState } }
  }

  bringToFront() {
    this.isMinimized = false
  }

  private boundsSet({ windowState = 'normal', ...bounds }: { windowState?: string }) {
    if (windowState !== 'normal') {
      const isRefused = windowState === 'minimized' ? this.isFullScreen : this.isMinimized
      if (isRefused || (windowState === 'maximized' && this.isFullScreen))
        throw new Error('Restore it to normal first.')
    }
    if (windowState === 'minimized') this.isMinimized = true
    else if (windowState === 'maximized') this.isMaximized = true
    else if (windowState === 'fullscreen') this.isFullScreen = true
    else if (this.isFullScreen) this.isFullScreen = false
    else if (this.isMinimized) this.isMinimized = false
    else if (this.isMaximized) this.isMaximized = false
    else Object.assign(this.bounds, bounds)
  }
}

let browser: BrowserStandIn
let frame: ProtocolFrame

beforeEach(async () => {
  vi.useFakeTimers()
  browser = new BrowserStandIn()
  const session = { browser, targetId: 'page', post: () => browser.bringToFront() }
  frame = await ProtocolFrame.create(session as unknown as PageSession, BOUNDS, true)
  await vi.advanceTimersByTimeAsync(500)
})
afterEach(() => {
  frame.release()
  vi.useRealTimers()
})

interface Wanted {
  isVisible: boolean
  isMinimized: boolean
  isMaximized: boolean
  isFullScreen: boolean
}

const isOnScreen = ({ isVisible, isMinimized }: Wanted) => isVisible && !isMinimized

/** What each act does, and what the window should be like afterwards. */
const PROGRAM_ACTS: Record<string, (now: Wanted) => Partial<Wanted>> = {
  show: () => {
    frame.show()
    return { isVisible: true, isMinimized: false }
  },
  hide: () => {
    frame.hide()
    return { isVisible: false, isMinimized: false }
  },
  minimize: ({ isVisible }) => {
    frame.minimize()
    return { isMinimized: isVisible }
  },
  maximize: ({ isMaximized }) => {
    frame.maximizedSet(!isMaximized)
    return { isMaximized: !isMaximized }
  },
  'full screen': ({ isFullScreen }) => {
    frame.fullScreenSet(!isFullScreen)
    return { isFullScreen: !isFullScreen }
  },
}
const PLAYER_ACTS: typeof PROGRAM_ACTS = {
  "the taskbar's entry": (now) => {
    if (isOnScreen(now) && now.isFullScreen) {
      browser.isMinimized = !browser.isMinimized
      return {}
    }
    browser.isMinimized = isOnScreen(now)
    return isOnScreen(now) ? { isMinimized: true } : { isVisible: true, isMinimized: false }
  },
  "the system's maximise button": (now) => {
    if (!isOnScreen(now) || now.isFullScreen) return {}
    browser.isMaximized = !now.isMaximized
    return { isMaximized: browser.isMaximized }
  },
}

function sequencesOf(names: string[], length: number): string[][] {
  return length ? sequencesOf(names, length - 1).flatMap((start) => names.map((name) => [...start, name])) : [[]]
}

async function sequencesPlay(acts: typeof PROGRAM_ACTS, length: number, pauseMs: number) {
  const wanted: Wanted = { isVisible: false, isMinimized: false, isMaximized: false, isFullScreen: false }
  for (const names of sequencesOf(Object.keys(acts), length)) {
    for (const name of names) {
      Object.assign(wanted, acts[name](wanted))
      await vi.advanceTimersByTimeAsync(pauseMs)
    }
    await vi.advanceTimersByTimeAsync(1000)
    const { isVisible, isMinimized, isMaximized, isFullScreen } = frame.state
    const windowState = isOnScreen(wanted)
      ? (wanted.isFullScreen && 'fullscreen') || (wanted.isMaximized ? 'maximized' : 'normal')
      : 'minimized'
    expect({ names, isVisible, isMinimized, isMaximized, isFullScreen, windowState: browser.windowState }).toEqual({
      names,
      ...wanted,
      windowState,
    })
  }
}

test('whatever program and player do, and in which order, the window is what both expect', async () => {
  await sequencesPlay({ ...PROGRAM_ACTS, ...PLAYER_ACTS }, 3, 1000)
})

test('orders that follow each other at once lead to the last one', async () => {
  await sequencesPlay(PROGRAM_ACTS, 4, 0)
})

test('a new window gets its bounds before it is hidden, and a hidden one when it is shown', async () => {
  expect(browser).toMatchObject({ isMinimized: true, bounds: { left: 100, top: 80, width: 900, height: 600 } })
  frame.boundsSet({ ...BOUNDS, height: 400 })
  await vi.advanceTimersByTimeAsync(1000)
  expect(browser.windowState).toBe('minimized')
  frame.show()
  await vi.advanceTimersByTimeAsync(1000)
  expect(browser).toMatchObject({ windowState: 'normal', bounds: { height: 400 } })
})

test('a window that only the player could bring back is never minimised by the program', async () => {
  frame.release()
  browser.isMinimized = false
  const session = { browser, targetId: 'page', post: () => browser.bringToFront() }
  frame = await ProtocolFrame.create(session as unknown as PageSession, BOUNDS, false)
  for (const act of [() => {}, () => frame.hide(), () => frame.show(), () => frame.hide()]) {
    act()
    await vi.advanceTimersByTimeAsync(1000)
    expect([frame.state.isVisible, browser.isMinimized]).toEqual([true, false])
  }
})
