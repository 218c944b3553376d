import { isAbsolute, relative, resolve, sep } from 'node:path'

/** Whether the path lies below the folder. The folder itself does not. */
export function isPathBelow(folder: string, path: string): boolean {
  const way = relative(resolve(folder), resolve(path))
  return way !== '' && way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way)
}

/** Where a name from outside leads in the folder, or null when it would lead out of it. It may name subfolders. */
export function pathInside(folder: string, name: string): string | null {
  const path = resolve(folder, name)
  return isPathBelow(folder, path) ? path : null
}
