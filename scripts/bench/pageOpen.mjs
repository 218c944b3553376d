// Opens the program, or a bare browser to compare it with, and connects to the page in its window.
import { mkdtempSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { browserFind } from '../../desktop/browser/browserFind.mjs'
import { root } from '../prepare.mjs'
import { childStart } from './cleanUp.mjs'

/**
 * Starts a virtual screen on a Linux machine that has none. Xvfb picks a free number and writes it
 * to descriptor 3, the fourth entry of stdio, so "99" and a line break become ":99". Setting it in
 * this process's environment hands it to the children started later, and makes the next call
 * return at once.
 */
async function displayEnsure() {
  if (process.env.DISPLAY || process.platform !== 'linux') return
  const server = childStart('Xvfb', ['-displayfd', '3', '-screen', '0', '1920x1080x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const number = await new Promise((resolve) => server.stdio[3].once('data', (text) => resolve(String(text).trim())))
  process.env.DISPLAY = `:${number}`
}

/**
 * Listening on port 0 lets the system choose a free port. The server is closed before the number
 * is returned, because the browser has to listen there itself.
 */
export async function portFree() {
  const server = createServer()
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address()
  await new Promise((resolve) => server.close(resolve))
  return port
}

/** Answers the page, the process, and the time until the page had painted. */
async function pageOpen(command, values, { environment, stdio = 'ignore' } = {}) {
  await displayEnsure()
  const port = await portFree()
  // Wall-clock time, because the page answers its paint as timeOrigin plus startTime, which is
  // wall-clock time as well. The display and the port are ready by now and are not counted.
  const startedAt = Date.now()
  const child = childStart(command, [...values, `--remote-debugging-port=${port}`], {
    stdio,
    env: { ...process.env, ...environment },
  })
  // Listened for from the start, so that stop also settles if the process has ended by itself
  // before.
  const exited = new Promise((resolve) => child.once('exit', resolve))
  for (;;) {
    await delay(100)
    if (child.exitCode !== null || child.signalCode) throw new Error(`${command} ended before its window stood`)
    // Until the browser listens on its port the connection fails. That counts as not ready, and
    // the next pass tries again.
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`).catch(() => null)
    // While the program changes its zoom, the browser's settings page is open, too.
    const page = browser
      ?.contexts()[0]
      ?.pages()
      .find((page) => !page.url().startsWith('chrome://'))
    const paintedAt = await page
      ?.evaluate(() => {
        // Before the first paint the list is empty and the answer undefined, which leads to
        // another pass.
        const [paint] = performance.getEntriesByName('first-contentful-paint')
        return paint && performance.timeOrigin + paint.startTime
      })
      .catch(() => null)
    if (paintedAt) {
      const stop = async () => {
        child.kill('SIGKILL')
        await exited
        await delay(300)
      }
      return { page, child, milliseconds: paintedAt - startedAt, stop }
    }
    // For a browser reached over CDP this only drops the connection, and the process runs on. The
    // next pass connects anew.
    await browser?.close()
  }
}

export const userDataFolderCreate = () => mkdtempSync(join(tmpdir(), 'user-data-'))

/**
 * The dot after the title gives the page something to paint, without which there would be no first
 * contentful paint to wait for. Chromium does not start as root with its sandbox on, hence the
 * extra flags for user 0.
 */
export const bareBrowserOpen = (address = 'data:text/html,<title>Empty</title>.') =>
  pageOpen(browserFind(), [
    `--user-data-dir=${userDataFolderCreate()}`,
    `--app=${address}`,
    '--no-first-run',
    '--disable-background-networking',
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ])

/** `flags` are options of Node.js. */
export const programOpen = ({ userDataFolder = userDataFolderCreate(), flags = [], ...options } = {}) =>
  pageOpen(
    process.execPath,
    [...flags, join(root, 'build/program/core.js'), `--user-data-dir=${userDataFolder}`, '--no-service'],
    options,
  )

/** Where the window of a page stands on the screen. */
export const windowPlaceGet = (page) =>
  windowDo(page, async (_, { left, top, width, height }) => ({ left, top, width, height }))

export const windowPlaceSet = (page, bounds) =>
  windowDo(page, (session, _, windowId) => session.send('Browser.setWindowBounds', { windowId, bounds }))

/**
 * Runs act with a CDP session of its own, the window's present bounds and its id, and detaches the
 * session before it answers act's result.
 */
async function windowDo(page, act) {
  const session = await page.context().newCDPSession(page)
  const { windowId, bounds } = await session.send('Browser.getWindowForTarget')
  const result = await act(session, bounds, windowId)
  await session.detach()
  return result
}
