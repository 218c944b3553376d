import { spawn } from 'node:child_process'

const OPENERS: Partial<Record<NodeJS.Platform, [command: string, ...values: string[]]>> = {
  darwin: ['open'],
  win32: ['rundll32', 'url.dll,FileProtocolHandler'],
}

/** Hands the address to the system and waits only until that took it. No shell ever reads it. */
export function externalOpen(url: string): Promise<void> {
  const [command, ...values] = OPENERS[process.platform] ?? ['xdg-open']
  return new Promise((resolve, reject) => {
    const opener = spawn(command, [...values, url], { stdio: 'ignore', detached: true })
    // Some openers stay as long as the browser they started.
    const timer = setTimeout(resolve, 2000)
    opener.once('error', (error) => {
      clearTimeout(timer)
      reject(error)
    })
    opener.once('exit', (code) => {
      clearTimeout(timer)
      if (code) reject(new Error(`The system could not open ${url}.`))
      else resolve()
    })
    opener.unref()
  })
}
