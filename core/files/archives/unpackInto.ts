import { copyFile, lstat, mkdir, mkdtemp, readdir, readlink, realpath } from 'node:fs/promises'
import { dirname, join, resolve } from 'node:path'
import { folderEnsure } from '../folders/folderEnsure'
import { pathBeside } from '../folders/pathBeside'
import { isPathBelow } from '../folders/pathInside'
import { pathRemove, pathRename } from '../heldPaths'

interface MoveOptions {
  /** Files that are there already stay as they are. */
  keepsExisting?: boolean
  /**
   * Links within the content come along: programs of macOS are made of them. Everywhere else they are left out, as they
   * hold no data, and later files could be written through them.
   */
  withLinks?: boolean
}

/**
 * Unpacks an archive into an empty folder first. Files in the real one, such as the player's last save, are replaced
 * only once the whole archive has proved sound.
 */
export async function unpackInto(
  folder: string,
  unpack: (emptyFolder: string) => Promise<void>,
  options?: MoveOptions,
): Promise<void> {
  const folderUndo = await folderEnsure(folder)
  const emptyFolder = await mkdtemp(join(folder, '.unpacking-'))
  try {
    await unpack(emptyFolder)
    await contentMove(emptyFolder, folder, options)
  } finally {
    await pathRemove(emptyFolder, { recursive: true, force: true })
    await folderUndo()
  }
}

/** Moves all that lies in one folder into another, whose files of the same names it replaces. */
export async function contentMove(from: string, to: string, options: MoveOptions = {}): Promise<void> {
  const { keepsExisting, withLinks } = options
  const linksInside = async (path: string) => isPathBelow(from, resolve(dirname(path), await readlink(path)))
  const folderMove = async (source: string, target: string) => {
    for (const entry of await readdir(source, { withFileTypes: true })) {
      const [path, newPath] = [join(source, entry.name), join(target, entry.name)]
      if (entry.isDirectory()) {
        await mkdir(newPath, { recursive: true })
        await folderMove(path, newPath)
        continue
      }
      if (keepsExisting && (await lstat(newPath).catch(() => null))) continue
      // The target may be a symbolic link that the player has made: the file behind it is replaced.
      if (entry.isFile()) await fileMove(path, await realpath(newPath).catch(() => newPath))
      else if (withLinks && entry.isSymbolicLink() && (await linksInside(path))) await pathRename(path, newPath)
    }
  }
  await folderMove(from, to)
}

async function fileMove(source: string, target: string) {
  try {
    await pathRename(source, target)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    // A linked folder can lie on another disk, and `rename` does not move files between disks.
    const partial = pathBeside(target, '.part')
    await copyFile(source, partial)
    await pathRename(partial, target)
  }
}
