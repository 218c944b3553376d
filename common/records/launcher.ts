import type { BiosStatus, OsType } from '../enumerations'
import type { Id } from './basics'
import type { Emulator, EmulatorCore, EmulatorKind } from './emulators'

// What starts a game file. The exes "steam" and "native" stand for Steam and for a PC program of its own; any other
// launcher is an installed emulator, and the core it loads is the first of `cores` that is primary.
export interface LauncherDescriptor extends Omit<UserEmulatorNormalized, 'emulator' | 'biosStatus'> {
  emulator: UserEmulatorNormalized['emulator'] | null
  biosStatus: BiosStatus | null
}

// An installed emulator with all that the program knows of it, whether or not the catalogue still lists it.
export interface UserEmulatorNormalized {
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
  biosStatus: BiosStatus
  emulator: LauncherEmulator
  cores: UserEmulatorCoreNormalized[]
}

export interface UserEmulatorCoreNormalized {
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
  emulatorCore: LauncherEmulatorCore
}

type EmulatorExtras = 'logo' | 'features' | 'packageVariants'

export interface LauncherEmulator
  extends Omit<Emulator, 'kind' | 'systemEmulators' | EmulatorExtras>,
    Partial<Pick<Emulator, EmulatorExtras>> {
  kind: EmulatorKind | null
  systemEmulators: SystemEmulator[]
  userEmulators?: UserEmulatorNormalized[]
}

export interface LauncherEmulatorCore extends Omit<EmulatorCore, 'systemEmulatorCores'> {
  systemEmulatorCores: SystemEmulatorCore[]
  primary?: boolean
  emulator?: Emulator | null
}

export interface SystemEmulator extends SystemLink {
  emulatorId: string
  emulator: null
}

export interface SystemEmulatorCore extends SystemLink {
  emulatorCoreId: string
  emulatorCore: null
}

interface SystemLink {
  id: string
  systemId: string
  enabled: boolean
  primary: boolean
  sortOrder: number
  system: { id: string; code: string }
}
