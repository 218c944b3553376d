import { chmodSync, mkdirSync } from 'node:fs'

/** Other users of this computer read nothing in the folder: below it lie saves, settings and the sign-in. */
export function folderKeepPrivate(folder: string) {
  try {
    mkdirSync(folder, { recursive: true })
    chmodSync(folder, 0o700)
  } catch (error) {
    // The logger writes into this folder, and is not there yet. Some disks know no permissions.
    console.warn(`${folder} stays readable for others: ${(error as Error).message}`)
  }
}
