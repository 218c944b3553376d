import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { chromium } from 'playwright-core'
import { browserPackages, root } from '../prepare.mjs'

const ROUNDS = 7
const CALLS = 3000

const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

async function displayStart() {
  if (process.env.DISPLAY || process.platform !== 'linux') return { stop() {} }
  const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1920x1080x24'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const number = await new Promise((resolve) => server.stdio[3].once('data', (text) => resolve(String(text).trim())))
  process.env.DISPLAY = `:${number}`
  return { stop: () => server.kill() }
}

/** Starts a command that opens a window, and answers its page and the time until the page had painted. */
async function pageOpen(port, command, values) {
  const startedAt = Date.now()
  const child = spawn(command, values, { stdio: 'ignore' })
  const exited = new Promise((resolve) => child.once('exit', resolve))
  for (;;) {
    await delay(100)
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`).catch(() => null)
    // The browser's settings stand there, too, while the program changes its zoom.
    const page = browser
      ?.contexts()[0]
      ?.pages()
      .find((page) => !page.url().startsWith('chrome://'))
    const paintedAt = await page
      ?.evaluate(() => {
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
      return { page, milliseconds: paintedAt - startedAt, stop }
    }
    await browser?.close()
  }
}

async function inNewFolder(open, use) {
  const folder = mkdtempSync(join(tmpdir(), 'vantor-bench-'))
  const opened = await open(folder)
  try {
    return await use(opened)
  } finally {
    await opened.stop()
    rmSync(folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 })
  }
}

const browserPath = process.env.VANTOR_BROWSER || chromiumOnPath()
const bareOpen = (folder) =>
  pageOpen(9871, browserPath, [
    '--remote-debugging-port=9871',
    `--user-data-dir=${folder}`,
    '--app=data:text/html,<title>Empty</title>.',
    '--no-first-run',
    '--disable-background-networking',
    ...(process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []),
  ])
const programOpen = (folder) =>
  pageOpen(9872, process.execPath, [
    join(root, 'build/program/core.js'),
    `--user-data-dir=${folder}`,
    '--remote-debugging-port=9872',
    '--no-service',
  ])

function chromiumOnPath() {
  for (const name of Object.keys(browserPackages)[0].split('|'))
    for (const folder of process.env.PATH.split(':')) if (existsSync(join(folder, name))) return join(folder, name)
}

/** In the page: how long one call after another takes, and how many a second come back when many are under way. */
async function callsMeasure({ calls, url }) {
  const perCall = async (count, call) => {
    const startedAt = performance.now()
    for (let done = 0; done < count; done++) await call()
    return (performance.now() - startedAt) / count
  }
  const call = () => globalThis.ipc.apiApp.appVersionGet()
  const request = () => fetch(url).then((answer) => answer.text())
  await perCall(200, call)
  await perCall(50, request)
  const channel = await perCall(calls, call)
  const http = await perCall(calls / 10, request)
  const startedAt = performance.now()
  await Promise.all(Array.from({ length: calls }, call))
  return { channel, http, perSecond: (calls * 1000) / (performance.now() - startedAt) }
}

/** Start-up beside a bare browser, and the speed of the request channel. */
export async function programBench() {
  const display = await displayStart()
  const server = createServer((_, answer) => answer.setHeader('access-control-allow-origin', '*').end('0.1.0'))
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  const url = `http://127.0.0.1:${server.address().port}/`
  const times = { bare: [], program: [] }
  let calls
  for (let round = 0; round < ROUNDS; round++) {
    times.bare.push(await inNewFolder(bareOpen, async ({ milliseconds }) => milliseconds))
    await inNewFolder(programOpen, async ({ page, milliseconds }) => {
      times.program.push(milliseconds)
      if (round === ROUNDS - 1) calls = await page.evaluate(callsMeasure, { calls: CALLS, url })
    })
  }
  const [bare, program] = [median(times.bare), median(times.program)]
  console.log(
    `First page: ${program.toFixed(0)} ms, ${(program / bare).toFixed(2)} × a bare browser (${bare.toFixed(0)} ms)`,
  )
  console.log(
    `Small channel call: ${calls.channel.toFixed(2)} ms, ${(calls.channel / calls.http).toFixed(2)} × a request to a local server (${calls.http.toFixed(2)} ms)`,
  )
  console.log(`Channel calls a second: ${calls.perSecond.toFixed(0)}`)
  server.close()
  display.stop()
}
