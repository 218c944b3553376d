import { isAbsolute, relative, sep } from 'node:path'

/** The page gets paths with forward slashes, also from Windows. */
export const slashed = (path: string) => path.replaceAll(sep, '/')

/** The file's path relative to the folder. Null for a file outside of it. */
export function romPathGet(folderPath: string, path: string): string | null {
  const way = folderPath && path ? relative(folderPath, path) : ''
  return !way || way === '..' || way.startsWith(`..${sep}`) || isAbsolute(way) ? null : slashed(way)
}
