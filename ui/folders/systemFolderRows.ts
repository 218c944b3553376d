import { countText } from '../../common/countText'
import type { SystemCodeType } from '../../common/enumerations'
import type { UserFolder } from '../../common/records'
import { byCharacterCodes } from '../kit/format/byCharacterCodes'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'

/** The library folders of each system. Null: the list could not be loaded. Absent: the list was not requested yet. */
export type SystemFolders = Partial<Record<SystemCodeType, UserFolder[] | null>>

export type ListTab = 'installed' | 'notInstalled'

export interface SystemFolderRow {
  id: SystemCodeType
  systemCode: SystemCodeType
  systemTitle: string
  isAvailable: boolean
  folderCount: number
  totalFiles: number
  extensions: string | null
  folders: SystemFolders[SystemCodeType]
  system: SystemWithAvailability
}

interface RowsWanted {
  listTab: ListTab
  search: string
  /** This system is listed first. */
  systemCodeFirst: string | null
}

export function systemFolderRowsGet(
  systems: SystemWithAvailability[],
  systemFolders: SystemFolders,
  { listTab, search, systemCodeFirst }: RowsWanted,
): SystemFolderRow[] {
  const text = search.trim().toLowerCase()
  const isFirst = (system: SystemWithAvailability) => system.code === systemCodeFirst
  return systems
    .filter(({ title, code, titleLong }) => [title, code, titleLong].some((name) => name?.toLowerCase().includes(text)))
    .filter(({ isAvailable }) => isAvailable === (listTab === 'installed'))
    .sort((one, other) => Number(isFirst(other)) - Number(isFirst(one)) || byCharacterCodes(one.title, other.title))
    .map((system) => systemFolderRowCreate(system, systemFolders))
}

export function systemFolderRowCreate(system: SystemWithAvailability, systemFolders: SystemFolders): SystemFolderRow {
  const { code, title, titleLong, isAvailable, validExtensions } = system
  // The folder lists of systems without an emulator are not reloaded, so an old one may be out of date.
  const folders = isAvailable ? systemFolders[code] : []
  return {
    id: code,
    systemCode: code,
    systemTitle: titleLong || title || code,
    isAvailable,
    folderCount: folders?.length ?? 0,
    totalFiles: folders?.reduce((total, { numFiles }) => total + numFiles, 0) ?? 0,
    extensions: validExtensions?.map((extension) => `.${extension}`).join(', ') || null,
    folders,
    system,
  }
}

export function subTitleGet(systems: SystemWithAvailability[], systemFolders: SystemFolders): string {
  const lists = systems
    .flatMap(({ code, isAvailable }) => [isAvailable && systemFolders[code]])
    .filter((list) => !!list)
  if (lists.length === 0) return 'Add folders to scan for games on each system'
  return `${countText(lists.flat().length, 'folder')} across ${countText(lists.length, 'system')}`
}
