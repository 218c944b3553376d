import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import type { DiskDrive } from '../../../common/channel/fileSystem'
import { loggerGet } from '../../system/LoggerApi'
import { pathExists } from '../folders/folderChecks'

// Floppy disk drives, A and B, come last.
const LETTERS = [...'CDEFGHIJKLMNOPQRSTUVWXYZAB']
const LABELS_COMMAND =
  'Get-CimInstance Win32_LogicalDisk | Select-Object DeviceID, VolumeName | ConvertTo-Json -Compress'
const NETWORK_COMMAND =
  'Get-PSDrive -PSProvider FileSystem | Where-Object {$_.DisplayRoot} | Select-Object Name, DisplayRoot | ConvertTo-Json -Depth 1'
const COMMAND_LIMIT_MS = 3000
const FALLBACK: DiskDrive[] = [{ letter: 'C:', label: '' }]

/** Tests replace these calls to Windows. */
export interface WindowsCommands {
  folderExists(path: string): Promise<boolean>
  powerShellRun(command: string): Promise<string>
}

const thisComputer: WindowsCommands = {
  folderExists: pathExists,
  async powerShellRun(command) {
    const options = { timeout: COMMAND_LIMIT_MS, windowsHide: true }
    const { stdout } = await promisify(execFile)('powershell.exe', ['-NoProfile', '-NonInteractive', command], options)
    return stdout
  },
}

export async function windowsDrivesGet(commands = thisComputer): Promise<DiskDrive[]> {
  try {
    const lists = await Promise.all([
      windowsLocalDrivesFsAccess(commands).then((drives) => windowsDrivesEnrichLabels(drives, commands)),
      windowsNetworkDrivesGet(commands),
    ])
    const drives = lists.flat()
    return drives.filter(({ letter }, index) => drives.findIndex((drive) => drive.letter === letter) === index)
  } catch (error) {
    loggerGet().error(`Error in Windows drive detection: ${error}`)
    return FALLBACK
  }
}

async function windowsLocalDrivesFsAccess({ folderExists }: WindowsCommands): Promise<DiskDrive[]> {
  const found = await Promise.all(LETTERS.map((letter) => folderExists(`${letter}:\\`)))
  const drives = LETTERS.filter((_, index) => found[index]).map((letter) => ({ letter: `${letter}:`, label: '' }))
  if (drives.length) return drives
  loggerGet().warn('fs.access returned no drives - falling back to C:')
  return FALLBACK
}

async function windowsDrivesEnrichLabels(
  drives: DiskDrive[],
  { powerShellRun }: WindowsCommands,
): Promise<DiskDrive[]> {
  try {
    const output = await powerShellRun(LABELS_COMMAND)
    if (!output.trim()) {
      loggerGet().warn('No drive labels returned from PowerShell (empty output)')
      return drives
    }
    const disks = _parseJsonOutput<{ DeviceID: string; VolumeName: string | null }>(output)
    return drives.map(({ letter, label }) => {
      const disk = disks.find(({ DeviceID }) => DeviceID === letter)
      return { letter, label: disk?.VolumeName || label }
    })
  } catch (error) {
    loggerGet().warn(`Failed to enrich drive labels (non-critical): ${(error as Error).message}`)
    return drives
  }
}

async function windowsNetworkDrivesGet({ powerShellRun }: WindowsCommands): Promise<DiskDrive[]> {
  try {
    const drives = _parseJsonOutput<{ Name: string; DisplayRoot: string | null }>(await powerShellRun(NETWORK_COMMAND))
    return drives.map(({ Name, DisplayRoot }) => ({ letter: `${Name}:`, label: DisplayRoot || '' }))
  } catch (error) {
    loggerGet().info(`Network drives detection failed (non-critical): ${(error as Error).message}`)
    return []
  }
}

/** PowerShell writes a list with one element as that element alone. */
function _parseJsonOutput<Item>(output: string): Item[] {
  if (!output.trim()) throw new Error('Empty output from command')
  try {
    const parsed = JSON.parse(output) as Item | Item[]
    return Array.isArray(parsed) ? parsed : [parsed]
  } catch (error) {
    loggerGet().error(`Error parsing JSON output: ${error}`)
    throw error
  }
}
