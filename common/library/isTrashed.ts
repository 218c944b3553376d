/** Where Linux, macOS, Windows and network drives keep deleted files until the trash is emptied. */
const TRASH_FOLDERS = /[/\\](\.Trash(es|-\d+)?|\.local[/\\]share[/\\]Trash|\$RECYCLE\.BIN|[#@.]recycle)(?=[/\\]|$)/gi

/** Whether a path below this folder is the trash or lies in it. The folder itself was chosen, whatever its name. */
export const isTrashed = (path: string, folder: string): boolean =>
  [...path.matchAll(TRASH_FOLDERS)].some(({ index, 0: name }) => index + name.length > folder.length)
