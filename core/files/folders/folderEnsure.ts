import { mkdir, rmdir } from 'node:fs/promises'
import { dirname, resolve } from 'node:path'

/** Creates the folder with those above it. Returns how to take away again those that are new and still empty. */
export async function folderEnsure(path: string): Promise<() => Promise<void>> {
  const firstCreated = await mkdir(path, { recursive: true })
  return async () => {
    if (!firstCreated) return
    try {
      for (let folder = resolve(path); folder.length >= resolve(firstCreated).length; folder = dirname(folder))
        await rmdir(folder)
    } catch {} // The folder is no longer empty.
  }
}
