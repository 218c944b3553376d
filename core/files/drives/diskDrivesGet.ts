import { exec } from 'node:child_process'
import { promisify } from 'node:util'
import type { DiskDrive } from '../../../common/channel/fileSystem'
import { loggerGet } from '../../system/LoggerApi'
import { windowsDrivesGet } from './windowsDrives'

const COMMAND_LIMIT_MS = 3000

export function diskDrivesGet(platform: NodeJS.Platform = process.platform): Promise<DiskDrive[]> {
  if (platform === 'win32') return windowsDrivesGet()
  if (platform === 'darwin') return macOSDrivesGet()
  if (platform === 'linux') return linuxDrivesGet()
  loggerGet().warn(`Unsupported platform: ${platform}`)
  return Promise.resolve([])
}

const macOSDrivesGet = () => drivesFromCommand('ls -la /Volumes', volumesParse, 'Error getting macOS volumes')

const linuxDrivesGet = () =>
  drivesFromCommand("lsblk -o NAME,MOUNTPOINT -n | grep -v '^loop'", mountsParse, 'Error getting Linux mounts')

/** Runs a fixed command in the shell. */
async function drivesFromCommand(command: string, parse: (output: string) => DiskDrive[], failure: string) {
  try {
    return parse((await promisify(exec)(command, { timeout: COMMAND_LIMIT_MS })).stdout)
  } catch (error) {
    loggerGet().error(`${failure}: ${error}`)
    return []
  }
}

/** The long list of a folder: eight columns, then the name, then what a link leads to, such as the system's own volume. */
export function volumesParse(output: string): DiskDrive[] {
  const names = output.split('\n').flatMap((line) => {
    const [, name = ''] = /^(?:\S+\s+){8}(\S.*)$/.exec(line.trim()) ?? []
    return line.startsWith('l') ? name.replace(/ -> .*$/, '') : name
  })
  return names.filter((name) => !['', '.', '..'].includes(name)).map((name) => ({ letter: name, label: name }))
}

/**
 * Devices with the folder where each is mounted, if it is; swap space is mounted nowhere. Lines down the left side tell
 * which device lies in which, and one that lies in several, as a mirrored disk does, is listed with each.
 */
export function mountsParse(output: string): DiskDrive[] {
  const drives = new Map<string, DiskDrive>()
  for (const line of output.split('\n')) {
    const [, label, letter] = /^(?:[│|]\s+)*(\S+)\s+(\/.*)$/.exec(line.trim()) ?? []
    if (letter && !drives.has(letter)) drives.set(letter, { letter, label })
  }
  return [...drives.values()]
}
