import type { IpcFlags } from '../../../common/channel/Ipc'

// A folder, and the root folder of its drive, above which the folder browser does not go.
export interface FolderLocation {
  path: string
  root: string
}

/** Windows names drives by letter, Linux by the folder they are mounted at, macOS by the volume's name. */
export function driveRoot(letter: string, platform: IpcFlags['platform']): string {
  return platform === 'darwin' ? `/Volumes/${letter}` : letter
}

export function folderLocationGet(path: string, platform: IpcFlags['platform']): FolderLocation {
  return { path, root: platform === 'win32' ? path.slice(0, 2) : '/' }
}

/** Null for the root folder of a drive. */
export function parentLocationGet({ path, root }: FolderLocation): FolderLocation | null {
  if (path.length <= root.length) return null
  const above = path.slice(0, Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')))
  return { path: above.length > root.length ? above : root, root }
}
