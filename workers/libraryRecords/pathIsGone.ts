import { lstatSync } from 'node:fs'

/** A link whose target is away is still there, as it is for the scan. So is what may not be looked at. */
export function pathIsGone(path: string): boolean {
  try {
    lstatSync(path)
    return false
  } catch (error) {
    return isMissing(error)
  }
}

export const isMissing = (error: unknown) => ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')
