import { spawn } from 'node:child_process'
import { rootSwitchesGet } from './browser/BrowserProcess'
import { browserFind } from './browser/browserFind'

const OPENERS: Partial<Record<NodeJS.Platform, [command: string, ...values: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
}

/**
 * Opens the URL with the program that the system has for it. A web page opens at least in the browser that draws the
 * program's window.
 */
export async function externalOpen(url: string): Promise<void> {
  const [command, ...values] = OPENERS[process.platform] ?? ['xdg-open']
  try {
    await handOver(command, [...values, url])
  } catch (error) {
    if (!/^https?:/i.test(url)) throw error
    await handOver(browserFind(), [...rootSwitchesGet(), url])
  }
}

/** Settles when the command has ended. It is started without a shell, so the URL cannot run anything. */
function handOver(command: string, values: string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const opener = spawn(command, values, { stdio: 'ignore', detached: true })
    // Some commands run for as long as the browser that they opened.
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
