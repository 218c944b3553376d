import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { NO_CONSOLE_OPTION } from '../system/launchOptions'

/**
 * When the option asks for it, starts the program once more, without a console, and answers true: this process, with its
 * window, is no longer needed.
 */
export async function consoleLeave(): Promise<boolean> {
  if (!process.argv.includes(NO_CONSOLE_OPTION)) return false
  const values = process.argv.slice(1).filter((value) => value !== NO_CONSOLE_OPTION)
  const program = spawn(process.execPath, values, { detached: true, stdio: 'ignore' })
  try {
    await once(program, 'spawn')
  } catch {
    return false // A program with a console window is better than none.
  }
  program.unref()
  return true
}
