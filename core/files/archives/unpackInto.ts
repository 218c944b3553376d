import { copyFile, mkdir, mkdtemp, readdir, realpath, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'

/**
 * Lets an archive be unpacked into a folder of its own first. What lies in the real one, such as the player's last
 * save, gives way only once the whole archive has proved sound. Links are left out: they hold no data, and later files
 * could be written through them.
 */
export async function unpackInto(folder: string, unpack: (emptyFolder: string) => Promise<void>): Promise<void> {
  await mkdir(folder, { recursive: true })
  const emptyFolder = await mkdtemp(join(folder, '.unpacking-'))
  try {
    await unpack(emptyFolder)
    await contentMove(emptyFolder, folder)
  } finally {
    await rm(emptyFolder, { recursive: true, force: true })
  }
}

async function contentMove(from: string, to: string) {
  for (const entry of await readdir(from, { withFileTypes: true })) {
    const source = join(from, entry.name)
    const target = join(to, entry.name)
    if (entry.isDirectory()) {
      await mkdir(target, { recursive: true })
      await contentMove(source, target)
    } else if (entry.isFile()) {
      // The target may be a symbolic link that the player has made: the file behind it is replaced.
      await fileMove(source, await realpath(target).catch(() => target))
    }
  }
}

async function fileMove(source: string, target: string) {
  try {
    await rename(source, target)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error
    // A linked folder can lie on another disk, and `rename` does not move files between disks.
    const partial = `${target}.part`
    await copyFile(source, partial)
    await rename(partial, target)
  }
}
