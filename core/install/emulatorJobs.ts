// The jobs that install, register, uninstall and deregister emulators.
import { basename, dirname } from 'node:path'
import type { Emulator, LaunchEmulator } from '../../common/records'
import { serviceAnswerOrThrow, serviceContentOrThrow } from '../../common/serviceAnswer'
import { type JobExecution, type JobServices, type QueuedJob, resultsOf } from '../jobs/executions/JobExecution'
import { documentsFolderRead } from '../system/documentsFolder'
import { loggerGet } from '../system/LoggerApi'
import { installedEmulatorGet, partRenew } from './installedParts'

interface InstallOptions {
  emulator: Emulator
  pathBase: string | null
  pathData: string | null
}

const installOptionsOf = ({ options }: QueuedJob) => options as unknown as InstallOptions

export const emulatorInstall: JobExecution = async (job, services) => {
  const { emulator: emulatorGiven, pathBase, pathData } = installOptionsOf(job)
  const emulator = await partRenew(services.vantor, emulatorGiven)
  const result = await services.workers.emulatorInstall(emulator, pathBase, pathData)
  if (!result.success) throw new Error(result.error || 'Emulator installation failed')
  const { pathBase: path, pathData: data } = result
  const hasSaves = await services.emulatorSetup.savesReturn(emulator, path, data)
  await emulatorStore(emulator, path, data, services)
  return resultsOf(hasSaves && `Saves of your earlier ${emulator.title} are back in their place.`)
}

/** The emulator is the player's own, or runs in the page: nothing is downloaded. */
export const emulatorRegister: JobExecution = async (job, services) => {
  const { emulator, pathBase, pathData = null } = installOptionsOf(job)
  await emulatorStore(emulator, pathBase ?? '', pathData, services)
}

async function emulatorStore(
  emulator: Emulator,
  path: string,
  pathDataProposed: string | null,
  { emulatorSetup, vantor }: JobServices,
) {
  // The player's own emulator may keep its data there.
  await documentsFolderRead()
  const pathData = await emulatorSetup.pathDataSettle(emulator, path, pathDataProposed)
  await emulatorSetup.configFilesBootstrapForInstall(emulator, path, pathData)
  const answer = await vantor.userEmulatorCreate({
    os: emulator.os,
    emulatorId: emulator.id,
    path,
    pathData,
    pathSaves: await emulatorSetup.savePathDefaultGetForInstall(emulator, path, pathData),
    exe: emulator.exe,
    pathBios: null,
  })
  serviceContentOrThrow(answer, 'Emulator registration failed')
  if (path && emulator.exe) emulatorSetup.emulatorKnow(emulator, path, pathData)
}

const userEmulatorOf = ({ options }: QueuedJob) => options.userEmulator as LaunchEmulator

export const emulatorUninstall: JobExecution = async (job, services) => {
  const { id, path } = userEmulatorOf(job)
  loggerGet().info(`Uninstalling emulator (deleting files): ${path}`)
  const { installed, emulator } = await installedEmulatorGet(services.vantor, id)
  if (path !== installed.path) throw new Error(`${installed.title} is not installed in ${path}`)
  // An emulator that the catalogue no longer lists is known by the folder above that of its version.
  const name = emulator?.path || basename(dirname(path))
  // While the service refuses, the emulator stays whole. Its saves are sent by its record, so they go first.
  let kept: string | null = null
  const prepare = async () => {
    kept = await services.emulator.savesSecure(installed, name)
    serviceAnswerOrThrow(await services.vantor.userEmulatorDelete(id))
  }
  const result = await services.workers.emulatorRemove(path, name, prepare)
  if (!result.success) throw new Error(result.error || 'Emulator removal failed')
  return resultsOf(kept && `Copies of what you have saved with ${installed.title} are in ${kept}`)
}

export const emulatorDeregister: JobExecution = async (job, { vantor }) => {
  const { id, path } = userEmulatorOf(job)
  loggerGet().info(`Deregistering emulator (keeping files): ${path}`)
  serviceAnswerOrThrow(await vantor.userEmulatorDelete(id))
}
