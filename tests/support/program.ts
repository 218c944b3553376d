// Starts the built program as a player does, and connects to the page in its window.
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { type Browser, chromium, type Page } from 'playwright-core'
import { folderRemove } from './temporaryFiles'

const MAIN_FILE = fileURLToPath(new URL('../../build/program/core.js', import.meta.url))
const START_LIMIT_MS = 30_000

export interface ProgramOptions {
  /** Such as `:37`. */
  display: string
  /** A new one that goes with the program when none is given. */
  userDataFolder?: string
  /** What `config.json` holds before the start. */
  config?: Record<string, unknown>
  values?: string[]
  environment?: Record<string, string>
}

export interface LogEntry {
  level: string
  message: string
  timestamp: string
  seq: number
}

export async function programStart(options: ProgramOptions) {
  const userDataFolder = options.userDataFolder ?? mkdtempSync(join(tmpdir(), 'vantor-'))
  if (options.config) writeFileSync(join(userDataFolder, 'config.json'), JSON.stringify(options.config))
  const port = await portFree()
  const child = programSpawn({
    ...options,
    userDataFolder,
    values: [`--remote-debugging-port=${port}`, ...(options.values ?? [])],
  })
  const exited = exitOf(child)
  const { browser, page } = await pageConnect(port, exited).catch((error) => {
    child.kill('SIGKILL')
    throw error
  })
  return {
    page,
    userDataFolder,
    /** Settles with the exit code once the program has ended. */
    exited,
    configRead: () => JSON.parse(readFileSync(join(userDataFolder, 'config.json'), 'utf8')) as Record<string, unknown>,
    logRead: () =>
      readFileSync(join(userDataFolder, 'logs', 'combined.log'), 'utf8')
        .split('\n')
        .filter(Boolean)
        .map((line) => JSON.parse(line) as LogEntry),
    signalSend: (signal: NodeJS.Signals) => child.kill(signal),
    /** Ends the program if it still runs, and removes its folder. */
    async stop() {
      await browser.close().catch(() => {})
      child.kill('SIGTERM')
      await Promise.race([exited, delay(8000).then(() => child.kill('SIGKILL'))])
      if (!options.userDataFolder) await folderRemove(userDataFolder)
    },
  }
}

export type Program = Awaited<ReturnType<typeof programStart>>

/** Starts a program that ends without a window, such as a second one on the same folder, and answers its exit code. */
export function programRun(options: ProgramOptions & { userDataFolder: string }): Promise<number | null> {
  return exitOf(programSpawn(options))
}

function programSpawn({ display, userDataFolder, values = [], environment }: ProgramOptions): ChildProcess {
  return spawn(process.execPath, [MAIN_FILE, `--user-data-dir=${userDataFolder}`, '--no-service', ...values], {
    stdio: 'inherit',
    env: { ...process.env, DISPLAY: display, ...environment },
  })
}

const exitOf = (child: ChildProcess) => new Promise<number | null>((resolve) => child.once('exit', resolve))

async function pageConnect(port: number, exited: Promise<number | null>): Promise<{ browser: Browser; page: Page }> {
  let hasExited = false
  exited.then(() => {
    hasExited = true
  })
  const endsAt = Date.now() + START_LIMIT_MS
  while (!hasExited && Date.now() < endsAt) {
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`).catch(() => null)
    const page = browser
      ?.contexts()[0]
      ?.pages()
      .find((page) => page.url().startsWith('https://vantor.localhost/'))
    if (browser && page) {
      // Without a listener, Playwright lets a window close before the program has decided about it.
      page.on('dialog', () => {})
      await page.waitForFunction(() => 'ipc' in globalThis)
      return { browser, page }
    }
    await browser?.close()
    await delay(50)
  }
  throw new Error(hasExited ? 'The program ended before its window stood.' : 'The program opened no window.')
}

export async function portFree(): Promise<number> {
  const server = createServer()
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as { port: number }
  await new Promise((resolve) => server.close(resolve))
  return port
}
