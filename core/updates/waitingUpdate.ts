// An update that was downloaded but not installed by "Restart now" waits for the next start. Every start looks here
// before it opens anything, so the code that installs is loaded only when there is something to install.
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { ProgramPaths } from '../system/programPaths'

export const updatesFolderOf = (userDataFolder: string) => join(userDataFolder, 'updates')

export const waitingVersionFileOf = (updatesFolder: string) => join(updatesFolder, 'waiting-version')

/** True when the program must end at once: another process installs the new version and starts it. */
export async function waitingUpdateInstall(
  paths: Pick<ProgramPaths, 'main' | 'program'>,
  userDataFolder: string,
  ownVersion: string,
): Promise<boolean> {
  const updatesFolder = updatesFolderOf(userDataFolder)
  if (!existsSync(waitingVersionFileOf(updatesFolder))) return false
  try {
    const { ProgramInstall } = await import('./ProgramInstall')
    return new ProgramInstall(paths, updatesFolder, console).waitingInstall(ownVersion)
  } catch (error) {
    console.error('The waiting update cannot be installed:', error)
    return false // The installed version starts all the same.
  }
}

/** After a start that failed, as the first of a new version may: the version before it comes back when this one has ended. */
export async function previousVersionRestore(
  paths: Pick<ProgramPaths, 'main' | 'program'>,
  userDataFolder: string,
  ownVersion: string,
): Promise<void> {
  try {
    const { ProgramInstall } = await import('./ProgramInstall')
    new ProgramInstall(paths, updatesFolderOf(userDataFolder), console).startFail(ownVersion)
  } catch (error) {
    console.error('The version before this one cannot come back:', error)
  }
}
