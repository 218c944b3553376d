// The Steam client starts the game itself, so its process has to be found among all others. Only the game counts: the
// client runs before and after it.
import { execFile } from 'node:child_process'
import { readdir, readFile } from 'node:fs/promises'
import { promisify } from 'node:util'
import type { UserFile } from '../../../common/records'
import { loggerGet } from '../../system/LoggerApi'

const run = promisify(execFile)

const checks: Partial<Record<NodeJS.Platform, (appId: string, file: UserFile) => Promise<boolean>>> = {
  /** The client tells which game runs; 0 is none. */
  async win32(appId) {
    const values = ['query', 'HKEY_CURRENT_USER\\Software\\Valve\\Steam', '/v', 'RunningAppID']
    const { stdout } = await run('reg', values, { windowsHide: true })
    const found = /RunningAppID\s+REG_DWORD\s+0x([0-9a-f]+)/i.exec(stdout)
    return Boolean(found) && Number.parseInt(found![1]!, 16) === Number(appId)
  },
  /** The client starts every game below a process that names its id. */
  async linux(appId) {
    for (const pid of await readdir('/proc')) {
      if (!/^\d+$/.test(pid)) continue
      // A process may end while the list is read.
      const command = await readFile(`/proc/${pid}/cmdline`, 'utf8').catch(() => '')
      if (command.split('\0').includes(`AppId=${appId}`)) return true
    }
    return false
  },
  async darwin(_appId, { path }) {
    if (path.startsWith('steam:')) return false
    const { stdout } = await run('ps', ['-axo', 'command='], { maxBuffer: 16 * 1024 * 1024 })
    return stdout.split('\n').some((command) => command.includes(`${path}/`))
  },
}

/** Null when the list of processes could not be read this time. */
export async function steamGameIsRunning(appId: string, file: UserFile): Promise<boolean | null> {
  try {
    return (await checks[process.platform]?.(appId, file)) ?? false
  } catch (error) {
    loggerGet().error(`[Steam] Error polling: ${(error as Error).message}`)
    return null
  }
}
