import { constants } from 'node:fs'
import { cp, readdir } from 'node:fs/promises'
import { join, relative } from 'node:path'
import { isPathBelow } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'

/**
 * Copies the folders of saves and states that lie in an emulator's folder, which is about to be deleted. The cloud may
 * lack some: of games that are not in the library, or that were played on another computer, too.
 */
export async function savesKeep(emulatorFolder: string, saveFolders: Iterable<string>, keptFolder: string) {
  const time = new Date().toISOString().replace(/[:.]/g, '-')
  for (const folder of new Set(saveFolders)) {
    const isFilled = isPathBelow(emulatorFolder, folder) && (await readdir(folder).catch(() => [])).length
    if (!isFilled) continue
    const target = join(keptFolder, time, relative(emulatorFolder, folder))
    // Where the file system can share data between files (reflinks), the copy takes no time and no room.
    await cp(folder, target, { recursive: true, mode: constants.COPYFILE_FICLONE })
    loggerGet().info(`[SaveSync] what lay in ${folder} is kept in ${target}`)
  }
}
