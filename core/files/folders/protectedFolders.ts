// Folders that are no place for games, and that nobody means to delete: whole drives, and what the system keeps for
// itself.
import { homedir } from 'node:os'
import { dirname, isAbsolute, posix, relative, resolve, sep, win32 } from 'node:path'

const WINDOWS_NAMES = new Set([
  '$recycle.bin',
  'system volume information',
  '$windows.~bt',
  '$windows.~ws',
  'recovery',
  'config.msi',
  'windows',
  'program files',
  'program files (x86)',
  'programdata',
  'users',
  'perflogs',
])
const MACOS_FOLDERS = [
  '/system',
  '/library',
  '/private',
  '/bin',
  '/sbin',
  '/usr',
  '/etc',
  '/var',
  '/tmp',
  '/cores',
  '/opt',
  '/applications',
]
const MACOS_NAMES = new Set([
  '.trash',
  '.trashes',
  '.spotlight-v100',
  '.fseventsd',
  '.ds_store',
  '.localized',
  '.vol',
  '.documentrevisions-v100',
  '.temporaryitems',
])

/** Not "/usr" and "/run": packaged games and the drives that a desktop mounts can lie there. */
const LINUX_FOLDERS = ['/proc', '/sys', '/dev', '/etc', '/boot']

export function isRootPath(path: string, platform: NodeJS.Platform = process.platform): boolean {
  const trimmed = path.trim()
  if (platform === 'win32') return /^[a-z]:$/i.test(trimmed.replace(/[\\/]+$/, ''))
  const normal = trimmed && posix.normalize(trimmed).replace(/\/+$/, '')
  if (platform === 'darwin') return normal === '' || /^\/Volumes\/[^/]+$/.test(normal)
  if (platform === 'linux') return normal === '' || /^\/(mnt|media)\/[^/]+$/.test(normal)
  return normal === ''
}

export function isSystemFolder(path: string, platform: NodeJS.Platform = process.platform): boolean {
  if (platform === 'win32') return isWindowsSystemFolder(path)
  if (platform === 'darwin') return isMacOSSystemFolder(path)
  if (platform === 'linux') return isLinuxSystemFolder(path)
  return false
}

export function isWindowsSystemFolder(path: string): boolean {
  const normal = win32.normalize(path.trim()).replace(/\\+$/, '')
  const name = win32.basename(normal).toLowerCase()
  return WINDOWS_NAMES.has(name) || (name.startsWith('$') && isRootPath(win32.dirname(normal), 'win32'))
}

export function isMacOSSystemFolder(path: string, homeFolder = homedir()): boolean {
  const normal = posix.normalize(path.trim()).replace(/\/+$/, '')
  const lowered = normal.toLowerCase()
  return (
    MACOS_FOLDERS.some((folder) => lowered === folder || lowered.startsWith(`${folder}/`)) ||
    MACOS_NAMES.has(posix.basename(lowered)) ||
    (normal.includes('/Library') && normal.includes(homeFolder))
  )
}

export function isLinuxSystemFolder(path: string): boolean {
  const normal = posix.normalize(path.trim())
  return (
    LINUX_FOLDERS.some((folder) => normal === folder || normal.startsWith(`${folder}/`)) ||
    /^(lost\+found|\.trash(-\d+)?)$/i.test(posix.basename(normal))
  )
}

/** Nobody means to delete a drive, the system's folders on it, or the player's home with all that is in it. */
export function isDeletable(path: string): boolean {
  const folder = resolve(path)
  const wayHome = relative(folder, homedir())
  const holdsHome = wayHome !== '..' && !wayHome.startsWith(`..${sep}`) && !isAbsolute(wayHome)
  return !holdsHome && !isRootPath(folder) && !(isSystemFolder(folder) && isRootPath(dirname(folder)))
}
