import type { SystemCodeType } from '../enumerations'

export interface FileSystemCalls {
  diskDrivesGet(): Promise<DiskDrive[]>
  directoryFilesGet(path: string, extensions?: string[]): Promise<DirectoryEntry[]>
  directoryFoldersGet(path: string): Promise<DirectoryEntry[]>
  fileDownload(id: string, url: string, folder: string, options?: { type?: string }): Promise<void>
  fileGet(path: string): Promise<string>
  fileBytesBase64Get(path: string): Promise<string>
  romBytesBase64Get(path: string): Promise<string>
  folderExists(path: string): Promise<boolean>
  folderAccessCheck(path: string, needsWrite?: boolean): Promise<FolderAccess>
  folderDelete(path: string): Promise<FileResult>
  folderValidateForLibrary(path: string, systemCode?: SystemCodeType): Promise<{ valid: boolean; error?: string }>
  fileDelete(path: string): Promise<FileResult>
  configFileRead(path: string): Promise<ConfigFileInfo>
  configFileSave(path: string, content: string | ConfigRecord, options?: ConfigSaveOptions): Promise<ConfigSaveResult>
  configFilesGet(paths: string[]): Promise<ConfigFileInfo[]>
  configFileExists(path: string): Promise<boolean>
  // Both dialogs answer null when the player picks nothing.
  fileSelectDialog(options?: FileSelectOptions): Promise<SelectedFile | null>
  folderSelectDialog(options?: FolderSelectOptions): Promise<{ folderPath: string } | null>
  biosFilesCheck(biosPath: string, systemCode: SystemCodeType): Promise<BiosCheckResult | null>
  biosFilesCheckMultiple(biosPath: string, systemCodes: SystemCodeType[]): Promise<BiosCheckResult[]>
  getBiosRequiredSystems(): Promise<SystemCodeType[]>
}

export interface FileResult {
  success: boolean
  error?: string
}

export interface DiskDrive {
  /** A letter on Windows, a volume's name on macOS, the folder where it is mounted on Linux. */
  letter: string
  label: string
}

export interface DirectoryEntry {
  name: string
  path: string
  isDirectory: boolean
  /** Without the dot, in its own letter case. */
  extension: string
}

export interface FolderAccess {
  accessible: boolean
  error?: string
}

/** "txt" is every text that is never parsed. */
export type ConfigFileType = 'ini' | 'cfg' | 'yaml' | 'yml' | 'xml' | 'json' | 'txt'

export type ConfigRecord = Record<string, unknown>

export interface ConfigFileInfo {
  path: string
  name: string
  type: ConfigFileType
  content: string
  parsed: ConfigRecord | null
  exists: boolean
  /** As an ISO date-time. */
  lastModified: string | null
}

export interface ConfigSaveOptions {
  type?: ConfigFileType
  /** Keeps a copy of the file as it was, beside it. */
  createBackup?: boolean
}

export interface ConfigSaveResult extends FileResult {
  path: string
}

export interface FolderSelectOptions {
  title?: string
  defaultPath?: string
}

export interface FileSelectOptions extends FolderSelectOptions {
  filters?: FileFilter[]
}

export interface FileFilter {
  name: string
  /** Without dots; "*" stands for every file. */
  extensions: string[]
}

export interface SelectedFile {
  filePath: string
  directory: string
  fileName: string
}

export interface BiosCheckResult {
  systemCode: SystemCodeType
  systemName: string
  biosPath: string
  files: BiosFileStatus[]
  allRequiredFound: boolean
  totalFound: number
  totalRequired: number
}

export interface BiosFileStatus {
  fileName: string
  description: string
  required: boolean
  found: boolean
  /** The name on disk, where it is another one. */
  foundAs?: string
}
