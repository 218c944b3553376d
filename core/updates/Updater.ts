// Reads the release feed, fetches and verifies packages and gets them ready to be installed. It decides nothing by
// itself: what happens with a found release is up to its listeners.
import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import type { AppUpdateInfo } from '../../common/records'
import type { ProgramInstall } from './ProgramInstall'
import { packageDownload } from './packageDownload'
import { type Release, releaseLatestGet } from './releaseFeed'
import { versionCompare } from './versionCompare'

interface UpdaterEvents {
  available: [info: AppUpdateInfo]
  /** The feed has nothing newer than this program that starts on this computer. */
  missing: []
  progress: [percent: number]
  downloaded: [info: AppUpdateInfo]
  /** Raised for every failure, whether or not somebody waits for the operation. */
  failed: [error: Error]
}

export interface UpdaterOptions {
  /** The folder of the release feed for this build and system. */
  folderUrl: string
  version: string
  updatesFolder: string
}

export class Updater extends EventEmitter<UpdaterEvents> {
  private release: Release | null = null
  private checking: Promise<void> | null = null

  constructor(
    private readonly options: UpdaterOptions,
    private readonly install: Pick<ProgramInstall, 'prepare' | 'hasFailed'>,
  ) {
    super()
  }

  check(): Promise<void> {
    this.checking ??= this.releaseFind().finally(() => {
      this.checking = null
    })
    return this.checking
  }

  async download(): Promise<void> {
    const { release } = this
    await this.failureTell(async () => {
      if (!release) throw new Error('There is no newer version to download')
      const folder = join(this.options.updatesFolder, 'package')
      const packagePath = await packageDownload(release.package, folder, (percent) => this.emit('progress', percent))
      await this.install.prepare(packagePath, release.info.version)
    })
    this.emit('downloaded', release!.info)
  }

  private async releaseFind() {
    const found = await this.failureTell(() => releaseLatestGet(this.options.folderUrl))
    const isNewer = found && versionCompare(found.info.version, this.options.version) > 0
    this.release = isNewer && !this.install.hasFailed(found.info.version) ? found : null
    if (this.release) this.emit('available', this.release.info)
    else this.emit('missing')
  }

  private async failureTell<Result>(work: () => Promise<Result>): Promise<Result> {
    try {
      return await work()
    } catch (error) {
      this.emit('failed', error as Error)
      throw error
    }
  }
}
