import { readdir } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { DirectoryEntry } from '../../../common/channel/fileSystem'
import { pathExists } from './folderChecks'

/** Folders, and files with one of the extensions, or all files. Nothing hidden, and links count as files. */
export async function directoryFilesGet(path: string, extensions: string[] = []): Promise<DirectoryEntry[]> {
  if (!(await pathExists(folderOf(path)))) return []
  const wanted = new Set(extensions.map((extension) => extension.toLowerCase()))
  const entries = await entriesRead(path)
  return entries.filter(
    ({ isDirectory, extension }) => isDirectory || !wanted.size || wanted.has(extension.toLowerCase()),
  )
}

export async function directoryFoldersGet(path: string): Promise<DirectoryEntry[]> {
  const entries = await entriesRead(path)
  return entries.filter(({ isDirectory }) => isDirectory).map((entry) => ({ ...entry, extension: '' }))
}

async function entriesRead(path: string): Promise<DirectoryEntry[]> {
  const folder = folderOf(path)
  const entries = await readdir(folder, { withFileTypes: true })
  return entries
    .filter(({ name }) => !name.startsWith('.'))
    .map((entry) => ({
      name: entry.name,
      path: join(folder, entry.name),
      isDirectory: entry.isDirectory(),
      extension: extname(entry.name).slice(1),
    }))
}

/** A bare drive letter means the folder in which the program runs, not the top of the drive. */
const folderOf = (path: string) =>
  process.platform === 'win32' && /^[a-z]:\\?$/i.test(path) ? `${path.slice(0, 2)}\\` : path
