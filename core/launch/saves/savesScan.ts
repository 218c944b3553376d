// Saves that the player made before he had this program, or without it, go to the cloud, too. One goes up only when the
// cloud has none for its game, or when it was changed here since the last exchange: an old file must not become the
// newest save.
import { existsSync } from 'node:fs'
import type { LaunchCore, LauncherDescriptor, UserFile } from '../../../common/records'
import { apiListOrThrow, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { SaveScanTarget } from '../../../workers/protocol/WorkerJobs'
import { documentsFolderRead } from '../../system/documentsFolder'
import { loggerGet } from '../../system/LoggerApi'
import type { WorkerRun } from '../../system/workerRun'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { emulatorPathNormalize, launcherCreate } from '../launchers/launcherKeys'
import { gameSavePlace, gameSlotOf } from './gameSavePlace'
import type { CloudSlot, SavePlace } from './SavePlace'

export async function userFileSavesScan(services: LauncherServices, workerRun: WorkerRun) {
  const { apiVantor, saves } = services
  await documentsFolderRead()
  const { installedUserEmulators, installCatalog } = serviceAnswerOrThrow(await apiVantor.userEmulatorsGet())
  const launchers: EmulatorBase[] = []
  const emulatorsUnknown = new Set<string>()
  const targets: SaveScanTarget[] = []
  for (const install of installedUserEmulators) {
    const catalog = installCatalog.emulators.find(({ id }) => id === install.emulatorId)
    const launcher = launcherCreate(emulatorPathNormalize(catalog?.path ?? ''), services)
    const userEmulator = { ...install, id: install.userEmulatorId, cores: [] as LaunchCore[] }
    await launcher.init(null, null, userEmulator as Partial<LauncherDescriptor> as LauncherDescriptor)
    const pathSaves = saveFolderFind(launcher)
    if (!pathSaves) continue
    // PLAY asks the player about a folder that only the service's record names.
    if (!launcher.isFolderKnown(pathSaves, install)) {
      loggerGet().warn(`[userFileSavesScan] left out, as it is not known here: ${pathSaves}`)
      if (launcher.supportsSaveFileSync) emulatorsUnknown.add(install.title)
      continue
    }
    launchers.push(launcher)
    const scope = launcher.saveFileScope
    if (scope !== 'PER_ROM_FILE' && scope !== 'PER_ROM_FOLDER') continue
    targets.push({
      scope,
      folderRule: launcher.saveFolderRule,
      extensions: [...launcher.saveFileExtensionsGet()],
      isNumbered: launcher.saveFilesFormatGet('').isNumbered,
      pathSaves,
      systemCodes: install.supportedSystems,
    })
  }
  const userFiles = await filesLoad(services, [...new Set(targets.flatMap(({ systemCodes }) => systemCodes))])
  const { fileMatches } = await workerRun('userFileSavesScan', {
    targets,
    userFiles: userFiles.map(({ id, path, catalogId, systemCode }) => ({ id, path, catalogId, systemCode })),
  })
  loggerGet().info(
    `[userFileSavesScan] targets=${targets.length} files=${userFiles.length} matched=${fileMatches.length}`,
  )

  const filesById = new Map(userFiles.map((file) => [file.id, file]))
  const counts = { fileMatches: 0, emulatorMatches: 0, failures: 0 }
  const queued: { place: SavePlace; kind: 'fileMatches' | 'emulatorMatches' }[] = []
  /** Logs a failure, so that the other saves are still sent. */
  const queue = async (place: SavePlace, kind: 'fileMatches' | 'emulatorMatches', rivals: CloudSlot[] = []) => {
    try {
      if (await saves.foundQueue(place, rivals)) queued.push({ place, kind })
    } catch (error) {
      loggerGet().warn(`[userFileSavesScan] no copy of ${place.title}: ${(error as Error).message}`)
      counts.failures++
    }
  }
  for (const { userFileId, folder, format, rivalIds } of fileMatches) {
    const rivals = rivalIds.map((id) => gameSlotOf(filesById.get(id)!))
    await queue(gameSavePlace(filesById.get(userFileId)!, folder, format), 'fileMatches', rivals)
  }
  for (const launcher of launchers) {
    const places = launcher.saveFileScope === 'PER_EMULATOR' ? launcher.savePlacesGet({} as UserFile) : []
    for (const place of await places) await queue(place, 'emulatorMatches')
  }
  await saves.send()
  for (const { place, kind } of queued) {
    if (saves.isSent(place)) counts[kind]++
    else counts.failures++
  }
  return { ...counts, emulatorsUnknown: [...emulatorsUnknown] }
}

/** The folder that PLAY uses. Those of single games and cores lie in it. */
function saveFolderFind(launcher: EmulatorBase): string | null {
  try {
    const folder = launcher.saveFileFolderResolve({} as UserFile)
    if (folder && existsSync(folder)) return folder
  } catch (error) {
    loggerGet().warn(`[userFileSavesScan] ${(error as Error).message}`)
  }
  return null
}

async function filesLoad({ apiVantor }: LauncherServices, systemCodes: UserFile['systemCode'][]): Promise<UserFile[]> {
  const files: UserFile[] = []
  for (const systemCode of systemCodes) {
    const answer = await apiVantor.userFilesForSaveMatchingGet({ systemCode })
    files.push(...apiListOrThrow<UserFile>(answer, `The files of ${systemCode} could not be loaded.`))
  }
  return files
}
