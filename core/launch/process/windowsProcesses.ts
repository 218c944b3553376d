// What Windows tells about running programs. Elsewhere every answer is "nothing known".
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { loggerGet } from '../../system/LoggerApi'

const run = promisify(execFile)
const QUERY_LIMIT_MS = 5000

const isProcessId = (pid: number | undefined): pid is number => process.platform === 'win32' && Number(pid) > 0

export async function powerShellAsk(command: string): Promise<string> {
  const values = ['-NoProfile', '-NonInteractive', '-WindowStyle', 'Hidden', '-Command', command]
  const { stdout } = await run('powershell.exe', values, { windowsHide: true, timeout: QUERY_LIMIT_MS })
  return stdout.trim()
}

/** Null when Windows does not answer, and on other systems. */
export async function processHasMainWindowWindows(pid: number | undefined): Promise<boolean | null> {
  if (!isProcessId(pid)) return null
  try {
    const command = `(Get-Process -Id ${pid} -ErrorAction SilentlyContinue).MainWindowHandle`
    const answer = await powerShellAsk(command)
    if (!answer) return false
    return Number(answer) > 0 ? true : null
  } catch {
    return null
  }
}

export async function processChildPidsWindows(pid: number | undefined): Promise<number[]> {
  if (!isProcessId(pid)) return []
  try {
    const filter = `Get-CimInstance Win32_Process -Filter "ParentProcessId=${pid}"`
    const answer = await powerShellAsk(`${filter} | ForEach-Object { $_.ProcessId }`)
    return answer
      .split(/\r?\n/)
      .map(Number)
      .filter((child) => child > 0)
  } catch {
    return []
  }
}

/** The ids of a process's children, then of their children, and so on. */
export async function processDescendantPidsWindows(pid: number | undefined, maxDepth = 3): Promise<number[]> {
  const found: number[] = []
  let parents = isProcessId(pid) ? [pid] : []
  for (let depth = 0; depth < maxDepth && parents.length; depth++) {
    const children = (await Promise.all(parents.map(processChildPidsWindows))).flat()
    parents = children.filter((child) => child !== pid && !found.includes(child))
    found.push(...parents)
  }
  return found
}

export async function killProcessTreeWindows(pid: number | undefined): Promise<boolean> {
  if (!isProcessId(pid)) return false
  try {
    await run('taskkill', ['/PID', String(pid), '/T', '/F'], { windowsHide: true })
    return true
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException
    if (typeof code === 'string') loggerGet().warn(`Failed to start taskkill for pid=${pid}: ${message}`)
    return false
  }
}
