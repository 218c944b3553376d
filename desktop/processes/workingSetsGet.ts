import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { promisify } from 'node:util'

/** The memory of each process in kilobytes (working set). */
export async function workingSetsGet(processIds: number[]): Promise<Map<number, number>> {
  if (process.platform !== 'linux') return systemAsk(processIds)
  const rows = await Promise.all(
    processIds.map(async (id): Promise<[number, number]> => {
      // The process may have ended meanwhile.
      const status = await readFile(`/proc/${id}/status`, 'utf8').catch(() => '')
      return [id, Number(/^VmRSS:\s+(\d+) kB$/m.exec(status)?.[1] ?? 0)]
    }),
  )
  return new Map(rows)
}

async function systemAsk(processIds: number[]): Promise<Map<number, number>> {
  const [command, ...values] =
    process.platform === 'win32'
      ? [
          'powershell',
          '-NoProfile',
          '-Command',
          // Without the brackets, PowerShell ends with an error when one of the processes has ended.
          `(Get-Process -Id ${processIds.join(',')} -ErrorAction SilentlyContinue) | ForEach-Object { "$($_.Id) $($_.WorkingSet64 / 1KB)" }`,
        ]
      : ['ps', '-o', 'pid=,rss=', '-p', processIds.join(',')]
  const { stdout } = await promisify(execFile)(command, values, { windowsHide: true })
  return new Map(
    stdout
      .trim()
      .split('\n')
      .map((line) => line.trim().split(/\s+/).map(Number) as [number, number]),
  )
}
