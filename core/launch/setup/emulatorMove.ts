// The folder of an emulator has moved. What this computer has noted of it follows, then the emulator's own settings, and last
// what the service holds: until that is done, its record names the old folder, and everything can be repeated.
import { existsSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { basename, dirname, isAbsolute, join } from 'node:path'
import { OsType } from '../../../common/enumerations'
import type { LaunchEmulator, UserEmulator } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/serviceAnswer'
import { pathExists } from '../../files/folders/folderChecks'
import { type FolderMove, folderMoveCreate } from '../../files/folders/folderMove'
import { pathInside } from '../../files/folders/pathInside'
import type { InstalledFiles } from '../../install/InstalledFiles'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { settingsFollow } from './settingsFollow'

interface Emulators {
  services: LauncherServices
  installedFiles: InstalledFiles
  /** Answers a new one for each call: a launcher finds out only once where an emulator keeps its data. */
  launcherGet(userEmulator: LaunchEmulator): EmulatorBase
}

export async function emulatorMove(
  { services, installedFiles, launcherGet }: Emulators,
  userEmulator: LaunchEmulator,
  path: string,
): Promise<LaunchEmulator> {
  const sessionRun = services.apiBase.sessionHold()
  const [folder, folderNow] = [userEmulator, { ...userEmulator, path }].map((place) =>
    programFolderGet(launcherGet(place), place),
  ) as [string, string]
  const hasMoved = isAbsolute(userEmulator.path) && folderNow !== folder
  const [from, to] = renamedFolderGet(folder, folderNow)
  const move: FolderMove = hasMoved ? folderMoveCreate(from, to) : () => null
  /** The emulator writes into its own folder, also when that has none of the old one's data. */
  const follow = (place: string | null) => (place && isAbsolute(place) && move(place)) || place
  const followFound = (place: string | null) =>
    place && existsSync(place) && !existsSync(follow(place)!) ? place : follow(place)
  const changes: Partial<UserEmulator> = {
    path: folderNow,
    pathData: follow(userEmulator.pathData),
    pathSaves: follow(userEmulator.pathSaves),
    pathBios: followFound(userEmulator.pathBios),
    pathCores: followFound(userEmulator.pathCores),
  }
  const cores = userEmulator.cores.map((core) => ({
    core,
    path: followFound(core.path)!,
    pathSaves: follow(core.pathSaves),
  }))
  const coreFolders = new Map(cores.map(({ core, path }) => [dirname(core.path), dirname(path)]))

  if (services.programs.has(launcherGet(userEmulator).programPathGet(userEmulator))) services.programs.follow(move)
  services.settingsNotes.follow(move)
  for (const [before, now] of coreFolders)
    if (now !== before)
      for (const name of existsSync(now) ? await readdir(now) : [])
        installedFiles.follow(join(before, name), join(now, name))
  await services.saves.folders.follow(move)
  const moved = { ...userEmulator, ...changes }
  if (hasMoved) await settingsFollow(launcherGet(moved), moved, from, to)

  await sessionRun(async () => {
    for (const { core, path, pathSaves } of cores) {
      if (path === core.path && pathSaves === core.pathSaves) continue
      const { os, emulatorId, userEmulatorId, coreId } = core
      const record = { os, emulatorId, userEmulatorId, coreId, path, pathSaves }
      serviceContentOrThrow(await services.apiVantor.userEmulatorCoreCreate(record), 'The change could not be stored.')
    }
    const answer = await services.apiVantor.userEmulatorUpdate(userEmulator.id, changes)
    serviceContentOrThrow(answer, 'The change could not be stored.')
  })
  loggerGet().info(`${userEmulator.exe} has moved from ${folder} to ${folderNow}`)
  return moved
}

/**
 * In a home or disk that has another name now, more has moved than the emulator's own folder: its saves and cores may lie
 * elsewhere in there. Answers that home or disk, and for any other move the emulator's folder.
 */
function renamedFolderGet(from: string, to: string): [from: string, to: string] {
  let [above, aboveNow] = [from, to]
  while (basename(above) && basename(above) === basename(aboveNow))
    [above, aboveNow] = [dirname(above), dirname(aboveNow)]
  const isDrive = dirname(above) === above
  const isRenamed = !existsSync(above) && (isDrive || dirname(above) === dirname(aboveNow))
  return isRenamed ? [above, aboveNow] : [from, to]
}

/** The folder in which the launcher finds the program: of RetroArch, players may have named the one of its cores. */
function programFolderGet(launcher: EmulatorBase, { path, exe }: LaunchEmulator): string {
  const names = exe.split(/[\\/]/).filter(Boolean)
  return join(launcher.programPathGet({ path, exe }), ...names.map(() => '..'))
}

/**
 * Where an emulator that Vantor has installed lies now, if all of Vantor's data have moved along, as under another home.
 * Null for any other.
 */
export async function dataMoveFind({ path, exe, os }: LaunchEmulator, userDataFolder: string) {
  const [, dataFolder, below] = /^(.*)[\\/]emulators[\\/](.+)$/s.exec(path) ?? []
  if (!below || basename(dataFolder!) !== basename(userDataFolder)) return null
  const now = pathInside(join(userDataFolder, 'emulators'), below)
  const isThere = now && (await pathExists(os === OsType.WEB ? now : join(now, exe)))
  if (!isThere || (await pathExists(path))) return null
  return { path: now, move: folderMoveCreate(dataFolder!, userDataFolder) }
}
