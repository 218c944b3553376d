import type { BiosStatus, OsType, SystemCodeType } from '../enumerations'
import type { Id } from './basics'
import type { Emulator, EmulatorCore, EmulatorKind } from './emulators'

// The launcher of a game file, as every way of starting a game hands it to the core: an installed emulator with
// the chosen core first in `cores` and primary, or a stand-in whose exe is "steam" or "native".
export type LauncherDescriptor = LaunchEmulator

// An installed emulator with all that the launch code reads of its catalogue entry.
export interface LaunchEmulator {
  id: Id
  userId: string
  emulatorId: Id
  os: OsType
  primary: boolean
  enabled: boolean
  computerName: string
  path: string
  pathData: string | null
  pathCores: string | null
  pathSaves: string | null
  pathBios: string | null
  exe: string
  biosStatus: BiosStatus | null
  emulator: LaunchCatalogEmulator | null
  cores: LaunchCore[]
}

export interface LaunchCore {
  id: Id
  userId: string
  os: OsType
  emulatorId: Id
  userEmulatorId: Id
  coreId: Id
  primary: boolean
  enabled: boolean
  computerName: string
  path: string
  pathCore: string
  pathBios: string | null
  pathSaves: string | null
  installedPackageRevision: number
  updateAvailable: boolean
  biosStatus: BiosStatus
  userEmulator: null
  emulatorCore: LaunchCatalogCore
}

// The catalogue's entry may be gone: then a stub stands here that has no logo and no features.
export type LaunchCatalogEmulator = Omit<
  Emulator,
  'kind' | 'systemEmulators' | 'logo' | 'features' | 'packageVariants'
> &
  Partial<Pick<Emulator, 'logo' | 'features' | 'packageVariants'>> & {
    kind: EmulatorKind | null
    systemEmulators: SystemEmulator[]
    userEmulators?: never[]
  }

export type LaunchCatalogCore = Omit<EmulatorCore, 'systemEmulatorCores'> & {
  primary?: boolean
  emulator?: Emulator | null
  systemEmulatorCores: SystemEmulatorCore[]
}

interface SystemLink {
  id: string
  systemId: SystemCodeType
  enabled: boolean
  primary: boolean
  sortOrder: number
  system: { id: SystemCodeType; code: SystemCodeType }
}

export interface SystemEmulator extends SystemLink {
  emulatorId: string
  emulator: null
}

export interface SystemEmulatorCore extends SystemLink {
  emulatorCoreId: string
  emulatorCore: null
}
