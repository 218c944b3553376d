// The operations on files and folders that the UI and the emulators call. Their code lies in the files beside this one.
import { constants } from 'node:buffer'
import { readFile } from 'node:fs/promises'
import { basename, dirname } from 'node:path'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type {
  BiosCheckResult,
  ConfigFileInfo,
  ConfigRecord,
  ConfigSaveOptions,
  DiskDrive,
  FileSelectOptions,
  FileSystemCalls,
  FolderSelectOptions,
  SelectedFile,
} from '../../common/channel/fileSystem'
import type { SystemCodeType } from '../../common/enumerations'
import { BIOS_REQUIREMENTS } from '../../common/systems/biosRequirements'
import type { Desktop } from '../../desktop/Desktop'
import type { BaseApi } from '../api/BaseApi'
import { loggerGet } from '../system/LoggerApi'
import { ArchiveApi } from './archives/ArchiveApi'
import { biosFilesCheck } from './biosFilesCheck'
import { diskDrivesGet } from './drives/diskDrivesGet'
import { fileDownload } from './fileDownload'
import { folderAccessCheck, folderValidateForLibrary, pathExists } from './folders/folderChecks'
import { directoryFilesGet, directoryFoldersGet } from './folders/folderListing'
import { fileDelete, folderDelete } from './folders/pathDelete'
import { pathRemove } from './heldPaths'

// The largest file that fits into a JavaScript string as base64.
const ROM_BYTES_MAX = Math.floor(constants.MAX_STRING_LENGTH / 4) * 3

// Loaded on first use, because they import large libraries that would slow down the start of the program.
const configFilesLoad = () => import('./configFiles/configFiles')
const romReaderLoad = () => import('../../workers/readers/romHash')

export class FileSystemApi implements ServiceOf<FileSystemCalls> {
  readonly apiArchive = new ArchiveApi()
  readonly directoryFilesGet = directoryFilesGet
  readonly directoryFoldersGet = directoryFoldersGet
  readonly folderExists = pathExists
  readonly folderAccessCheck = folderAccessCheck
  readonly folderValidateForLibrary = folderValidateForLibrary
  readonly folderDelete = folderDelete
  readonly fileDelete = fileDelete
  readonly configFileExists = pathExists
  readonly biosFilesCheck = biosFilesCheck

  constructor(
    private readonly base: Pick<BaseApi, 'eventSend'>,
    private readonly desktop: Pick<Desktop, 'pathDialogShow'>,
  ) {
    this.apiArchive.on('extractionProgress', (id, percent) =>
      this.base.eventSend('archiveExtractionProgress', id, percent),
    )
  }

  diskDrivesGet(): Promise<DiskDrive[]> {
    return diskDrivesGet()
  }

  /** An archive is unpacked beside itself and deleted. One that cannot be unpacked stays as it came. */
  async fileDownload(id: string, url: string, folder: string, options: { type?: string } = {}): Promise<void> {
    const path = await fileDownload(url, folder, {
      onProgress: (percent) => this.base.eventSend('fileDownloadProgress', id, percent, options.type),
    })
    if (!/\.(zip|7z)$/.test(path)) return
    try {
      await this.apiArchive.archiveExtract(id, path, folder)
      await pathRemove(path)
    } catch (error) {
      loggerGet().error(`Error with file ${path}: ${(error as Error).message}`)
    }
  }

  fileGet(path: string): Promise<string> {
    return readFile(path, 'utf8')
  }

  fileBytesBase64Get(path: string): Promise<string> {
    return readFile(path, 'base64')
  }

  async romBytesBase64Get(path: string): Promise<string> {
    const { readRomFileBytes } = await romReaderLoad()
    const bytes = await readRomFileBytes(path, ROM_BYTES_MAX)
    if (!bytes?.length) throw new Error(`Could not read ROM bytes from ${path}`)
    return bytes.toString('base64')
  }

  async configFileRead(path: string): Promise<ConfigFileInfo> {
    return (await configFilesLoad()).configFileRead(path)
  }

  configFilesGet(paths: string[]): Promise<ConfigFileInfo[]> {
    return Promise.all(paths.map((path) => this.configFileRead(path)))
  }

  async configFileSave(path: string, content: string | ConfigRecord, options?: ConfigSaveOptions) {
    return (await configFilesLoad()).configFileSave(path, content, options)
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
}
