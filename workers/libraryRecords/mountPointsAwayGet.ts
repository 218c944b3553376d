import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { octalsRead } from './diskIdReader'

/** Linux lists in the first where disks belong, and in the second which of them are there. */
export const MOUNT_TABLES = { wanted: '/etc/fstab', mounted: '/proc/self/mounts' }

/** The folders in which a disk belongs that is away. Other systems have no such folders, and no such tables. */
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
