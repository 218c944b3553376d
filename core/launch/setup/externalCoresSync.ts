// Players may manage RetroArch's cores in a folder of their own. Vantor then only registers those that the catalogue lists.
// When they give the cores back, those in RetroArch's own folder are registered in the same way.
import { readdir, stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { ExternalCoresSyncResult } from '../../../common/channel/emulator'
import type { EmulatorCore, LaunchEmulator } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { folderAccessCheck } from '../../files/folders/folderChecks'
import { loggerGet } from '../../system/LoggerApi'

interface ExternalCoresSync {
  userEmulator: LaunchEmulator
  folder: string
  catalogCores: EmulatorCore[]
  vantor: Pick<VantorApi, 'userEmulatorCoreCreate' | 'userEmulatorCoreDelete'>
  savePathDefaultGet(core: EmulatorCore): Promise<string | null>
  /** Whether Vantor has put this file there. */
  isInstalled(path: string): Promise<boolean>
  /** Throws when the player does not want them. */
  onCoresFound(paths: string[]): Promise<void>
}

interface CoreMatches {
  pathByCore: Map<EmulatorCore, string>
  unmatchedFiles: string[]
}

/** Registers the cores that lie in the folder, and forgets those that do not. No file is touched. */
export async function externalCoresSync(sync: ExternalCoresSync): Promise<ExternalCoresSyncResult> {
  const { userEmulator, folder, catalogCores, vantor } = sync
  if (userEmulator.emulator?.path?.toLowerCase() !== 'retroarch')
    throw new Error('External core folders are only supported for RetroArch')
  const { accessible, error } = await folderAccessCheck(folder)
  if (!accessible) throw new Error(error || 'The selected cores folder is not accessible')

  const known = catalogCores.filter(({ os, core }) => os === userEmulator.os && core)
  const { pathByCore, unmatchedFiles } = await coresFind(folder, known)
  if (pathByCore.size) await sync.onCoresFound([...pathByCore.values()])
  await Promise.all([...pathByCore].map(([core, path]) => coreRegister(core, path, sync)))
  const coreIds = new Set([...pathByCore.keys()].map(({ id }) => id))
  const gone = userEmulator.cores.filter(({ coreId }) => !coreIds.has(coreId))
  await Promise.all(gone.map(async ({ id }) => serviceAnswerOrThrow(await vantor.userEmulatorCoreDelete(id))))

  const [matched, deregistered] = [pathByCore.size, gone.length]
  loggerGet().info(
    `External RetroArch cores synced: path=${folder} matched=${matched} deregistered=${deregistered} unmatched=${unmatchedFiles.length}`,
  )
  return { matched, deregistered, unmatchedFiles }
}

async function coresFind(folder: string, catalogCores: EmulatorCore[]): Promise<CoreMatches> {
  const coreByFile = new Map<string, EmulatorCore>()
  for (const core of catalogCores.toSorted((a, b) => a.core.localeCompare(b.core))) {
    const name = basename(core.core).toLowerCase()
    if (!coreByFile.has(name)) coreByFile.set(name, core)
  }
  const names = (await readdir(folder)).filter((name) => /\.(dll|so|dylib)$/i.test(name))
  const pathByCore = new Map<EmulatorCore, string>()
  const unmatchedFiles: string[] = []
  for (const name of names.sort((a, b) => a.localeCompare(b))) {
    const path = join(folder, name)
    // A broken link counts as a file that the catalogue does not know.
    const stats = await stat(path).catch(() => null)
    if (stats && !stats.isFile()) continue
    const core = stats && coreByFile.get(name.toLowerCase())
    if (core && !pathByCore.has(core)) pathByCore.set(core, path)
    else unmatchedFiles.push(name)
  }
  return { pathByCore, unmatchedFiles }
}

async function coreRegister(
  core: EmulatorCore,
  path: string,
  { userEmulator, vantor, savePathDefaultGet, isInstalled }: ExternalCoresSync,
) {
  const installed = userEmulator.cores.find(({ coreId }) => coreId === core.id)
  const answer = await vantor.userEmulatorCoreCreate({
    os: userEmulator.os,
    emulatorId: userEmulator.emulatorId,
    userEmulatorId: userEmulator.id,
    coreId: core.id,
    path,
    pathCore: core.pathCore,
    pathSaves: installed?.pathSaves || (await savePathDefaultGet(core)),
    // Revision 0 marks a core that Vantor neither updates nor removes. Of its own ones the revision is forgotten: the
    // first brings the offer of an update.
    installedPackageRevision: !userEmulator.pathCores?.trim() && (await isInstalled(path)) ? 1 : 0,
    primary: false,
  })
  serviceAnswerOrThrow(answer)
}
