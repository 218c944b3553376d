import { execFile, spawn } from 'node:child_process'
import { setTimeout as delay } from 'node:timers/promises'
import { promisify } from 'node:util'
import { rootSwitchesGet } from './browser/BrowserProcess'
import { browserFind } from './browser/browserFind.mjs'

const OPENERS: Partial<Record<NodeJS.Platform, [command: string, ...values: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
}

/** Some commands run for as long as the browser that they opened. */
const WAIT_MS = 2000
/** A slow computer needs seconds to find that a command opens nothing. */
const FAILURE_LIMIT_MS = 20_000

/**
 * Opens the URL with the program that the system has for it. A web page opens at least in the browser that draws the
 * program's window.
 */
export async function externalOpen(url: string): Promise<void> {
  await Promise.race([urlOpen(url), delay(WAIT_MS, undefined, { ref: false })])
}

async function urlOpen(url: string): Promise<void> {
  const isWebPage = /^https?:/i.test(url)
  const [command, ...values] = OPENERS[process.platform] ?? ['xdg-open']
  try {
    if (isWebPage && (await isOwnBrowserOfMac())) await ownBrowserOpen(url)
    else await handOver(command, [...values, url])
  } catch (error) {
    if (!isWebPage) throw error
    await ownBrowserOpen(url)
  }
}

/** Without a profile folder, the browser opens the page among the player's own. */
const ownBrowserOpen = (url: string) => handOver(browserFind(), [...rootSwitchesGet(), url])

const MAC_BROWSER_SCRIPT = `ObjC.import('AppKit')
$.NSWorkspace.sharedWorkspace.URLForApplicationToOpenURL($.NSURL.URLWithString('https://localhost/')).path.js`

/**
 * Whether the player reads web pages with the browser that draws the program's window. macOS would then hand the page to
 * that window's browser, as it runs already.
 */
async function isOwnBrowserOfMac(): Promise<boolean> {
  if (process.platform !== 'darwin') return false
  const asked = promisify(execFile)('osascript', ['-l', 'JavaScript', '-e', MAC_BROWSER_SCRIPT], { timeout: 3000 })
  const { stdout } = await asked.catch(() => ({ stdout: '' })) // `open` finds the browser, too.
  return Boolean(stdout.trim()) && browserFind().startsWith(`${stdout.trim()}/`)
}

/** Settles when the command has ended. It is started without a shell, so the URL cannot run anything. */
function handOver(command: string, values: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const opener = spawn(command, values, { stdio: 'ignore', detached: true })
    const timer = setTimeout(resolve, FAILURE_LIMIT_MS).unref()
    opener.once('error', (error) => {
      clearTimeout(timer)
      reject(error)
    })
    opener.once('exit', (code) => {
      clearTimeout(timer)
      if (code) reject(new Error(`${command} could not open the address.`))
      else resolve()
    })
    opener.unref()
  })
}
