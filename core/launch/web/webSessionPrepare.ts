// Gathers everything that a web launch needs. Independent requests run at the same time, since the player waits.
import { randomUUID } from 'node:crypto'
import { stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { SystemCodeType } from '../../../common/enumerations'
import type {
  LauncherDescriptor,
  LaunchSession,
  RetroarchConfig,
  RetroarchCoreConfig,
  UserFile,
} from '../../../common/records'
import { isServiceFailure, SERVICE_BUSY, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { loggerGet } from '../../system/LoggerApi'
import { coreOfFile } from '../launchers/coreOfFile'
import type { LauncherServices } from '../launchers/LauncherBase'
import { type LaunchRom, mameParentFind } from './mameParentFind'
import { romPathGet, slashed } from './romPathGet'
import { cheatsAddon, inputProfileAddon, shaderAddon, type WebAddon, webEmulatorAddonsCreate } from './webAddons'
import { webBiosFilesGet } from './webBiosFiles'
import { cheatSetsGet, webCheatsCreate } from './webCheats'
import { retroAchievementsConfigGet, webConfigGet } from './webConfig'
import { coreKeyGet, coreScriptOf, webCoreFind } from './webCoreFind'
import { discFilesGet, webDiscsCreate } from './webDiscs'
import { webInputProfileGet, webRemapFilesGet } from './webInputProfile'

/** The local HTTP server answers every program of the computer, also those of other users: only the page knows this part. */
const STATIC_KEY = randomUUID()

/**
 * Spread last into the configuration, so a stored rewind_enable of true can't win in hardcore
 * mode. The add-ons are merged even later, which is why the cheats add-on must be left out in that
 * mode: it would switch cheat_enable on again.
 */
const HARDCORE_CONFIG: RetroarchConfig = {
  savestate_auto_load: false,
  rewind_enable: false,
  cheat_enable: false,
  apply_cheats_after_load: false,
}
const HARDCORE_FBNEO: RetroarchCoreConfig = {
  'fbneo-allow-patched-romsets': 'disabled',
  'fbneo-cheat': 'disabled',
  'fbneo-cheats': 'disabled',
}

/** Throws an error whose text the player can read. */
export async function webSessionPrepare(
  services: LauncherServices,
  userFile: UserFile,
  userEmulator: LauncherDescriptor,
): Promise<LaunchSession> {
  const { apiVantor, apiLocalStorage, resourcesFolder } = services
  const { systemCode } = userFile
  const core = coreOfFile(userEmulator.cores ?? [], userFile)
  if (!core) throw new Error(`No selected VANTOR core for ${systemCode}`)
  // Must be known before the requests start, as three of them depend on it.
  const coreKey = coreKeyGet(core, systemCode)
  // The first rejection ends the launch with its error. Parts that the game can do without must
  // therefore handle failure themselves, as discFilesGet does with an empty list and
  // webInputProfileGet by falling back to the file's own game record. The names on the left follow
  // the order of the calls.
  const [wasmPath, folderPath, biosFiles, profile, config, cheatSets, discFiles] = await Promise.all([
    webCoreFind(services, core, userEmulator, coreKey),
    folderPathGet(services, userFile),
    webBiosFilesGet(apiVantor, systemCode),
    webInputProfileGet(apiVantor, userFile, coreKey),
    webConfigGet(apiVantor, userEmulator, core.id, coreKey, systemCode),
    cheatSetsGet(apiVantor, userFile),
    discFilesGet(apiVantor, userFile),
  ])
  // Checked before the path is joined or looked up on disk, so a file outside the folder ends
  // here, whether it exists or not.
  const romPathOwn = romPathGet(folderPath, userFile.path)
  if (!romPathOwn) throw new Error(`Invalid ROM path for web launch: "${userFile.path}"`)
  const isArcade = systemCode === SystemCodeType.MAME
  const rom: LaunchRom = isArcade
    ? await mameParentFind(folderPath, romPathOwn, resourcesFolder)
    : { romPath: romPathOwn }
  // Comes after the search for a parent, since an arcade game's own archive may be missing while
  // another one holds it. The message names the recorded path, which is the one the player knows.
  if (!(await isFile(join(folderPath, rom.romPath)))) throw new Error(`The game's file is missing: ${userFile.path}`)
  const discs = webDiscsCreate(discFiles, userFile, folderPath)
  // Names the save file. For a set of discs the playlist's name is used, so "Saga (Disc 2).chd"
  // saves to "Saga.srm" and all discs share one save.
  const launchName = nameOf(rom.romLaunchFileName ?? discs?.m3uFileName ?? rom.romPath)

  const achievementsConfig = retroAchievementsConfigGet(apiLocalStorage)
  // Without a RetroAchievements account, hardcore mode would take save states and cheats away for nothing.
  const isHardcore = config.webPrefs.retroAchievementsHardcore === true && achievementsConfig.cheevos_enable === true
  // Later spreads win: the account's values replace stored ones, and the hardcore values replace
  // both. When isHardcore is false, spreading it adds nothing.
  const retroarchConfig: RetroarchConfig = {
    ...config.retroarchConfig,
    ...achievementsConfig,
    cheevos_hardcore_mode_enable: isHardcore,
    ...(isHardcore && HARDCORE_CONFIG),
  }
  // Unlike launchName, this leaves the playlist out: for disc 2 of a set it is "Saga (Disc 2)",
  // not "Saga". Cheat files are named after it.
  const gameName = nameOf(rom.romLaunchFileName ?? rom.romPath)
  const coreTitle = core.emulatorCore?.title ?? ''
  const cheats = webCheatsCreate(cheatSets, isArcade, gameName, coreTitle, retroarchConfig.system_directory)
  const addons: WebAddon[] = [
    config.webPrefs.scaleFx === true ? shaderAddon(resourcesFolder) : {},
    profile ? inputProfileAddon(profile, wasmPath) : {},
    // Cheats are not allowed in hardcore mode.
    cheats && isHardcore ? { cheatsUnavailableInHardcore: true } : cheats ? cheatsAddon(cheats) : {},
  ]
  const webEmulatorAddons = webEmulatorAddonsCreate(addons)
  const { emulatorCore } = core
  // Null means that no revision is recorded. It is passed on as null, but counts as 0 when
  // compared with the catalogue, so a catalogue revision of 2 then reports an update unless the
  // core itself says whether there is one.
  const installedRevision = core.installedPackageRevision ?? null
  const catalogRevision = emulatorCore?.packageRevision ?? 0
  const sramFileName = launchName + (systemCode === SystemCodeType.SEGACD ? '.brm' : '.srm')
  const about = `userFileId=${userFile.id} system=${systemCode} core=${coreKey}`
  loggerGet().info(
    `[SRAM][launch] VANTOR web session prepared ${about} expectedSramFileName=${sramFileName} romPath=${rom.romPath}`,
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
      ...rom,
      sramFileName,
      ...(discs && { multiDisc: discs }),
      // The route contains the folder's id: two folders of a system may hold files of the same name.
      romStaticPath: `/static/${STATIC_KEY}/${encodeURIComponent(systemCode)}/${encodeURIComponent(userFile.folderId)}`,
      romDirectoryPath: folderPath,
      coreStaticPath: `/cores/${STATIC_KEY}/${encodeURIComponent(core.id)}`,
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
      retroarchConfig: Object.assign(retroarchConfig, ...addons.map((addon) => addon.retroarchConfig)),
      retroarchCoreConfig: Object.assign(
        { ...config.retroarchCoreConfig, ...(isHardcore && coreKey === 'fbneo' && HARDCORE_FBNEO) },
        ...addons.map((addon) => addon.retroarchCoreConfig),
      ),
      ...(webEmulatorAddons && { webEmulatorAddons }),
    },
    preparedAt: new Date().toISOString(),
  }
}

/** While the service is away or busy, the folder in which the file lies stands in for that of the library. */
async function folderPathGet({ apiVantor }: LauncherServices, { folderId, path }: UserFile): Promise<string> {
  const answer = await apiVantor.userFolderGet(folderId)
  // A failure without a status counts as 500 and so as an outage. Other failures, such as 404,
  // pass the next line and make serviceAnswerOrThrow end the launch.
  const status = isServiceFailure(answer) ? (answer?.statusCode ?? 500) : 200
  if (status >= 500 || status === SERVICE_BUSY.statusCode) return dirname(path)
  return serviceAnswerOrThrow(answer, 'The folder of the game is not known.')?.path ?? ''
}

/**
 * A failed stat and a folder of that name both give false, so the caller needs no error handling
 * of its own.
 */
const isFile = (path: string) =>
  stat(path).then(
    (found) => found.isFile(),
    () => false,
  )

/** The file's name without its extension. A name whose only dot is the first character has no extension. */
function nameOf(path: string): string {
  // Expects forward slashes. "Folder/Game #1 (50%).nes" gives "Game #1 (50%)", and only the last
  // extension goes: "a.b.zip" gives "a.b".
  const name = path.split('/').at(-1)!
  const dot = name.lastIndexOf('.')
  return dot > 0 ? name.slice(0, dot) : name
}
