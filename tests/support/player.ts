// Sends real key and mouse events to a test's screen, which the window manager and the window receive.
import { setTimeout as delay } from 'node:timers/promises'
import type { XTest } from 'x11'
import { request, X11Display } from '../../desktop/x11/X11Display'

const KEYS = {
  Alt: 64,
  Control: 37,
  Shift: 50,
  Escape: 9,
  Return: 36,
  Tab: 23,
  Delete: 119,
  F2: 68,
  F4: 70,
  F5: 71,
  f: 41,
  n: 57,
  p: 33,
  w: 25,
}

// Slow enough that a page with 60 frames a second handles every step.
const STEP_MS = 40

export async function playerAt(display: string) {
  const x11 = await X11Display.open(display)
  const test = await request<XTest>((callback) => x11.client.require('xtest', callback))
  const act = async (type: number, code: number, x = 0, y = 0) => {
    test.FakeInput(type, code, 0, x11.root, x, y)
    await delay(STEP_MS)
  }
  return {
    mouseMove: (x: number, y: number) => act(test.MotionNotify, 0, x, y),
    mousePress: () => act(test.ButtonPress, 1),
    mouseRelease: () => act(test.ButtonRelease, 1),
    /** Such as `Alt F4`. */
    async keysPress(keys: string) {
      const codes = keys.split(' ').map((key) => KEYS[key as keyof typeof KEYS])
      for (const code of codes) await act(test.KeyPress, code)
      for (const code of codes.reverse()) await act(test.KeyRelease, code)
    },
    /** Whether any window has the focus. */
    isWindowSeen: async () => Boolean((await x11.numbersGet(x11.root, '_NET_ACTIVE_WINDOW'))[0]),
    leave: () => x11.close(),
  }
}
