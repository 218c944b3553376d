import { OsType, SystemCodeType } from '../../../common/enumerations'
import { isSteamAddress } from '../../../common/library/steamGames'
import type {
  Id,
  LaunchEmulator,
  LauncherChoice,
  LauncherDescriptor,
  UserEmulatorsResponse,
  UserFile,
} from '../../../common/records'

export interface LauncherSources {
  userEmulators: LaunchEmulator[]
  launcherChoiceBySystem: UserEmulatorsResponse['launcherChoiceBySystem']
  launcherChoiceByGame: UserEmulatorsResponse['launcherChoiceByGame']
}

export type LaunchableFile = Pick<
  UserFile,
  'overrideUserEmulatorId' | 'overrideUserEmulatorCoreId' | 'gameId' | 'systemCode' | 'path'
>

/** A launcher choice names an `emulatorExe` or a user emulator; this type has the members of both forms. */
export interface LauncherChoiceFields {
  emulatorExe?: string
  userEmulatorId?: Id
  userEmulatorCoreId?: Id
}

export const launcherChoiceFields = (choice: LauncherChoice | undefined): LauncherChoiceFields => ({ ...choice })

/** What runs a file: its own launcher, else the one chosen for its game, for its system, else what its kind implies. */
export function launcherResolve(sources: LauncherSources, file: LaunchableFile): LauncherDescriptor | null {
  return (
    overrideResolve(sources.userEmulators, file) ??
    (file.gameId ? launcherChoiceResolve(sources.userEmulators, sources.launcherChoiceByGame[file.gameId]) : null) ??
    launcherChoiceResolve(sources.userEmulators, sources.launcherChoiceBySystem[file.systemCode]) ??
    pcLauncherResolve(file)
  )
}

function overrideResolve(emulators: LaunchEmulator[], file: LaunchableFile): LauncherDescriptor | null {
  const emulator = emulators.find(({ id }) => id === file.overrideUserEmulatorId)
  if (!emulator) return null
  return (
    corePromote(emulator, file.overrideUserEmulatorCoreId) ??
    standaloneOnly(emulator) ??
    corePromote(emulator, coreForSystem(emulator, file.systemCode))
  )
}

function launcherChoiceResolve(
  emulators: LaunchEmulator[],
  choice: LauncherChoice | undefined,
): LauncherDescriptor | null {
  const { emulatorExe, userEmulatorId, userEmulatorCoreId } = launcherChoiceFields(choice)
  if (emulatorExe === 'steam' || emulatorExe === 'native') return pseudoLauncherCreate(emulatorExe)
  const emulator = userEmulatorId ? emulators.find(({ id }) => id === userEmulatorId) : undefined
  if (!emulator) return null
  return userEmulatorCoreId ? corePromote(emulator, userEmulatorCoreId) : standaloneOnly(emulator)
}

function pcLauncherResolve(file: LaunchableFile): LauncherDescriptor | null {
  if (isSteamAddress(file.path ?? '')) return pseudoLauncherCreate('steam')
  const systemCode = String(file.systemCode ?? '')
  return systemCode.trim().toUpperCase() === SystemCodeType.PC ? pseudoLauncherCreate('native') : null
}

/** Of the cores that run a system the player's primary one, else the first. */
function coreForSystem({ cores }: LaunchEmulator, systemCode: string): Id | null {
  const able = cores.filter(({ emulatorCore }) =>
    emulatorCore.systemEmulatorCores.some(({ system }) => system.code === systemCode),
  )
  return (able.find(({ primary }) => primary) ?? able[0])?.id ?? null
}

// A front-end for cores (`CORE_FRONTEND`) runs nothing unless a core was chosen.
const standaloneOnly = (emulator: LaunchEmulator) => (emulator.emulator?.kind === 'CORE_FRONTEND' ? null : emulator)

/** The emulator with one core made the one that the launch loads, or null when it has no such core. */
function corePromote(emulator: LaunchEmulator, coreId: Id | null): LaunchEmulator | null {
  const chosen = coreId ? emulator.cores.find(({ id }) => id === coreId) : undefined
  if (!chosen) return null
  const others = emulator.cores.filter((core) => core !== chosen)
  return {
    ...emulator,
    cores: [{ ...chosen, primary: true }, ...others.map((core) => ({ ...core, primary: false }))],
  }
}

// Only `exe` counts here. The core process runs PC programs in the way of its own platform, whatever `os` says.
const pseudoLauncherCreate = (exe: 'steam' | 'native'): LauncherDescriptor => ({
  id: `launcher-${exe}`,
  userId: '',
  emulatorId: '',
  computerName: '',
  path: '',
  os: OsType.WIN,
  exe,
  pathData: null,
  pathBios: null,
  pathCores: null,
  pathSaves: null,
  enabled: true,
  primary: true,
  emulator: null,
  cores: [],
  biosStatus: null,
})
