import type { SystemCodeType } from '../enumerations'

export interface FileSystemCalls {
  diskDrivesGet(): Promise<{ letter: string; label?: string }[]>
  directoryFilesGet(path: string, extensions?: string[]): Promise<DirectoryEntry[]>
  directoryFoldersGet(path: string): Promise<DirectoryEntry[]>
  fileDownload(id: string, url: string, folder: string, options?: { type?: string }): Promise<unknown>
  fileGet(path: string): Promise<string>
  fileBytesBase64Get(path: string): Promise<string>
  romBytesBase64Get(path: string): Promise<string>
  folderExists(path: string): Promise<boolean>
  folderAccessCheck(path: string, needWrite?: boolean): Promise<{ accessible: boolean; error?: string }>
  folderDelete(path: string): Promise<FileResult>
  folderValidateForLibrary(path: string, systemCode?: SystemCodeType): Promise<{ valid: boolean; error?: string }>
  fileDelete(path: string): Promise<FileResult>
  configFileRead(path: string): Promise<ConfigFile>
  configFileSave(
    path: string,
    content: string | Record<string, unknown>,
    options?: { type?: string; createBackup?: boolean },
  ): Promise<FileResult & { path: string }>
  configFilesGet(paths: string[]): Promise<ConfigFile[]>
  configFileExists(path: string): Promise<boolean>
  // Both dialogs answer null when the player picks nothing.
  fileSelectDialog(options?: FileSelectOptions): Promise<SelectedFile | null>
  folderSelectDialog(options?: FolderSelectOptions): Promise<{ folderPath: string } | null>
  biosFilesCheck(biosPath: string, systemCode: SystemCodeType): Promise<BiosFilesCheck | null>
  biosFilesCheckMultiple(biosPath: string, systemCodes: SystemCodeType[]): Promise<BiosFilesCheck[]>
  getBiosRequiredSystems(): Promise<SystemCodeType[]>
}

export interface FileResult {
  success: boolean
  error?: string
}

export interface DirectoryEntry {
  name: string
  path: string
  isDirectory: boolean
  extension: string
}

export interface ConfigFile {
  path: string
  name: string
  type: string
  content: string
  parsed: unknown
  exists: boolean
  lastModified: unknown
}

export interface FolderSelectOptions {
  title?: string
  defaultPath?: string
}

export interface FileSelectOptions extends FolderSelectOptions {
  filters?: { name: string; extensions: string[] }[]
}

export interface SelectedFile {
  filePath: string
  directory: string
  fileName: string
}

export interface BiosFilesCheck {
  systemCode: SystemCodeType
  systemName: string
  biosPath: string
  files: { fileName: string; description: string; required: boolean; found: boolean; foundAs?: string }[]
  allRequiredFound: boolean
  totalFound: number
  totalRequired: number
}
