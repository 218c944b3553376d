import { OsType } from '../../../common/enumerations'
import type { LaunchEmulator } from '../../../common/records'
import { isPathInside } from './isPathInside'

/** An emulator that the service holds for this computer, and whose folder is gone. */
export interface EmulatorMissing {
  userEmulator: LaunchEmulator
  /** Vantor had installed it, and can do so again. Others may lie on a disk that is away. */
  isAppManaged: boolean
}

/** A network folder that does not answer must not hold up the library. */
const ANSWER_LIMIT_MS = 2000

export async function emulatorsMissingFind(userEmulators: LaunchEmulator[]): Promise<EmulatorMissing[]> {
  // The in-app emulator looks for its cores in several places.
  const withFolder = userEmulators.filter(({ os, path }) => os !== OsType.WEB && path)
  const areThere = await Promise.all(withFolder.map(({ path }) => isFolderThere(path)))
  const missing = withFolder.filter((_, index) => !areThere[index])
  if (missing.length === 0) return []
  const folder = await appEmulatorsFolderGet()
  return missing.map((userEmulator) => ({
    userEmulator,
    isAppManaged: isPathInside(userEmulator.path, folder, ipc.platform),
  }))
}

/** Where Vantor installs emulators. */
export const appEmulatorsFolderGet = async (): Promise<string> => `${await ipc.apiApp.appPathGet('userData')}/emulators`

const isFolderThere = (path: string): Promise<boolean> =>
  Promise.race([
    ipc.apiFileSystem.folderExists(path),
    new Promise<boolean>((resolve) => setTimeout(() => resolve(true), ANSWER_LIMIT_MS)),
  ])
