import { OsType, SystemCodeType } from '../../../common/enumerations'
import { isSteamAddress, STEAM_FOLDER_ID } from '../../../common/library/steamGames'
import type {
  Id,
  LaunchEmulator,
  LauncherChoice,
  LauncherDescriptor,
  UserEmulatorsResponse,
  UserFile,
} from '../../../common/records'
import type { EmulatorMissing } from './emulatorsMissingFind'

export interface LauncherSources {
  userEmulators: LaunchEmulator[]
  launcherChoiceBySystem: UserEmulatorsResponse['launcherChoiceBySystem']
  launcherChoiceByGame: UserEmulatorsResponse['launcherChoiceByGame']
  emulatorsMissing: EmulatorMissing[]
}

export type LaunchableFile = Pick<
  UserFile,
  'overrideUserEmulatorId' | 'overrideUserEmulatorCoreId' | 'gameId' | 'systemCode' | 'path' | 'folderId'
>

/** A launcher choice names an `emulatorExe` or a user emulator; this type has the members of both forms. */
export interface LauncherChoiceFields {
  emulatorExe?: string
  userEmulatorId?: Id
  userEmulatorCoreId?: Id | null
}

export const launcherChoiceFields = (choice: LauncherChoice | undefined): LauncherChoiceFields => ({ ...choice })

/** What runs a file on this computer. Null where nothing does, and where its emulator or core is gone. */
export function launcherResolve(sources: LauncherSources, file: LaunchableFile): LauncherDescriptor | null {
  const missing = launcherMissingFind(sources, file)
  if (!missing) return launcherChosen(sources, file)
  const again = againFind(sources, missing)
  return again ? emulatorForSystem(again, file.systemCode) : null
}

/** The in-app emulator for a file, whatever the player has chosen to run it. */
export function webLauncherResolve(sources: LauncherSources, file: LaunchableFile): LauncherDescriptor | null {
  const chosen = launcherResolve(sources, file)
  if (chosen?.os === OsType.WEB) return chosen
  const able = sources.userEmulators
    .filter(({ os }) => os === OsType.WEB)
    .map((emulator) => emulatorForSystem(emulator, file.systemCode))
  return able.find((emulator) => emulator !== null) ?? null
}

/** The emulator that should run a file, where its program or core is gone. */
export function launcherMissingFind(sources: LauncherSources, file: LaunchableFile): EmulatorMissing | undefined {
  const { userEmulators, emulatorsMissing } = sources
  if (emulatorsMissing.length === 0) return undefined
  const gone = emulatorsMissing.filter(({ isAppManaged }) => isAppManaged).map(({ userEmulator }) => userEmulator)
  // These still have the cores that are gone.
  const chosen = launcherChosen({ ...sources, userEmulators: [...gone, ...userEmulators] }, file)
  const coreChosen = chosen?.cores[0]
  const missing = emulatorsMissing.find(
    ({ userEmulator, core }) => userEmulator.id === chosen?.id && (!core || core.id === coreChosen?.id),
  )
  return missing?.isAppManaged && againFind(sources, missing) ? { ...missing, core: coreChosen } : missing
}

/** An emulator that was installed again may lie in another folder, and the service then holds two records of it. */
const againFind = (sources: LauncherSources, { userEmulator }: EmulatorMissing) =>
  isMissing(sources, userEmulator.id)
    ? sources.userEmulators.find(
        ({ id, emulatorId }) => emulatorId === userEmulator.emulatorId && !isMissing(sources, id),
      )
    : undefined

const isMissing = ({ emulatorsMissing }: LauncherSources, id: Id) =>
  emulatorsMissing.some(({ userEmulator, core }) => !core && userEmulator.id === id)

/** The file's own launcher, else the one chosen for its game, for its system, else what its kind implies. */
function launcherChosen(sources: LauncherSources, file: LaunchableFile): LauncherDescriptor | null {
  const launcher =
    overrideResolve(sources.userEmulators, file) ??
    (file.gameId ? launcherChoiceResolve(sources.userEmulators, sources.launcherChoiceByGame[file.gameId]) : null) ??
    launcherChoiceResolve(sources.userEmulators, sources.launcherChoiceBySystem[file.systemCode]) ??
    pcLauncherResolve(file)
  // Where all PC games are started natively, those of Steam still need Steam: their path is no program.
  return launcher?.exe === 'native' && isOfSteam(file) ? pseudoLauncherCreate('steam') : launcher
}

/** The path of an installed Steam game is its folder. */
const isOfSteam = ({ folderId, path }: LaunchableFile) => folderId === STEAM_FOLDER_ID || isSteamAddress(path ?? '')

function overrideResolve(emulators: LaunchEmulator[], file: LaunchableFile): LauncherDescriptor | null {
  const emulator = emulators.find(({ id }) => id === file.overrideUserEmulatorId)
  if (!emulator) return null
  return corePromote(emulator, file.overrideUserEmulatorCoreId) ?? emulatorForSystem(emulator, file.systemCode)
}

const emulatorForSystem = (emulator: LaunchEmulator, systemCode: string) =>
  standaloneOnly(emulator) ?? corePromote(emulator, coreForSystem(emulator, systemCode))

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
  if (isOfSteam(file)) return pseudoLauncherCreate('steam')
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
