// Temporary files are kept below the program's own data. The system's temporary folder is shared by all users of the
// computer, and a folder that one of them creates there is closed to the others.
import { mkdir, mkdtemp } from 'node:fs/promises'
import { join } from 'node:path'
import { loggerGet } from '../system/LoggerApi'
import { pathRemove } from './heldPaths'

export class TemporaryFolder {
  private readonly path: string
  private cleared: Promise<void> | undefined

  constructor(userDataFolder: string) {
    this.path = join(userDataFolder, 'temporary')
  }

  /** Runs the work with an empty folder, which is deleted afterwards. */
  async use<Result>(work: (folder: string) => Promise<Result>): Promise<Result> {
    await this.clear()
    await mkdir(this.path, { recursive: true, mode: 0o700 })
    const folder = await mkdtemp(join(this.path, 'work-'))
    try {
      return await work(folder)
    } finally {
      await this.remove(folder)
    }
  }

  /** Deletes what a crash has left. Happens once, before the first use. */
  clear(): Promise<void> {
    this.cleared ??= this.remove(this.path)
    return this.cleared
  }

  private async remove(path: string) {
    await pathRemove(path, { recursive: true, force: true }).catch((error: Error) => {
      loggerGet().warn(`Temporary files are left: ${error.message}`)
    })
  }
}
