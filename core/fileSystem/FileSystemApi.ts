// The computer's disks as the UI and the emulators see them. Each concern has a file of its own beside this one.

import { basename, dirname } from 'node:path'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type {
  BiosCheckResult,
  FileSelectOptions,
  FileSystemCalls,
  FolderSelectOptions,
  SelectedFile,
} from '../../common/channel/fileSystem'
import type { SystemCodeType } from '../../common/enumerations'
import { BIOS_REQUIREMENTS } from '../../common/systems/biosRequirements'
import type { Desktop } from '../../desktop/Desktop'
import { biosFilesCheck } from './biosFilesCheck'
import { folderAccessCheck, folderValidateForLibrary, pathExists } from './folders/folderChecks'

type Built =
  | 'folderExists'
  | 'folderAccessCheck'
  | 'folderValidateForLibrary'
  | 'fileSelectDialog'
  | 'folderSelectDialog'
  | 'biosFilesCheck'
  | 'biosFilesCheckMultiple'
  | 'getBiosRequiredSystems'

export class FileSystemApi implements ServiceOf<Pick<FileSystemCalls, Built>> {
  constructor(private readonly desktop: Pick<Desktop, 'pathDialogShow' | 'windowsGet'>) {}

  readonly folderExists = pathExists
  readonly folderAccessCheck = folderAccessCheck
  readonly folderValidateForLibrary = folderValidateForLibrary
  readonly biosFilesCheck = biosFilesCheck

  async biosFilesCheckMultiple(biosPath: string, systemCodes: SystemCodeType[]): Promise<BiosCheckResult[]> {
    const results: BiosCheckResult[] = []
    for (const systemCode of systemCodes) {
      const result = await biosFilesCheck(biosPath, systemCode)
      if (result) results.push(result)
    }
    return results
  }

  getBiosRequiredSystems(): SystemCodeType[] {
    return Object.keys(BIOS_REQUIREMENTS) as SystemCodeType[]
  }

  async fileSelectDialog(options: FileSelectOptions = {}): Promise<SelectedFile | null> {
    const filePath = await this.desktop.pathDialogShow({
      kind: 'file',
      title: options.title || 'Select File',
      startPath: options.defaultPath,
      filters: options.filters ?? [{ name: 'All Files', extensions: ['*'] }],
    })
    return filePath ? { filePath, directory: dirname(filePath), fileName: basename(filePath) } : null
  }

  async folderSelectDialog(options: FolderSelectOptions = {}): Promise<{ folderPath: string } | null> {
    const folderPath = await this.desktop.pathDialogShow({
      kind: 'folder',
      title: options.title || 'Select Folder',
      startPath: options.defaultPath,
    })
    return folderPath ? { folderPath } : null
  }
}
