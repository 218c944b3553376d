// Reads the release feed, downloads and verifies packages, and prepares them for `ProgramInstall`. `AppUpdates` decides
// when, and listens to the events.
import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import type { AppUpdateInfo } from '../../common/records'
import type { ProgramInstall } from './ProgramInstall'
import { packageDownload } from './packageDownload'
import { type Release, releaseLatestGet } from './releaseFeed'
import { versionCompare } from './versionCompare'

interface UpdaterEvents {
  available: [info: AppUpdateInfo]
  /** The feed has no newer version, or only one that could not start on this computer. */
  missing: []
  progress: [percent: number]
  downloaded: [info: AppUpdateInfo]
  /** Emitted for every failure, besides the rejection of the operation. */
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
    await this.failureEmit(async () => {
      if (!release) throw new Error('There is no newer version to download')
      const folder = join(this.options.updatesFolder, 'package')
      const packagePath = await packageDownload(release.package, folder, (percent) => this.emit('progress', percent))
      await this.install.prepare(packagePath, release.info.version)
    })
    this.emit('downloaded', release!.info)
  }

  private async releaseFind() {
    const found = await this.failureEmit(() => releaseLatestGet(this.options.folderUrl))
    const isNewer = found && versionCompare(found.info.version, this.options.version) > 0
    this.release = isNewer && !this.install.hasFailed(found.info.version) ? found : null
    if (this.release) this.emit('available', this.release.info)
    else this.emit('missing')
  }

  private async failureEmit<Result>(work: () => Promise<Result>): Promise<Result> {
    try {
      return await work()
    } catch (error) {
      this.emit('failed', error as Error)
      throw error
    }
  }
}
