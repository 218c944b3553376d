// What Windows tells about running programs. Null is "unknown": Windows does not answer, or this is another system.
import { execFile } from 'node:child_process'
import { parse, resolve } from 'node:path'
import { promisify } from 'node:util'
import { isPathBelow } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import { powerShellAsk } from '../../system/powerShellAsk'

const run = promisify(execFile)

const isProcessId = (pid: number | undefined): pid is number => Number(pid) > 0
const linesOf = (answer: string) => answer.split(/\r?\n/).filter(Boolean)

async function ask(command: string): Promise<string[] | null> {
  if (process.platform !== 'win32') return null
  try {
    return linesOf(await powerShellAsk(command))
  } catch {
    return null
  }
}

/** Whether one of the processes has a main window. */
export async function processHasMainWindowWindows(...pids: (number | undefined)[]): Promise<boolean | null> {
  const ids = pids.filter(isProcessId).join()
  const handles = ids ? await ask(`(Get-Process -Id ${ids} -ErrorAction SilentlyContinue).MainWindowHandle`) : null
  return handles?.some((handle) => Number(handle) > 0) ?? null
}

const FILE_TIME_OF_1970_MS = 11_644_473_600_000
/** The file time of Windows: steps of 100 ns since 1601, more than a number holds exactly. */
const startedSince = (timeMs: number) =>
  `Where-Object { $_.CreationDate -ge [DateTime]::FromFileTime(${Math.floor(timeMs) + FILE_TIME_OF_1970_MS}0000) }`

/**
 * The processes that these have started. Windows remembers a process's parent by its id only and uses ids again, so older
 * processes can seem to be children, too: `sinceMs` leaves them out.
 */
export async function processChildPidsWindows(pids: number[], sinceMs: number): Promise<number[] | null> {
  if (!pids.length) return []
  const filter = pids.map((pid) => `ParentProcessId=${pid}`).join(' OR ')
  const query = `Get-CimInstance Win32_Process -Filter "${filter}" | ${startedSince(sinceMs)}`
  const children = await ask(`${query} | ForEach-Object { $_.ProcessId }`)
  return children?.map(Number).filter(isProcessId) ?? null
}

/** The processes whose program lies below the folder. */
export async function processPidsBelowWindows(folder: string, sinceMs: number): Promise<number[] | null> {
  const system = process.env.SystemRoot || 'C:\\Windows'
  // Other programs lie there, too, and PowerShell itself.
  const isShared = resolve(folder) === parse(resolve(folder)).root || isPathBelow(folder, system)
  if (isShared || resolve(folder) === resolve(system) || isPathBelow(system, folder)) return []
  const query = `Get-CimInstance Win32_Process | ${startedSince(sinceMs)}`
  const programs = await ask(`${query} | ForEach-Object { "$($_.ProcessId) $($_.ExecutablePath)" }`)
  if (!programs) return null
  const entries = programs.map((line) => [Number.parseInt(line, 10), line.replace(/^\d+ ?/, '')] as const)
  return entries.filter(([pid, path]) => isProcessId(pid) && path && isPathBelow(folder, path)).map(([pid]) => pid)
}

/**
 * The file name of the program that the process runs. Windows tells it without PowerShell, which an administrator can
 * restrict, and also for programs that run with more rights than this one.
 */
export async function processProgramWindows(pid: number): Promise<string | null> {
  if (process.platform !== 'win32' || !isProcessId(pid)) return null
  try {
    const { stdout } = await run('tasklist', ['/FI', `PID eq ${pid}`, '/FO', 'CSV', '/NH'], { windowsHide: true })
    // Where there is no such process, it prints a sentence.
    return /^"([^"]+)"/.exec(stdout.trim())?.[1] ?? null
  } catch (error) {
    loggerGet().warn(`Windows does not tell the program of pid=${pid}: ${(error as Error).message}`)
    return null
  }
}

export async function killProcessTreeWindows(pid: number | undefined): Promise<boolean> {
  if (process.platform !== 'win32' || !isProcessId(pid)) return false
  try {
    await run('taskkill', ['/PID', String(pid), '/T', '/F'], { windowsHide: true })
    return true
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException
    if (typeof code === 'string') loggerGet().warn(`Failed to start taskkill for pid=${pid}: ${message}`)
    return false
  }
}
