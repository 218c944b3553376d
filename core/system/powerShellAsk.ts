import { execFile } from 'node:child_process'
import { promisify } from 'node:util'

const QUERY_LIMIT_MS = 5000
// Otherwise, letters that the console's old code page lacks come as "?".
const UTF8 = '[Console]::OutputEncoding = New-Object Text.UTF8Encoding $false; '

/** What a command of Windows PowerShell prints. The rejection has `killed` when there was no answer in time. */
export async function powerShellAsk(command: string): Promise<string> {
  const values = ['-NoProfile', '-NonInteractive', '-WindowStyle', 'Hidden', '-Command', UTF8 + command]
  const { stdout } = await promisify(execFile)('powershell.exe', values, { windowsHide: true, timeout: QUERY_LIMIT_MS })
  return stdout.trim()
}
