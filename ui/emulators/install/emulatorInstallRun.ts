import { JobType } from '../../../common/enumerations'
import type { Emulator, JobRequest, JobToast, LaunchEmulator } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { jobRun } from '../../state/jobs/jobFollow'
import { webEmulatorRegistration } from '../emulatorJobs'
import { isWebEmulator } from '../emulatorKinds'

/** The service may list a new installation only a moment after it was stored. */
const LISTED_WAITS_MS = [0, 250, 750, 1500]

/**
 * The job that installs an emulator, or registers the in-app one. Null when the emulator has no install folder on this
 * computer.
 */
export async function emulatorInstallRequest(emulator: Emulator): Promise<JobRequest | null> {
  if (isWebEmulator(emulator)) return webEmulatorRegistration(emulator)
  const paths = await ipc.apiEmulator.installPathsGet(emulator)
  return paths.pathBase ? { type: JobType.EMULATOR_INSTALL, systemCode: null, options: { emulator, ...paths } } : null
}

/** Installs an emulator and ends when the emulator store lists it. Throws when it does not. */
export async function emulatorInstallRun(emulator: Emulator, toast?: JobToast): Promise<LaunchEmulator> {
  const request = await emulatorInstallRequest(emulator)
  if (!request) throw new Error(`${emulator.title} cannot be installed on this computer.`)
  await jobRun({ ...request, toast })
  for (const waitMs of LISTED_WAITS_MS) {
    await new Promise((resolve) => setTimeout(resolve, waitMs))
    await useUserEmulatorStore.getState().refreshEmulators()
    const { userEmulators } = useUserEmulatorStore.getState()
    const userEmulator = userEmulators.find(({ emulatorId }) => emulatorId === emulator.id)
    if (userEmulator) return userEmulator
  }
  const { loadError: cause } = useUserEmulatorStore.getState()
  throw new Error(`${emulator.title} was installed, but is not among your emulators.`, { cause })
}
