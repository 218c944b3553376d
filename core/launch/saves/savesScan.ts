// Saves that the player made before he had this program, or without it, go to the cloud, too. One goes up only when the
// cloud has none for its game, or when it was changed here since the last exchange: an old file must not become the
// newest save.
import { existsSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { InstalledUserEmulator, LauncherDescriptor, UserFile } from '../../../common/records'
import { apiListOrThrow, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { SaveScanTarget } from '../../../workers/protocol/WorkerJobs'
import { loggerGet } from '../../system/LoggerApi'
import type { WorkerRun } from '../../system/workerRun'
import type { LauncherServices } from '../launchers/LauncherBase'
import { emulatorPathNormalize, launcherCreate } from '../launchers/launcherKeys'
import { MEMORY_CARDS, memoryCardTarget } from './memoryCardSync'
import { type SaveTarget, saveExchangeAfter } from './saveExchange'
import { gameSaveTarget } from './saveSync'

export async function userFileSavesScan(services: LauncherServices, workerRun: WorkerRun) {
  const { apiVantor } = services
  const { installedUserEmulators, installCatalog } = serviceAnswerOrThrow(await apiVantor.userEmulatorsGet())
  const installs = installedUserEmulators.map((install) => {
    const catalog = installCatalog.emulators.find(({ id }) => id === install.emulatorId)
    return { install, launcher: launcherCreate(emulatorPathNormalize(catalog?.path ?? ''), services) }
  })
  const targets = installs.flatMap(({ install, launcher }): SaveScanTarget[] => {
    const scope = launcher.saveFileScope
    if (scope !== 'PER_ROM_FILE' && scope !== 'PER_ROM_FOLDER') return []
    const rule = {
      scope,
      extensions: [...launcher.saveFileExtensionsGet()],
      isNumbered: launcher.isSaveOf('a_1.mcd', 'a'),
    }
    return [install, ...install.installedCores].flatMap(({ pathSaves, supportedSystems }) =>
      pathSaves && existsSync(pathSaves) ? [{ ...rule, pathSaves, systemCodes: supportedSystems }] : [],
    )
  })
  const userFiles = await filesLoad(services, [...new Set(targets.flatMap(({ systemCodes }) => systemCodes))])
  const { fileMatches } = await workerRun('userFileSavesScan', {
    targets,
    userFiles: userFiles.map(({ id, path, catalogId, systemCode }) => ({ id, path, catalogId, systemCode })),
  })
  loggerGet().info(
    `[userFileSavesScan] targets=${targets.length} files=${userFiles.length} matched=${fileMatches.length}`,
  )

  const filesById = new Map(userFiles.map((file) => [file.id, file]))
  let [files, cards] = [0, 0]
  for (const { userFileId, folder, names } of fileMatches) {
    const file = filesById.get(userFileId)!
    const isFolder = names[0]!.includes('/')
    const target = gameSaveTarget(services, file, { isFolder, isImported: true })
    if (await scannedSend({ ...target, localFind: async () => ({ folder, names }) }, services)) files++
  }
  for (const { install, launcher } of installs)
    for (const card of launcher.saveFileScope === 'PER_EMULATOR' ? MEMORY_CARDS : []) {
      if (!install.pathSaves || !existsSync(join(install.pathSaves, card.fileName))) continue
      const target = memoryCardTarget(services, emulatorOf(install), install.pathSaves, card)
      if (await scannedSend(target, services)) cards++
    }
  return { fileMatches: files, emulatorMatches: cards }
}

const emulatorOf = ({ userEmulatorId: id, emulatorId, os, exe }: InstalledUserEmulator) =>
  ({ id, emulatorId, os, exe }) as Pick<LauncherDescriptor, 'id' | 'emulatorId' | 'os' | 'exe'>

/** One save that cannot be sent does not keep the others here. */
async function scannedSend<CloudSave extends { id: string; urlSave: string }>(
  target: SaveTarget<CloudSave>,
  services: LauncherServices,
): Promise<boolean> {
  try {
    return await saveExchangeAfter(target, services)
  } catch (error) {
    loggerGet().warn(`[userFileSavesScan] upload failed ${basename(target.name)}: ${(error as Error).message}`)
    return false
  }
}

async function filesLoad({ apiVantor }: LauncherServices, systemCodes: UserFile['systemCode'][]): Promise<UserFile[]> {
  const files: UserFile[] = []
  for (const systemCode of systemCodes) {
    const answer = await apiVantor.userFilesForSaveMatchingGet({ systemCode })
    files.push(...apiListOrThrow<UserFile>(answer, `The files of ${systemCode} could not be loaded.`))
  }
  return files
}
