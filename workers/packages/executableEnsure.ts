import { chmod, readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { pathInside } from '../../core/files/folders/pathInside'
import { logger } from '../protocol/logger'

/**
 * Makes an emulator's program executable, which packages made on Windows do not do. The program lies in the install
 * folder, in the subfolder that the catalogue names, or in any other one.
 */
export async function executableEnsure(folder: string, exe: string, subfolder: string | null) {
  if (process.platform === 'win32') return
  const names = [exe, ...(subfolder ? [join(subfolder, exe)] : []), ...(await subfoldersOf(folder, exe))]
  for (const name of names) {
    const path = pathInside(folder, name)
    if (!path || !(await isFile(path))) continue
    try {
      await chmod(path, 0o755)
      logger.info(`chmod +x applied to ${path}`)
    } catch (error) {
      logger.warn(`Failed to chmod +x ${path}: ${(error as Error).message}`)
    }
    return
  }
  logger.warn(`Could not find executable to chmod in ${folder} (exe: ${exe})`)
}

const isFile = (path: string) =>
  stat(path).then(
    (stats) => stats.isFile(),
    () => false,
  )

async function subfoldersOf(folder: string, exe: string): Promise<string[]> {
  const entries = await readdir(folder, { withFileTypes: true })
  return entries.filter((entry) => entry.isDirectory()).map(({ name }) => join(name, exe))
}
