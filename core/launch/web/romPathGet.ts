import { isAbsolute, relative, sep } from 'node:path'

/** As the page wants paths, on every system. */
export const slashed = (path: string) => path.replaceAll(sep, '/')

/** The file's way from its folder. Null when it does not lie in it. */
export function romPathGet(folderPath: string, path: string): string | null {
  const way = folderPath && path ? relative(folderPath, path) : ''
  return !way || way === '..' || way.startsWith(`..${sep}`) || isAbsolute(way) ? null : slashed(way)
}
