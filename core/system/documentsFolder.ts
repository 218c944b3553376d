import { execFile } from 'node:child_process'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { loggerGet } from './LoggerApi'
import { powerShellAsk } from './powerShellAsk'

let folder: string | null = null
let reading: Promise<void> | null = null

/** On Windows, OneDrive or the player may have moved it: `documentsFolderRead` has to be awaited once before. */
export const documentsFolderGet = (): string => folder ?? join(homedir(), 'Documents')

/** All who ask at the same time wait for one answer. After a failure, the next one asks Windows again. */
export async function documentsFolderRead(): Promise<void> {
  if (process.platform !== 'win32' || folder) return
  reading ??= windowsAsk().finally(() => {
    reading = null
  })
  await reading
}

async function windowsAsk() {
  try {
    folder = (await powerShellAsk("[Environment]::GetFolderPath('MyDocuments')").catch(registryAsk)) || null
  } catch (error) {
    loggerGet().warn(`Windows does not tell where Documents is: ${(error as Error).message}`)
  }
}

const FOLDERS_KEY = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders'

/** For computers on which PowerShell is restricted or late. */
async function registryAsk(failure: Error): Promise<string> {
  const { stdout } = await promisify(execFile)('reg', ['query', FOLDERS_KEY, '/v', 'Personal'], { windowsHide: true })
  const path = /\sPersonal\s+REG_\w+\s+(.*\S)/.exec(stdout)?.[1] ?? ''
  // `reg` prints in the console's old code page, which lacks many letters. Names in variables come whole.
  if (!/^[ -~]+$/.test(path) || path.includes('?')) throw failure
  return path.replace(/%([^%]+)%/g, (text, name) => process.env[name] ?? text)
}
