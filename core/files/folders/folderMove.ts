import { relative, sep } from 'node:path'

/** Answers where a path lies now that its folder has moved, and null for one that did not lie in it. */
export type FolderMove = (path: string) => string | null

/** Both folders are absolute, without a slash at their end. What follows keeps its slashes: on Windows, notes have both kinds. */
export const folderMoveCreate =
  (from: string, to: string): FolderMove =>
  (path) => {
    const rest = path.slice(from.length)
    const isBelow = rest === '' || rest.startsWith('/') || rest.startsWith(sep)
    return isBelow && relative(from, path.slice(0, from.length)) === '' ? to + rest : null
  }
