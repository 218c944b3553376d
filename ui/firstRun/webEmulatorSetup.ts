// Installs the in-app emulator and its default cores, which every new player gets.
import { JobType } from '../../common/enumerations'
import type { Emulator, EmulatorCore, Id, JobToast, LaunchEmulator } from '../../common/records'
import { installedCoreOf } from '../emulators/cores/installedCoreOf'
import { isInAppEmulator } from '../emulators/emulatorKinds'
import { emulatorInstallRun } from '../emulators/install/emulatorInstallRun'
import { accountGuard } from '../state/account/accountStores'
import { type UserEmulatorState, useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { jobRun } from '../state/jobs/jobFollow'
import { welcomeDefaultCores } from './welcomeSystems'

/** The wizard shows the end of its jobs on the page, so they raise no toasts. */
export const TOASTS_OF_WIZARD: JobToast = { success: false, failed: false }

type Emulators = Pick<UserEmulatorState, 'availableEmulators' | 'userEmulators'>

export const webEmulatorGet = ({ availableEmulators }: Emulators): Emulator | undefined =>
  availableEmulators.find(isInAppEmulator)

export const defaultCoresGet = (webEmulator: Emulator | undefined): EmulatorCore[] =>
  (webEmulator?.cores ?? []).filter(({ id }) => welcomeDefaultCores.some(({ coreId }) => coreId === id))

export const userWebEmulatorGet = ({ userEmulators }: Emulators): LaunchEmulator | undefined =>
  userEmulators.find(({ emulator }) => emulator && isInAppEmulator(emulator))

export const isWebCoreInstalled = (userEmulator: LaunchEmulator | undefined, coreId: Id): boolean =>
  userEmulator !== undefined && installedCoreOf(coreId, userEmulator) !== undefined

/** Installs the missing parts. Jobs that an earlier attempt has queued are awaited, not queued again. */
export async function webEmulatorSetup(): Promise<void> {
  const isCurrentAccount = accountGuard()
  const store = useUserEmulatorStore.getState
  if (!store().isLoaded) await store().refreshEmulators()
  if (!store().isLoaded) throw new Error('Your emulators could not be loaded.')
  const webEmulator = webEmulatorGet(store())
  if (!webEmulator) throw new Error('Failed to start Vantor setup.')

  const userEmulator = userWebEmulatorGet(store()) ?? (await emulatorInstallRun(webEmulator, TOASTS_OF_WIZARD))
  if (!isCurrentAccount()) return
  const coresMissing = defaultCoresGet(webEmulator).filter(({ id }) => !isWebCoreInstalled(userEmulator, id))
  await Promise.all(
    coresMissing.map((core) =>
      jobRun({
        type: JobType.EMULATOR_CORE_INSTALL,
        systemCode: null,
        options: { core, userEmulator },
        toast: TOASTS_OF_WIZARD,
      }),
    ),
  )
}
