import { OsType } from '../../../common/enumerations'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { launcherOutsideFind } from '../emulators/launcherResolve'
import { useUserEmulatorStore } from '../emulators/UserEmulatorStore'
import { usePageExists } from '../navigation/usePageExists'

/** Where the in-app emulator plays. */
export const WEB_PLAY_PATH = '/webEmulator/play'

export interface FileLauncher {
  launcher: LauncherDescriptor | null
  /** Why there is no launcher. */
  refusal: string
}

/**
 * Finds what runs a file. As long as the program has no screen for the in-app emulator, that runs nothing, and another
 * installed emulator takes its place.
 */
export function useFileLauncher(): (file: UserFile) => FileLauncher {
  const hasInAppEmulator = usePageExists()(WEB_PLAY_PATH)
  return (file) => {
    const { userEmulators, getLauncherForUserFile } = useUserEmulatorStore.getState()
    const launcher = getLauncherForUserFile(file)
    const isMissing = launcher?.os === OsType.WEB && !hasInAppEmulator
    return {
      launcher: isMissing ? launcherOutsideFind(userEmulators, file.systemCode) : launcher,
      refusal: isMissing
        ? `The in-app emulator cannot start games yet. Install another emulator for ${file.systemCode} to play this one now.`
        : `Install an emulator for ${file.systemCode} from the emulators page first.`,
    }
  }
}
