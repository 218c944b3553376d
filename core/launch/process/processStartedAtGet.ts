import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'
import { powerShellAsk } from '../../system/powerShellAsk'

const run = promisify(execFile)

const readers: Partial<Record<NodeJS.Platform, (pid: number) => Promise<string>>> = {
  /** Counted from the start of the system, which a clock that is set does not change. */
  async linux(pid) {
    const [bootId, stat] = await Promise.all([
      readFile('/proc/sys/kernel/random/boot_id', 'utf8'),
      readFile(`/proc/${pid}/stat`, 'utf8'),
    ])
    // The second field is the program's name, in brackets; it may hold anything.
    const [state, ...fields] = stat.slice(stat.lastIndexOf(')') + 2).split(' ')
    return state === 'Z' ? '' : `${bootId.trim()} ${fields[18]}`
  },
  async darwin(pid) {
    return (await run('ps', ['-o', 'lstart=', '-p', String(pid)])).stdout.trim()
  },
  win32: (pid) => powerShellAsk(`(Get-Process -Id ${pid}).StartTime.Ticks`),
}

/**
 * When the process began, in the system's own way of telling it. Null when there is no such process, and undefined when a
 * busy system gives no answer.
 */
export async function processStartedAtGet(pid: number): Promise<string | null | undefined> {
  if (!Number.isInteger(pid)) return null
  try {
    return (await readers[process.platform]?.(pid)) || null
  } catch (error) {
    // Every system answers with an error for a process that has ended.
    return (error as { killed?: boolean }).killed ? undefined : null
  }
}
