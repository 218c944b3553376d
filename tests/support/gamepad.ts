// No gamepad can be plugged in where tests run, so a made-up one stands in what the page reads pads from. Everything
// behind that is real.
import type { Page } from 'playwright-core'
import { GamepadButton } from '../../ui/input/inputConfig'

declare const window: { pad: { buttons: object[]; timestamp: number } }
declare const navigator: object
declare const document: object
declare const dispatchEvent: (event: object) => void
declare const requestAnimationFrame: (callback: () => void) => void

export async function gamepadPlug(page: Page, id = 'Xbox Wireless Controller (STANDARD GAMEPAD)') {
  await page.evaluate((id) => {
    const button = { pressed: false, touched: false, value: 0 }
    const buttons = Array.from({ length: 17 }, () => button)
    const pad = { id, index: 0, connected: true, mapping: 'standard', timestamp: 1, axes: [0, 0, 0, 0], buttons }
    // The browser's own event takes no made-up pad.
    class PadEvent extends Event {
      gamepad: unknown
      constructor(type: string, init: { gamepad: unknown }) {
        super(type)
        this.gamepad = init.gamepad
      }
    }
    Object.assign(globalThis, { pad, GamepadEvent: PadEvent })
    Object.assign(navigator, { getGamepads: () => [pad, null, null, null] })
    // A window on a screen that nobody watches may not have the focus.
    Object.assign(document, { hasFocus: () => true })
    dispatchEvent(new PadEvent('gamepadconnected', { gamepad: pad }))
  }, id)
  /** Pads are read once in each frame. On a busy computer that takes so long that a second one would be a held button. */
  const buttonSet = (name: keyof typeof GamepadButton, pressed: boolean) =>
    page.evaluate(
      async ([index, pressed]) => {
        const { pad } = window
        pad.buttons = pad.buttons.with(index as number, { pressed, touched: pressed, value: Number(pressed) })
        pad.timestamp = performance.now()
        await new Promise<void>((resolve) => requestAnimationFrame(resolve))
      },
      [GamepadButton[name], pressed],
    )
  return {
    async press(name: keyof typeof GamepadButton, holdMs = 0) {
      await buttonSet(name, true)
      if (holdMs > 0) await page.waitForTimeout(holdMs)
      await buttonSet(name, false)
    },
  }
}
