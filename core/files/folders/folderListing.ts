import { readdir, stat } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { DirectoryEntry } from '../../../common/channel/fileSystem'
import { isTrashed } from '../../../common/library/isTrashed'
import { pathExists } from './folderChecks'

/** Folders, and files with one of the extensions, or all files. Nothing hidden or deleted, and links count as files. */
export async function directoryFilesGet(path: string, extensions: string[] = []): Promise<DirectoryEntry[]> {
  if (!(await pathExists(folderOf(path)))) return []
  const wanted = new Set(extensions.map((extension) => extension.toLowerCase()))
  const entries = await entriesRead(path)
  return entries.filter(
    ({ isDirectory, extension }) => isDirectory || !wanted.size || wanted.has(extension.toLowerCase()),
  )
}

/** Linked folders, too: players keep their games on several disks. */
export async function directoryFoldersGet(path: string): Promise<DirectoryEntry[]> {
  const entries = await entriesRead(path, { followsLinks: true })
  return entries.filter(({ isDirectory }) => isDirectory).map((entry) => ({ ...entry, extension: '' }))
}

async function entriesRead(path: string, { followsLinks = false } = {}): Promise<DirectoryEntry[]> {
  const folder = folderOf(path)
  const entries = (await readdir(folder, { withFileTypes: true })).filter(
    ({ name }) => !name.startsWith('.') && !isTrashed(join(folder, name), folder),
  )
  return Promise.all(
    entries.map(async (entry) => {
      const path = join(folder, entry.name)
      const isFolderLinked = followsLinks && entry.isSymbolicLink() && (await isFolder(path))
      const isDirectory = entry.isDirectory() || isFolderLinked
      return { name: entry.name, path, isDirectory, extension: extname(entry.name).slice(1) }
    }),
  )
}

const isFolder = (path: string) =>
  stat(path).then(
    (found) => found.isDirectory(),
    () => false,
  )

/** A bare drive letter means the folder in which the program runs, not the top of the drive. */
const folderOf = (path: string) =>
  process.platform === 'win32' && /^[a-z]:\\?$/i.test(path) ? `${path.slice(0, 2)}\\` : path
