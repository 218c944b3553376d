// A browser elsewhere fetches a game from this computer. The local service's page at /visitor/ plays that browser.
import { createHash, randomBytes } from 'node:crypto'
import { rmSync, truncateSync, writeFileSync } from 'node:fs'
import { type Browser, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import type { UserFile } from '../common/records'
import { browserFind } from '../desktop/browser/browserFind.mjs'
import { demoPlayerStart, eventually, get, program, service, vantorStart } from './support/demoPlayer'

declare const ipc: Ipc

let browser: Browser
let game: UserFile

beforeAll(async () => {
  await demoPlayerStart({ APP_SETTINGS: { webShareEnabled: true } })
  browser = await chromium.launch({ executablePath: browserFind() })
  // All tests share this one game and change its file on disk, so each starts from what the one
  // before it left.
  game = (await get('/account/files-for-sync', { systemCode: 'NES' })).data[0]
  await eventually(async () =>
    expect(await program.page.evaluate(() => ipc.apiSignalingClient.statusGet())).toMatchObject({ connected: true }),
  )
})
// `browser` is still undefined if the setup failed before the launch.
afterAll(() => browser?.close())

/**
 * `evaluate` would wait for a promise that the expression returns. `void` drops it, so the page
 * comes back while the transfer is still running. `JSON.stringify` turns the values into quoted
 * literals for the script.
 */
async function visitorSend(file: Pick<UserFile, 'id' | 'computerName'>) {
  const page = await browser.newPage()
  await page.goto(new URL('/visitor/', service.url).href)
  await page.evaluate(`void ask(${JSON.stringify(file.computerName)}, ${JSON.stringify(file.id)})`)
  return page
}

async function fetched(file: Pick<UserFile, 'id' | 'computerName'>) {
  const page = await visitorSend(file)
  // Waits for any of the three final states, so that a failure shows up in the caller's comparison
  // instead of as a timeout.
  await page.waitForFunction("['complete', 'incomplete', 'failed'].includes(visit.state)", undefined, {
    timeout: 60_000,
  })
  const visit = await page.evaluate('visit')
  await page.close()
  return visit
}

test('a game arrives whole, and one that is gone is refused with the reason', async () => {
  const bytes = randomBytes(600_000)
  writeFileSync(game.path, bytes)
  const hash = createHash('sha1').update(bytes).digest('hex')
  expect(await fetched(game)).toMatchObject({ state: 'complete', size: bytes.length, hash })
  // Truncating to more than the file's length extends it with zeros. At 2 GB the transfer is still
  // going on when the file is removed.
  truncateSync(game.path, 2_000_000_000)
  const visitor = await visitorSend(game)
  await visitor.waitForFunction("visit.state === 'receiving'", undefined, { timeout: 60_000 })
  rmSync(game.path)
  await visitor.waitForFunction("visit.state === 'failed'", undefined, { timeout: 60_000 })
  const message = 'The game file is no longer on the computer that shares it.'
  expect(await visitor.evaluate('visit.message')).toBe(message)
  await visitor.close()
  expect(await fetched(game)).toMatchObject({ state: 'failed', message })
  // Neither the broken transfer nor the refused one may stay behind as the active session.
  expect(await program.page.evaluate(() => ipc.apiWebRtcRomServer.statusGet())).toMatchObject({ activeSessionId: null })
})

test('sharing that is switched off ends what is being sent', async () => {
  // The test before removed the file, and `truncateSync` needs one that exists.
  writeFileSync(game.path, '')
  truncateSync(game.path, 2_000_000_000)
  const visitor = await visitorSend(game)
  await visitor.waitForFunction("visit.state === 'receiving'", undefined, { timeout: 60_000 })
  const { page } = program
  await page.goto('https://vantor.localhost/settings/server/')
  await page.getByRole('button', { name: 'Web Play Sharing' }).click()
  await page.getByText('Web play sharing is off').waitFor()
  // The browser that waits for the rest is told.
  await visitor.waitForFunction("visit.state === 'failed'", undefined, { timeout: 60_000 })
  expect(await visitor.evaluate('visit.message')).toBe('Web play sharing was switched off.')
  expect(await page.evaluate(() => ipc.apiWebRtcRomServer.statusGet())).toMatchObject({ activeSessionId: null })
  await visitor.close()
})

test('what is being sent arrives although the window is closed, unless the player wants a new one', async () => {
  const receiving = async () => {
    const visitor = await visitorSend(game)
    await visitor.waitForFunction("visit.state === 'receiving'", undefined, { timeout: 60_000 })
    // The listener has to be there before the click, or the close event could be missed.
    const closed = program.page.waitForEvent('close')
    await program.page.getByRole('button', { name: 'Close', exact: true }).click()
    await closed
    return visitor
  }
  const ended = async (visitor: Page) => {
    await visitor.waitForFunction("visit.state !== 'receiving'", undefined, { timeout: 60_000 })
    return visitor.evaluate<{ state: string; message?: string }>('visit')
  }
  // The test before switched sharing off, so the client is started again. Its file is still there
  // at 2 GB and is cut to 80 MB, which is enough to outlast the window and can still finish within
  // the minute.
  await program.page.evaluate(() => ipc.apiSignalingClient.start())
  truncateSync(game.path, 80_000_000)
  expect(await ended(await receiving())).toMatchObject({ state: 'complete', size: 80_000_000 })
  // The program ends by itself, without an error, once the transfer is through.
  expect(await program.exited).toBe(0)

  await vantorStart()
  await program.page.evaluate(() => ipc.apiSignalingClient.start())
  truncateSync(game.path, 2_000_000_000)
  const visitor = await receiving()
  // `vantorStart` assigns the imported `program` anew, so the old one is kept here to see it exit.
  const earlier = program
  await vantorStart()
  expect(await earlier.exited).toBe(0)
  expect(await ended(visitor)).toMatchObject({ message: 'Vantor was closed on the computer that has the game.' })
})
