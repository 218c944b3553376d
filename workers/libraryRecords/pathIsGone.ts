import { lstatSync } from 'node:fs'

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
