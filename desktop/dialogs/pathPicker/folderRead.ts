/*
 * Reads what the path picker shows: the content of one folder, and the places from which the
 * player can start. Outside Windows, placesRead uses folderRead as well: it lists the folders
 * under which disks are mounted and turns their subfolders into drives. Nothing is kept between
 * calls. A folder that cannot be read makes folderRead reject, which its callers have to handle.
 */
import { readdir, stat } from 'node:fs/promises'
import { homedir, userInfo } from 'node:os'
import { dirname, join } from 'node:path'
import type { DiskDrive } from '../../../common/channel/fileSystem'
import { windowsDrivesGet } from '../../../core/files/drives/windowsDrives'
import type { PathDialog } from '../../Desktop'

export interface PickerEntry {
  name: string
  path: string
  kind: 'folder' | 'file' | 'home' | 'drive'
}

export interface FolderView {
  path: string
  /** The parent folder; null at the top. */
  above: string | null
  entries: PickerEntry[]
}

/**
 * Numbers compare by value, so "Disc 2" comes before "Disc 10".
 */
const byName = new Intl.Collator(undefined, { numeric: true })

/** The subfolders of a folder, and its files with the wanted extensions. Links count as their targets. */
export async function folderRead(path: string, dialog: Pick<PathDialog, 'kind' | 'filters'>): Promise<FolderView> {
  const entries: PickerEntry[] = []
  // Both sides are lowercased, so the filter "ISO" accepts "game.iso". Without any extension,
  // every file is wanted.
  const extensions = (dialog.filters ?? []).flatMap((filter) => filter.extensions.map((text) => text.toLowerCase()))
  const isWanted = (name: string) =>
    !extensions.length || extensions.some((end) => end === '*' || name.toLowerCase().endsWith(`.${end}`))
  for (const entry of await readdir(path, { withFileTypes: true })) {
    const { name } = entry
    if (name.startsWith('.')) continue
    const place = join(path, name)
    // Broken links are left out.
    const kind = entry.isSymbolicLink() ? await stat(place).catch(() => null) : entry
    if (kind?.isDirectory()) entries.push({ name, path: place, kind: 'folder' })
    else if (dialog.kind === 'file' && kind?.isFile() && isWanted(name))
      entries.push({ name, path: place, kind: 'file' })
  }
  // Folders come before files, and names decide within each kind: "b" and "a.iso" stay in this
  // order if "b" is a folder.
  entries.sort((one, other) =>
    one.kind === other.kind ? byName.compare(one.name, other.name) : one.kind === 'folder' ? -1 : 1,
  )
  const above = dirname(path)
  // At the top, dirname returns its argument: "/" gives "/", so `above` is null, while "/mnt"
  // gives "/". The path has to be absolute, as "." would also look like the top.
  return { path, above: above === path ? null : above, entries }
}

/** Folders where games are likely to lie: the player's home folder, and the disks of this computer. */
export async function placesRead(
  platform = process.platform,
  windowsDrives = windowsDrivesGet,
): Promise<PickerEntry[]> {
  const disks = platform === 'win32' ? (await windowsDrives()).map(windowsDiskOf) : await mountsRead()
  return [{ name: 'Home', path: homedir(), kind: 'home' }, ...disks]
}

/**
 * The backslash matters: "D:" alone means the current folder of that drive, "D:\" its top.
 */
const windowsDiskOf = ({ letter, label }: DiskDrive): PickerEntry => ({
  name: label ? `${label} (${letter})` : letter,
  path: `${letter}\\`,
  kind: 'drive',
})

async function mountsRead(): Promise<PickerEntry[]> {
  const { username } = userInfo()
  // Promise.all keeps the order of the paths, whichever folder is read first. The catch inside the
  // callback lets one missing folder count as empty instead of failing the whole list.
  const mounts = await Promise.all(
    [`/media/${username}`, `/run/media/${username}`, '/mnt', '/Volumes'].map(async (path) => {
      const { entries } = await folderRead(path, { kind: 'folder' }).catch(() => ({ entries: [] })) // Not every system has all.
      return entries.map((entry): PickerEntry => ({ ...entry, kind: 'drive' }))
    }),
  )
  return [...mounts.flat(), { name: 'File system', path: '/', kind: 'drive' }]
}
