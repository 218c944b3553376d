import { setTimeout as delay } from 'node:timers/promises'
import type { Page } from 'playwright-core'

declare const requestAnimationFrame: (onFrame: () => void) => void

/** The game looks at its keys with each picture. On a busy computer one can take longer than a press. */
const picturesPass = (page: Page) =>
  Promise.all([
    delay(80),
    page.evaluate(
      () => new Promise<void>((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve()))),
    ),
  ])

/** Holds a key until the running game has seen it, and lets go of it for as long. */
export async function gameKeyPress(page: Page, key: string) {
  await page.keyboard.down(key)
  await picturesPass(page)
  await page.keyboard.up(key)
  await picturesPass(page)
}
