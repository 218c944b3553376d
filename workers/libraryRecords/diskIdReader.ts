// Tells disks apart by the id that a file system gets when it is made. A device number would not do: the next disk that
// is plugged in may have the same, and after a restart the same disk may have another.
import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, readlinkSync, realpathSync, statSync } from 'node:fs'
import { join, resolve } from 'node:path'

const UUID_LINKS = '/dev/disk/by-uuid'
const COMMAND_LIMIT_MS = 3000

/**
 * The id of the disk on which something lies; empty when that cannot be told. It stays the same when the disk is
 * unplugged and comes back.
 */
export type DiskIdGet = (path: string) => string

/** Sees the disks as they are mounted now. */
export function diskIdReaderCreate(): DiskIdGet {
  const diskIdGet = diskIdReaderFor(process.platform)
  return (path) => {
    try {
      return diskIdGet(path)
    } catch {
      // The disk was unplugged just now.
      return ''
    }
  }
}

function diskIdReaderFor(platform: NodeJS.Platform): DiskIdGet {
  if (platform === 'linux') return linuxDiskIdReader()
  if (platform === 'darwin') return macDiskIdReader()
  // On Windows, `dev` is the serial number of the volume.
  return (path) => String(statSync(path, { bigint: true }).dev)
}

export interface Mount {
  folder: string
  /** Where in its file system the folder lies: parts of one disk can be mounted in several places. */
  root: string
  source: string
}

function linuxDiskIdReader(): DiskIdGet {
  const mounts = mountsParse(readFileSync('/proc/self/mountinfo', 'utf8'))
  const ids = new Map<Mount, string>()
  return (path) => {
    const mount = mountOf(realpathSync(path), mounts)
    if (!mount) return ''
    const id = ids.get(mount) ?? mountIdGet(mount)
    ids.set(mount, id)
    return id
  }
}

export const mountsParse = (table: string): Mount[] =>
  table.split('\n').flatMap((line) => {
    const [place, device] = line.split(' - ')
    const [, , , root, folder] = place!.split(' ').map(octalsRead)
    const [, source] = (device ?? '').split(' ').map(octalsRead)
    return root && folder && source ? { folder, root, source } : []
  })

/** Tables of mounts write a blank as `\040`. */
export const octalsRead = (text: string) =>
  text.replace(/\\([0-7]{3})/g, (_, code) => String.fromCharCode(Number.parseInt(code, 8)))

/** The innermost mount that holds the path; of two at the same folder, the later one covers the other. */
export function mountOf(path: string, mounts: readonly Mount[]): Mount | undefined {
  let found: Mount | undefined
  for (const mount of mounts) {
    const isAround = mount.folder === '/' || path === mount.folder || path.startsWith(`${mount.folder}/`)
    if (isAround && mount.folder.length >= (found?.folder.length ?? 0)) found = mount
  }
  return found
}

function mountIdGet({ folder, root, source }: Mount): string {
  // A network share is known by its address, an encrypted folder by the folder that holds its data.
  const isAddress = source.includes(':') || (source.startsWith('/') && !source.startsWith('/dev/'))
  // Containers have no list of disk ids; there `stat` asks the file system for its id.
  const id = isAddress ? source : uuidGet(source) || commandRun('stat', ['-f', '-c', '%i', folder])
  return id && `${id} ${root}`
}

function uuidGet(source: string): string | undefined {
  try {
    const device = realpathSync(source)
    return readdirSync(UUID_LINKS).find((uuid) => resolve(UUID_LINKS, readlinkSync(join(UUID_LINKS, uuid))) === device)
  } catch {
    return undefined
  }
}

function macDiskIdReader(): DiskIdGet {
  const ids = new Map<number, string>()
  return (path) => {
    const device = statSync(path).dev
    const id = ids.get(device) ?? macDiskIdGet(path)
    ids.set(device, id)
    return id
  }
}

function macDiskIdGet(path: string): string {
  const source = deviceParse(commandRun('df', ['-P', path]))
  const uuid = source.startsWith('/dev/') && /Volume UUID:\s*(\S+)/.exec(commandRun('diskutil', ['info', source]))?.[1]
  return uuid || source
}

/** The device in the output of `df -P`, whose name may hold blanks. */
export const deviceParse = (table: string) => /^(.+?)(?:\s+-?\d+){3}\s+-?\d+%/m.exec(table)?.[1] ?? ''

function commandRun(command: string, values: string[]): string {
  try {
    return execFileSync(command, values, { encoding: 'utf8', timeout: COMMAND_LIMIT_MS, stdio: 'pipe' }).trim()
  } catch {
    return ''
  }
}
