// Tells whether the library folder of a missing file is there now, and the disk on which the file was last seen.
import { readdirSync, statSync } from 'node:fs'
import { dirname, resolve, sep } from 'node:path'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { UserFile, UserFolder } from '../../common/records'
import type { DiskIdGet } from './diskIdReader'
import { nearestFolderFinder } from './nearestFolderFinder'
import { pathIsGone } from './pathIsGone'
import type { SeenDisks } from './seenDisks'

/**
 * The operating system creates a folder in these for each disk that is plugged in, and removes it when the disk is
 * unplugged.
 */
const AUTOMATIC_MOUNT_PARENTS = /^(?:\/media(?:\/[^/]+)?|\/mnt|\/Volumes)$/

type File = Pick<UserFile, 'folderId' | 'path'>

interface FilePlacesParts {
  folders: readonly Pick<UserFolder, 'id' | 'path'>[]
  seenDisks: SeenDisks
  diskIdGet: DiskIdGet
  /** Mount points of disks that are not mounted now. */
  mountPointsAway: readonly string[]
  /** The program's own data folder. Its disk is always plugged in. */
  programFolder: string
}

export class FilePlaces {
  private readonly libraryFolders: Map<UserFolder['id'], string>
  private readonly programDisk: string
  private readonly knownDisks: Set<string>
  private readonly seenFolderDisks = new Map<string, string | null>()
  private readonly nearestFolderGet = nearestFolderFinder()

  constructor(private readonly parts: FilePlacesParts) {
    this.libraryFolders = new Map(parts.folders.map(({ id, path }) => [id, resolve(path)]))
    this.programDisk = parts.diskIdGet(this.nearestFolderGet(parts.programFolder))
    this.knownDisks = new Set([this.programDisk, ...parts.seenDisks.values()])
  }

  /** Notes on which disk each of these existing files lies. */
  filesRemember(files: readonly File[]) {
    const { seenDisks, diskIdGet } = this.parts
    for (const { path } of files) {
      const folder = dirname(path)
      let disk = this.seenFolderDisks.get(folder)
      if (disk === undefined) {
        // When a disk is unplugged, its empty mount point lies on another disk.
        disk = pathIsGone(path) ? null : diskIdGet(folder)
        this.seenFolderDisks.set(folder, disk)
      }
      if (!disk) continue
      seenDisks.set(path, disk)
      this.knownDisks.add(disk)
    }
  }

  isThere({ folderId, path }: File): boolean {
    // Steam keeps a game in steamapps/common of one of its libraries.
    const libraryFolder = folderId === STEAM_FOLDER_ID ? dirname(dirname(path)) : this.libraryFolders.get(folderId)
    const nearest = this.nearestFolderGet(dirname(path))
    if (!libraryFolder || !isWithin(nearest, libraryFolder)) return false
    const disk = this.parts.diskIdGet(nearest)
    const seenOn = this.parts.seenDisks.get(path)
    if (seenOn !== undefined) return disk === seenOn
    // The file's disk was never noted, as its record came from the service.
    const isOfUnpluggedDisk =
      (AUTOMATIC_MOUNT_PARENTS.test(nearest) && disk === this.programDisk) ||
      this.parts.mountPointsAway.some((folder) => isWithin(path, folder)) ||
      isEmptyMountPoint(nearest)
    return this.knownDisks.has(disk) && !isOfUnpluggedDisk
  }
}

const isWithin = (path: string, folder: string) =>
  path === folder || path.startsWith(folder.endsWith(sep) ? folder : folder + sep)

/**
 * An unplugged disk leaves an empty mount point. A folder that was changed since its creation is none: the player has
 * emptied it.
 */
function isEmptyMountPoint(folder: string): boolean {
  try {
    if (readdirSync(folder).length) return false
    const { birthtimeMs, mtimeMs } = statSync(folder)
    // File systems without a creation time answer 0.
    return birthtimeMs === 0 || mtimeMs <= birthtimeMs
  } catch {
    return true
  }
}
