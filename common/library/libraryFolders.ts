// Library folders may lie inside each other. Each file then belongs to the innermost folder around it.

/** The same for every way to write a folder: with a separator at its end and, on Windows, in small letters or large. */
export function folderKeyOf(path: string): string {
  const isWindows = /^(?:[a-z]:|\\\\)/i.test(path)
  const plain = isWindows ? path.toLowerCase().replaceAll('\\', '/') : path
  return plain.replace(/\/+$/, '')
}

/** Answers for each path the innermost folder around it. A folder is not around itself. */
export function innermostFolderFinder<Folder extends { path: string }>(folders: readonly Folder[]) {
  const keyed = folders.map((folder) => ({ folder, key: `${folderKeyOf(folder.path)}/` }))
  const innermostFirst = keyed.sort((one, other) => other.key.length - one.key.length)
  return (path: string): Folder | undefined => {
    const key = folderKeyOf(path)
    return innermostFirst.find((around) => key.startsWith(around.key))?.folder
  }
}
