import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { cpus } from 'node:os'
import { loggerGet } from './LoggerApi'

const COMMAND_LIMIT_MS = 2000

const run = (command: string, ...values: string[]) =>
  execFileSync(command, values, { encoding: 'utf8', timeout: COMMAND_LIMIT_MS, windowsHide: true, stdio: 'pipe' })

/** The id that each system has for the computer. Windows and macOS tell it in a line of a command's answer. */
const ids: Partial<Record<NodeJS.Platform, () => string | undefined>> = {
  linux: () => readFileSync('/etc/machine-id', 'utf8').trim(),
  win32: () =>
    /MachineGuid\s+REG_SZ\s+(\S+)/.exec(
      run('reg', 'query', 'HKLM\\SOFTWARE\\Microsoft\\Cryptography', '/v', 'MachineGuid', '/reg:64'),
    )?.[1],
  darwin: () => /"IOPlatformUUID" = "([^"]+)"/.exec(run('ioreg', '-rd1', '-c', 'IOPlatformExpertDevice'))?.[1],
}

/**
 * Tells this computer from others; empty where nothing does. A copy of a whole disk brings the system's id to another
 * computer, but hardly to the same processor.
 */
export function machineIdGet(): string {
  try {
    const id = ids[process.platform]?.()
    return id ? `${id} ${cpus()[0]?.model}` : ''
  } catch (error) {
    loggerGet().warn(`This computer has no id that could be read: ${(error as Error).message}`)
    return ''
  }
}
