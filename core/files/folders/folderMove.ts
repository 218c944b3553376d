import { relative, sep } from 'node:path'

/** Answers where a path lies now that its folder has moved, and null for one that did not lie in it. */
export type FolderMove = (path: string) => string | null

/** Both folders are absolute. What follows them keeps its slashes: on Windows, notes have both kinds. */
export function folderMoveCreate(from: string, to: string): FolderMove {
  const [start, startNow] = [drivePlain(from), drivePlain(to)]
  return (path) => {
    const rest = path.slice(start.length)
    const isBelow = rest === '' || rest.startsWith('/') || rest.startsWith(sep)
    return isBelow && relative(from, path.slice(0, start.length) + sep) === '' ? startNow + rest : null
  }
}

/** Only the name of a whole drive ends with a slash. */
const drivePlain = (folder: string) => (folder.endsWith(sep) ? folder.slice(0, -1) : folder)
