import type { BiosStatus, IniTemplateType, OsType, SystemCodeType } from '../enumerations'
import type { Id, SignedUrl, Url } from './basics'
import type { System } from './systems'

// CORE_FRONTEND runs one of its cores for each system, STANDALONE runs games by itself.
export type EmulatorKind = 'CORE_FRONTEND' | 'STANDALONE'

// An emulator that can be installed.
export interface Emulator {
  id: Id
  title: string
  os: OsType
  kind: EmulatorKind
  // Names its launcher and its folder ("retroarch", "pcsx2"); "vantor" is the in-app emulator.
  path: string
  exe: string
  version: string | null
  enabled: boolean
  primary: boolean
  sortOrder: number
  logo: Url | null
  features: object | null
  packageVariants: object | null
  packageFile: string | null
  // Null: the program cannot download it.
  packageFileUrl: SignedUrl | null
  files: EmulatorFile[]
  cores: EmulatorCore[]
  systemEmulators: { system: System; primary: boolean; enabled: boolean; sortOrder: number }[]
}

export interface EmulatorCore {
  id: Id
  emulatorId: Id
  title: string
  os: OsType
  // The core's file ("fceumm_libretro.wasm").
  core: string
  path: string | null
  // The folder name that RetroArch gives this core.
  pathCore: string
  enabled: boolean
  sortOrder: number
  packageFile: string
  packageFileUrl: SignedUrl
  packageRevision: number
  systemEmulatorCores: { system: System; primary: boolean; enabled: boolean; sortOrder: number }[]
}

// A default configuration file.
export interface EmulatorFile {
  url: SignedUrl
  // Where it goes, relative to the emulator; fileKey is its last part.
  file: string
  fileKey: string
  os: OsType
  type: IniTemplateType
}

export interface UserEmulatorsResponse {
  installCatalog: {
    emulators: Emulator[]
    // Those that can be installed on this computer, and those of the in-app emulator.
    availableEmulators: Emulator[]
  }
  installedUserEmulators: InstalledUserEmulator[]
  groupedBySystem: Partial<
    Record<SystemCodeType, { emulators: { id: Id; os: OsType; path: string; emulator: { title: string } }[] }>
  >
  systemsAvailability: { systemCode: SystemCodeType; isAvailable: boolean }[]
  launcherChoiceBySystem: Partial<Record<SystemCodeType, LauncherChoice>>
  // By the id of the catalogue game.
  launcherChoiceByGame: Record<Id, LauncherChoice>
}

export type LauncherChoice =
  { emulatorExe: 'steam' | 'native' } | { userEmulatorId: Id; userEmulatorCoreId?: Id | null }

export interface InstalledUserEmulator {
  userEmulatorId: Id
  emulatorId: Id
  title: string
  exe: string
  emulatorKind: EmulatorKind
  os: OsType
  path: string
  pathData: string | null
  pathCores: string | null
  pathSaves: string | null
  // A folder, or one firmware file.
  pathBios: string | null
  biosStatus: BiosStatus
  // For a CORE_FRONTEND the systems of its installed cores.
  supportedSystems: SystemCodeType[]
  installedCores: InstalledCore[]
}

export interface InstalledCore {
  userEmulatorCoreId: Id
  coreId: Id
  title: string
  isEnabled: boolean
  path: string
  pathBios: string | null
  pathSaves: string | null
  biosStatus: BiosStatus
  supportedSystems: SystemCodeType[]
  // 0: the player looks after this core outside the program.
  installedPackageRevision: number
  updateAvailable: boolean
}

// What the service stores of an installed emulator. Lists show it as InstalledUserEmulator.
export interface UserEmulator {
  id: Id
  emulatorId: Id
  os: OsType
  computerName: string
  exe: string
  primary: boolean
  biosStatus: BiosStatus
  path: string
  pathData: string | null
  pathSaves: string | null
  pathBios: string | null
  pathCores: string | null
}

// What the service stores of an installed core. Lists show it as InstalledCore.
export interface UserEmulatorCore {
  id: Id
  emulatorId: Id
  userEmulatorId: Id
  coreId: Id
  os: OsType
  path: string
  pathCore: string | null
  pathSaves: string | null
  installedPackageRevision: number
  primary: boolean
}

// The player's own version of a configuration file.
export interface UserEmulatorFileOverride {
  id: Id
  userEmulatorId: Id
  // Null: a file of the emulator itself.
  userEmulatorCoreId: Id | null
  computerName: string
  systemCode: SystemCodeType | null
  os: OsType
  type: IniTemplateType
  fileKey: string
  content: string
  contentJson: object | null
}
