import { lstatSync, realpathSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'

/** False for a symbolic link whose target is missing, as scans list it, and for a path that may not be read. */
export function pathIsGone(path: string): boolean {
  try {
    lstatSync(path)
    return false
  } catch (error) {
    return isMissing(error)
  }
}

export const isMissing = (error: unknown) => ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')

/**
 * Windows and macOS find a file under its name in any letter case. Answers the path with the name that it really has, or
 * null when that is no other. Only the file's own name counts: the folders of a library may be stored in another case.
 */
export function renamedPathGet(path: string): string | null {
  if (process.platform === 'linux') return null
  try {
    // A link leads to another file, whose name says nothing.
    if (lstatSync(path).isSymbolicLink()) return null
    const [name, nameNow] = [basename(path), basename(realpathSync.native(path))]
    const isRenamed = name !== nameNow && name.toLowerCase() === nameNow.toLowerCase()
    return isRenamed ? join(dirname(path), nameNow) : null
  } catch {
    return null // It is gone, or may not be read.
  }
}
