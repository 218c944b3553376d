import { ChildProcess, type SpawnOptions, spawn } from 'node:child_process'
import { basename } from 'node:path'

const NO_PROGRAM = 'it is no program for this computer.'
const START_FAILURES: Record<string, string | undefined> = {
  EACCES: 'it has no permission to run as a program.',
  ENOEXEC: NO_PROGRAM,
  // Windows has no error code of its own for this, and newer versions of Node.js have one.
  UNKNOWN: NO_PROGRAM,
  EFTYPE: NO_PROGRAM,
  // What Node.js answers on Windows when it shall run a batch file without its interpreter.
  EINVAL: 'it is a batch file and no program.',
}

/**
 * As `spawn`, which throws some failures and tells others by the event `error`. Here all of them are events, with a text
 * that the player can read.
 */
export function programSpawn(program: string, values: string[], options: SpawnOptions): ChildProcess {
  let child: ChildProcess
  try {
    child = spawn(program, values, options)
  } catch (error) {
    child = new ChildProcess()
    process.nextTick(() => child.emit('error', error))
  }
  // The first listener: those that follow get the error with its new text.
  child.on('error', (error: NodeJS.ErrnoException) => {
    const reason = START_FAILURES[error.code ?? ''] ?? error.message
    error.message = `${basename(program)} cannot be started: ${reason}`
  })
  return child
}
