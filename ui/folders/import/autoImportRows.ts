import type { DirectoryEntry } from '../../../common/channel/fileSystem'
import { SystemCodeType } from '../../../common/enumerations'
import type { SystemWithAvailability } from '../../state/systems/SystemsStore'
import { systemCodeForFolderName, textCompare } from './autoImportFolderMap'

/** A folder whose name means a system. */
export interface SystemFolderFound {
  folderName: string
  folderPath: string
  systemCode: SystemCodeType
}

export interface AutoImportRow extends SystemFolderFound {
  id: string
  catalogTitle: string
  /** An installed emulator runs the system already. */
  isAvailable: boolean
}

/** The folders of systems right below a folder, by name. Raises when it cannot be read. */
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

/** MAME keeps more than games: archives of artwork and samples are named as the sets, and would be taken for them. */
async function mameSetsFolder(folder: DirectoryEntry): Promise<DirectoryEntry> {
  const entries = await ipc.apiFileSystem.directoryFilesGet(folder.path, ['zip', '7z'])
  const folders = entries
    .filter(({ isDirectory }) => isDirectory)
    .sort((one, other) => textCompare(one.name, other.name))
  const romsFolder = folders.find(({ name }) => name.toLowerCase() === 'roms')
  if (romsFolder) return romsFolder
  return entries.length > folders.length ? folder : (folders[0] ?? folder)
}

/** The folders of the systems that the catalogue knows. */
export function autoImportRowsBuild(found: SystemFolderFound[], systems: SystemWithAvailability[]): AutoImportRow[] {
  return found.flatMap((folder) => {
    const system = systems.find(({ code }) => code === folder.systemCode)
    if (!system) return []
    const { titleLong, title, code, isAvailable } = system
    return { ...folder, id: folder.folderPath, catalogTitle: titleLong || title || code, isAvailable }
  })
}
