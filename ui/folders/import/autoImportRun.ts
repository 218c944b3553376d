// Installs what the systems of an import need, and adds their folders to the library.
import { JobType } from '../../../common/enumerations'
import type { Emulator, Id, JobRequest, LaunchEmulator } from '../../../common/records'
import { isServiceFailure, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { isInAppEmulator } from '../../emulators/emulatorKinds'
import { emulatorInstallRequest, emulatorInstallRun } from '../../emulators/install/emulatorInstallRun'
import { accountGuard } from '../../state/account/accountStores'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import type { AutoImportRow } from './autoImportRows'
import { type ImportCatalog, type ImportTarget, importPlanBuild } from './importPlan'

interface AutoImportResult {
  /** Why the installs, and with them the whole import, came to an end. */
  emulatorQueuedError: string | null
  /** Why single folders were left out. */
  folderWarnings: string[]
}

/** Ends when everything is queued. Installs of front-ends are waited for, because their cores need them. */
export async function autoImportRun(rows: AutoImportRow[], catalog: ImportCatalog): Promise<AutoImportResult> {
  const isCurrentAccount = accountGuard()
  const targets = importPlanBuild(
    rows.map(({ systemCode }) => systemCode),
    catalog,
  )
  const folderWarnings: string[] = []
  try {
    await importInstallsQueue(targets, catalog.userEmulators, isCurrentAccount)
  } catch (error) {
    return { emulatorQueuedError: ipcErrorMessage(error, 'Failed to queue installs'), folderWarnings }
  }
  for (const row of rows) {
    // What is left of the import belongs to nobody who is here.
    if (!isCurrentAccount()) break
    const warning = await folderImport(row)
    if (warning) folderWarnings.push(`${row.folderName}: ${warning}`)
  }
  return { emulatorQueuedError: null, folderWarnings }
}

export async function importInstallsQueue(
  targets: ImportTarget[],
  userEmulators: LaunchEmulator[],
  isCurrentAccount: () => boolean,
): Promise<void> {
  // The in-app emulator goes first: it is there at once, while others are downloaded.
  const frontends = targets
    .filter(({ core }) => core)
    .map(({ emulator }) => emulator)
    .sort((one, other) => Number(isInAppEmulator(other)) - Number(isInAppEmulator(one)))
  const installed = new Map(userEmulators.map((userEmulator) => [userEmulator.emulatorId, userEmulator]))
  for (const emulator of frontends)
    if (!installed.has(emulator.id)) installed.set(emulator.id, await importFrontendEnsure(emulator))

  if (!isCurrentAccount()) return
  // A core or an emulator for several systems is installed once.
  const partsQueued = new Set<Id>()
  for (const { systemCode, emulator, core } of targets) {
    const part = core ?? emulator
    const userEmulator = installed.get(emulator.id)
    const isInstalled = core ? userEmulator?.cores.some(({ coreId }) => coreId === core.id) : userEmulator
    if (isInstalled || partsQueued.has(part.id)) continue
    partsQueued.add(part.id)
    const request: JobRequest | null = core
      ? { type: JobType.EMULATOR_CORE_INSTALL, systemCode, options: { core, userEmulator } }
      : await emulatorInstallRequest(emulator)
    if (request) await ipc.apiJobQueue.jobAdd(request)
  }
}

async function importFrontendEnsure(emulator: Emulator): Promise<LaunchEmulator> {
  try {
    return await emulatorInstallRun(emulator)
  } catch (error) {
    console.error('[AutoImport] A front-end could not be installed:', error)
    const name = isInAppEmulator(emulator) ? 'Vantor emulator' : 'RetroArch'
    throw new Error(`${name} could not be installed or registered. Check the job queue for errors.`)
  }
}

/** Answers why the folder was left out, if it was. */
async function folderImport({ folderPath: path, systemCode }: AutoImportRow): Promise<string | undefined> {
  try {
    const { valid, error } = await ipc.apiFileSystem.folderValidateForLibrary(path, systemCode)
    if (!valid) return error || 'folder validation failed'
    const answer = await ipc.apiVantor.userFoldersGet({ systemCode })
    if (isServiceFailure(answer)) return `could not load library folders for ${systemCode}`
    const folder =
      serviceContentOrThrow(answer).data.find((known) => known.path === path) ??
      serviceContentOrThrow(await ipc.apiVantor.userFolderCreate({ systemCode, path }), 'could not add folder')
    const job = { systemCode, options: { folderId: folder.id } }
    await ipc.apiJobQueue.jobAdd({ type: JobType.SYSTEM_GAMES_SCAN, ...job })
    await ipc.apiJobQueue.jobAdd({ type: JobType.SYSTEM_GAMES_MATCH, ...job })
  } catch (error) {
    return ipcErrorMessage(error)
  }
}
