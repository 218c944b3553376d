// Gathers all that the in-app emulator needs to start a game. What can be asked for at the same time is: the player waits.
import { basename, dirname, isAbsolute, relative, sep } from 'node:path'
import type {
  LauncherDescriptor,
  LaunchSession,
  RetroarchConfig,
  RetroarchCoreConfig,
  System,
  UserFile,
} from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { loggerGet } from '../../system/LoggerApi'
import { coreOfFile } from '../launchers/coreOfFile'
import type { LauncherServices } from '../launchers/LauncherBase'
import { webBiosFilesGet } from './webBiosFiles'
import { retroAchievementsConfigGet, webConfigGet } from './webConfig'
import { coreKeyGet, coreScriptOf, webCoreFind } from './webCoreFind'
import { webInputProfileGet, webRemapFilesGet } from './webInputProfile'

/** Raises an error whose text the player can read. */
export async function webSessionPrepare(
  services: LauncherServices,
  system: System | null,
  userFile: UserFile,
  userEmulator: LauncherDescriptor,
): Promise<LaunchSession> {
  const { apiVantor, apiLocalStorage } = services
  const { systemCode } = userFile
  const core = coreOfFile(userEmulator.cores ?? [], userFile)
  if (!core) throw new Error(`No selected VANTOR core for ${systemCode}`)
  const coreKey = coreKeyGet(core, systemCode)
  const [wasmPath, folderPath, biosFiles, profile, config] = await Promise.all([
    webCoreFind(services, core, userEmulator, coreKey),
    folderPathGet(services, userFile),
    webBiosFilesGet(apiVantor, systemCode, system),
    webInputProfileGet(apiVantor, userFile, coreKey),
    webConfigGet(apiVantor, userEmulator, core.id, coreKey, systemCode),
  ])
  const romPath = romPathGet(folderPath, userFile.path)
  if (!romPath) throw new Error(`Invalid ROM path for web launch: "${userFile.path}"`)
  const isHardcore = config.webPrefs.retroAchievementsHardcore === true
  const retroarchConfig: RetroarchConfig = {
    ...config.retroarchConfig,
    ...retroAchievementsConfigGet(apiLocalStorage),
    cheevos_hardcore_mode_enable: isHardcore,
    ...(isHardcore && {
      savestate_auto_load: false,
      rewind_enable: false,
      cheat_enable: false,
      apply_cheats_after_load: false,
    }),
  }
  const retroarchCoreConfig: RetroarchCoreConfig = { ...config.retroarchCoreConfig }
  const { emulatorCore } = core
  const installedRevision = core.installedPackageRevision ?? null
  const catalogRevision = emulatorCore?.packageRevision ?? 0
  const sramFileName = sramFileNameOf(systemCode, romPath)
  const about = `userFileId=${userFile.id} system=${systemCode} core=${coreKey}`
  loggerGet().info(
    `[SRAM][launch] VANTOR web session prepared ${about} expectedSramFileName=${sramFileName} romPath=${romPath}`,
  )
  return {
    launcherMode: 'WEB',
    launcherName: 'VANTOR',
    launcherKey: 'vantor',
    userFileId: userFile.id ?? null,
    userEmulatorId: userEmulator.id ?? null,
    userEmulatorCoreId: core.id ?? null,
    systemCode: systemCode ?? null,
    web: {
      romPath,
      sramFileName,
      // With the folder's id: two folders of a system may hold files of the same name.
      romStaticPath: `/static/${encodeURIComponent(systemCode)}/${encodeURIComponent(userFile.folderId)}`,
      romDirectoryPath: folderPath,
      coreStaticPath: `/cores/${encodeURIComponent(core.id)}`,
      coreDirectoryPath: slashed(dirname(wasmPath)),
      coreJsFile: basename(coreScriptOf(wasmPath)),
      coreWasmFile: basename(wasmPath),
      coreKey,
      corePackageRevision: installedRevision,
      catalogPackageRevision: catalogRevision,
      coreUpdateAvailable: core.updateAvailable ?? catalogRevision > (installedRevision ?? 0),
      hideMouseCursor: profile !== null,
      coreOptionsDirectoryName: emulatorCore?.title || core.pathCore || emulatorCore?.pathCore || coreKey,
      biosFiles,
      remapFiles: webRemapFilesGet(coreKey, profile),
      retroarchConfig,
      retroarchCoreConfig,
    },
    preparedAt: new Date().toISOString(),
  }
}

const slashed = (path: string) => path.replaceAll(sep, '/')

async function folderPathGet({ apiVantor }: LauncherServices, { folderId }: UserFile): Promise<string> {
  const folder = serviceAnswerOrThrow(await apiVantor.userFolderGet(folderId), 'The folder of the game is not known.')
  return folder?.path ?? ''
}

/** The file's way from its folder, with "/" between the parts. Null when it does not lie in it. */
export function romPathGet(folderPath: string, path: string): string | null {
  const way = folderPath && path ? slashed(relative(folderPath, path)) : ''
  return !way || way === '..' || way.startsWith('../') || isAbsolute(way) ? null : way
}

/** The battery save is named after what the core opens. */
export function sramFileNameOf(systemCode: string, launchPath: string): string {
  const name = launchPath.split('/').filter(Boolean).at(-1) ?? 'game.rom'
  const dot = name.lastIndexOf('.')
  return (dot > 0 ? name.slice(0, dot) : name) + (systemCode === 'SEGACD' ? '.brm' : '.srm')
}
