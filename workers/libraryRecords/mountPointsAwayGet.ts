import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { octalsRead } from './diskIdReader'

/** `wanted` lists where Linux mounts which disks, `mounted` what is mounted now. */
export const MOUNT_TABLES = { wanted: '/etc/fstab', mounted: '/proc/self/mounts' }

/** The folders in which `/etc/fstab` mounts a disk that is not mounted now. Other systems have no such table. */
export function mountPointsAwayGet(tables: typeof MOUNT_TABLES): string[] {
  const mounted = new Set(mountPointsRead(tables.mounted))
  return mountPointsRead(tables.wanted).filter((path) => !mounted.has(path))
}

/** A line holds the device and the folder. */
function mountPointsRead(table: string): string[] {
  try {
    const lines = readFileSync(table, 'utf8').split('\n')
    return lines.flatMap((line) => {
      const path = /^\s*[^\s#]\S*\s+(\/\S*)/.exec(line)?.[1]
      return path ? resolve(octalsRead(path)) : []
    })
  } catch {
    return []
  }
}
