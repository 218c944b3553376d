// Runs of the 7-Zip program, which comes as a package with one program for each system and processor.
import { spawn } from 'node:child_process'
import { accessSync, chmodSync, constants } from 'node:fs'
import { loggerGet } from '../../system/LoggerApi'
import { parseListOutput7z, type SevenZipEntry } from './parseListOutput7z'

/** Called once. `entries` is given only for the command `l`, which lists an archive. */
export type SevenZipCallback = (error: Error | null, entries?: SevenZipEntry[]) => void

interface SevenZipWatch {
  /** Worker jobs pass the logger of their own thread. */
  errorLog?(text: string): void
  onOutput?(text: string): void
}

export function run7z(
  program: string,
  values: string[],
  callback: SevenZipCallback,
  { errorLog = (text) => loggerGet().error(text), onOutput }: SevenZipWatch = {},
) {
  let isSettled = false
  const settle: SevenZipCallback = (error, entries) => {
    if (isSettled) return
    isSettled = true
    callback(error, entries)
  }
  try {
    executablePermissionEnsure(program)
    const child = spawn(program, values, {
      windowsHide: true,
      stdio: ['ignore', 'pipe', 'pipe'],
      env: environmentGet(),
    })
    let output = ''
    for (const stream of [child.stdout, child.stderr])
      stream.setEncoding('utf8').on('data', (text: string) => {
        output += text
        onOutput?.(text)
      })
    child.once('error', (error) => {
      errorLog(`Child process error: ${error.message}`)
      settle(error, [])
    })
    // The event `exit` can come before all output has arrived, `close` cannot.
    child.once('close', (code, signal) => {
      if (code === 0) settle(null, values[0] === 'l' ? parseListOutput7z(output) : undefined)
      else if (code === null) settle(new Error(`7-zip process closed with code ${signal}\n${output}`))
      else settle(new Error(`7-zip exited with code ${code}\n${output}`))
    })
  } catch (error) {
    errorLog(`Error running 7-zip: ${(error as Error).message}`)
    settle(error as Error)
  }
}

/** On Linux, 7-Zip spoils the names of files such as "Pokémon.srm" unless the language settings ask for UTF-8. */
const environmentGet = () => ({ ...process.env, ...(process.platform === 'linux' && { LC_ALL: 'C.UTF-8' }) })

/** The program's file can lack its permission to run when npm installs it. */
function executablePermissionEnsure(program: string) {
  try {
    accessSync(program, constants.X_OK)
  } catch {
    chmodSync(program, 0o755)
  }
}
