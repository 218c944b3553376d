import type { Emulator, Id } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

type InstallPaths = Awaited<ReturnType<typeof ipc.apiEmulator.installPathsGet>>

export interface InstallTarget {
  /** The catalogue's entry; missing where it offers none for this computer. */
  available: Emulator | undefined
  /** Missing until the core has told them. */
  paths: InstallPaths | undefined
  /** The core could not tell them. */
  hasFailed: boolean
}

const installPathsLoader = keyedLoaderCreate('Failed to get emulator paths', (emulator: Emulator) =>
  ipc.apiEmulator.installPathsGet(emulator),
)

/** What would be installed, and where. */
export function useInstallTarget(emulatorId: Id): InstallTarget {
  const available = useUserEmulatorStore((state) => state.availableEmulators.find(({ id }) => id === emulatorId))
  const { value: paths, error } = useLoaded(installPathsLoader, available ?? null)
  return { available, paths, hasFailed: error !== undefined }
}
