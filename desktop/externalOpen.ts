import { spawn } from 'node:child_process'
import { rootSwitchesGet } from './browser/BrowserProcess'
import { browserFind } from './browser/browserFind'

const OPENERS: Partial<Record<NodeJS.Platform, [command: string, ...values: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
}

/** Hands the address to the system's browser, or to the one that draws our window where the system knows none. */
export async function externalOpen(url: string): Promise<void> {
  const [command, ...values] = OPENERS[process.platform] ?? ['xdg-open']
  try {
    await handOver(command, [...values, url])
  } catch {
    await handOver(browserFind(), [...rootSwitchesGet(), url])
  }
}

/** Waits only until the program took the address. No shell ever reads it. */
function handOver(command: string, values: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const opener = spawn(command, values, { stdio: 'ignore', detached: true })
    // Some openers stay as long as the browser they started.
    const timer = setTimeout(resolve, 2000)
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
