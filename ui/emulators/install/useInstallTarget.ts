import type { Emulator, Id } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

type InstallPaths = Awaited<ReturnType<typeof ipc.apiEmulator.installPathsGet>>

export interface InstallTarget {
  /** The catalogue's emulator with its package for this computer; missing where there is none. */
  available: Emulator | undefined
  /** Missing until the core process has answered. */
  paths: InstallPaths | undefined
  /** The core process could not tell the install folders. */
  hasFailed: boolean
}

const installPathsLoader = keyedLoaderCreate('Failed to get emulator paths', (emulator: Emulator) =>
  ipc.apiEmulator.installPathsGet(emulator),
)

/** The package of an emulator, and the folders into which it would be installed. */
export function useInstallTarget(emulatorId: Id): InstallTarget {
  const available = useUserEmulatorStore((state) => state.availableEmulators.find(({ id }) => id === emulatorId))
  const { value: paths, error } = useLoaded(installPathsLoader, available ?? null)
  return { available, paths, hasFailed: error !== undefined }
}
