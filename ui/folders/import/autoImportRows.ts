import type { DirectoryEntry } from '../../../common/channel/fileSystem'
import { SystemCodeType } from '../../../common/enumerations'
import type { SystemWithAvailability } from '../../state/systems/SystemsStore'
import { systemCodeForFolderName, textCompare } from './autoImportFolderMap'

/** A folder whose name stands for a system. */
export interface SystemFolderFound {
  folderName: string
  folderPath: string
  systemCode: SystemCodeType
}

export interface AutoImportRow extends SystemFolderFound {
  id: string
  catalogTitle: string
  /** An installed emulator can play the system already. */
  isAvailable: boolean
}

/** The subfolders whose names stand for systems, sorted by name. Throws when the folder cannot be read. */
export async function systemFoldersFind(romsRoot: string): Promise<SystemFolderFound[]> {
  const entries = await ipc.apiFileSystem.directoryFoldersGet(romsRoot)
  const found = entries
    .sort((one, other) => textCompare(one.name, other.name))
    .flatMap((entry) => {
      const systemCode = systemCodeForFolderName(entry.name)
      return systemCode ? { entry, systemCode } : []
    })
  return Promise.all(
    found.map(async ({ entry, systemCode }) => {
      if (systemCode !== SystemCodeType.MAME) return { folderName: entry.name, folderPath: entry.path, systemCode }
      const sets = await mameSetsFolder(entry)
      const folderName = sets === entry ? entry.name : `${entry.name}/${sets.name}`
      return { folderName, folderPath: sets.path, systemCode }
    }),
  )
}

/**
 * Picks the folder with the game sets of a MAME folder. Archives of artwork and samples have the same names as the
 * sets, and would be scanned as games.
 */
async function mameSetsFolder(folder: DirectoryEntry): Promise<DirectoryEntry> {
  const entries = await ipc.apiFileSystem.directoryFilesGet(folder.path, ['zip', '7z'])
  const folders = entries
    .filter(({ isDirectory }) => isDirectory)
    .sort((one, other) => textCompare(one.name, other.name))
  const romsFolder = folders.find(({ name }) => name.toLowerCase() === 'roms')
  if (romsFolder) return romsFolder
  return entries.length > folders.length ? folder : (folders[0] ?? folder)
}

/** Leaves out folders of systems that the catalogue does not have. */
export function autoImportRowsBuild(found: SystemFolderFound[], systems: SystemWithAvailability[]): AutoImportRow[] {
  return found.flatMap((folder) => {
    const system = systems.find(({ code }) => code === folder.systemCode)
    if (!system) return []
    const { titleLong, title, code, isAvailable } = system
    return { ...folder, id: folder.folderPath, catalogTitle: titleLong || title || code, isAvailable }
  })
}
