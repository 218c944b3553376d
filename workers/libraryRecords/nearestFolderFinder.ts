/*
 * Climbs from a folder to its parents until one exists, and remembers the answer for each folder
 * on the way.
 */
import { statSync } from 'node:fs'
import { dirname } from 'node:path'

/** Answers for each folder itself, or its nearest parent that exists. */
export function nearestFolderFinder() {
  const nearestFolders = new Map<string, string>()
  return function nearestFolderGet(folder: string): string {
    const known = nearestFolders.get(folder)
    if (known !== undefined) return known
    const parent = dirname(folder)
    // The parent of a root is the root itself, which ends the climb even where that root is
    // missing.
    const nearest = isFolder(folder) || parent === folder ? folder : nearestFolderGet(parent)
    nearestFolders.set(folder, nearest)
    return nearest
  }
}

function isFolder(path: string): boolean {
  try {
    return statSync(path).isDirectory()
  } catch {
    return false
  }
}
