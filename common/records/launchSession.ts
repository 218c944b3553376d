import type { SystemCodeType } from '../enumerations'
import type { Id, SignedUrl } from './basics'

// All that the in-app emulator needs to start a game. Saves and states are not part of it: they are fetched apart.
export interface LaunchSession {
  launcherMode: 'WEB'
  launcherName: 'VANTOR'
  launcherKey: 'vantor'
  userFileId: Id | null
  // With userEmulatorCoreId the place of the settings that the core writes back when it ends.
  userEmulatorId: Id | null
  userEmulatorCoreId: Id | null
  systemCode: SystemCodeType | null
  web: LaunchSessionWeb
  // ISO 8601, in UTC.
  preparedAt: string
}

export type RetroarchConfig = Record<string, boolean | number | string>
export type RetroarchCoreConfig = Record<string, string>

export interface LaunchSessionWeb {
  // Relative to romDirectoryPath, with "/" between its parts and not encoded: an address needs each part encoded.
  romPath: string
  // The name under which the core gets the bytes of romPath, where that is not the file's own.
  romLaunchFileName?: string
  // The battery save that the core is going to write.
  sramFileName: string
  multiDisc?: LaunchSessionDiscs
  // Routes of the local HTTP server, under which the folders below are mounted with staticRouteAdd.
  romStaticPath: string
  romDirectoryPath: string
  coreStaticPath: string
  coreDirectoryPath: string
  coreJsFile: string
  coreWasmFile: string
  // "fceumm": the core's name in RetroArch's folders and options.
  coreKey: string
  corePackageRevision: number | null
  catalogPackageRevision: number
  coreUpdateAvailable: boolean
  hideMouseCursor: boolean
  // The folder of the core options of single games.
  coreOptionsDirectoryName: string
  biosFiles: LaunchSessionBiosFile[]
  remapFiles: LaunchSessionRemapFile[]
  retroarchConfig: RetroarchConfig
  retroarchCoreConfig: RetroarchCoreConfig
  webEmulatorAddons?: WebEmulatorAddons
}

// The discs of one game, in order. They share one save, which belongs to the first one's file.
export interface LaunchSessionDiscs {
  m3uFileName: string
  entries: { userFileId: Id; romPath: string; fileName: string }[]
  startDiscIndex: number
}

export interface LaunchSessionBiosFile {
  fileName: string
  // Where it is downloaded from. Signed, so it must not reach a log.
  fileContent: SignedUrl
  // False: a ZIP is unpacked.
  noExtract: boolean
  // False: the game also starts without it.
  required: boolean
}

export interface LaunchSessionRemapFile {
  dirName: string
  fileName: string
  content: string
}

// What goes into the core's own files beside its settings.
export interface WebEmulatorAddons {
  // Is merged into the session's settings already.
  retroarchConfig?: RetroarchConfig
  retroarchCoreConfig?: RetroarchCoreConfig
  // Files that the local HTTP server has.
  vfsHydrate?: { httpPath: string; fsPath: string }[]
  vfsInlineWrites?: { fsPath: string; content: string }[]
  cheatFiles?: LaunchSessionCheatFile[]
  cheatsUnavailableInHardcore?: true
  romBytePatches?: { offset: number; value: number }[]
  romSignaturePatches?: RomSignaturePatch[]
}

// The cheats of one set, for the cheat panel.
export interface LaunchSessionCheatFile {
  id: Id
  title: string
  mode: 'fbneo_core_option' | 'retroarch_cht'
  entries: {
    index: number
    description: string
    code: string
    enabledDefault: boolean
    coreOptionKey?: string
    coreOptionValueEnabled?: string
    coreOptionValueDisabled?: string
  }[]
}

// Applies only where exactly expectedMatches places hold the bytes.
export interface RomSignaturePatch {
  search: number[]
  replace: number[]
  applyTo?: 'all' | 'first'
  expectedMatches?: number
}
