import { JobType } from '../../common/enumerations'
import { serviceContentOrThrow } from '../../common/serviceAnswer'
import type { VantorApi } from '../api/VantorApi'
import type { JobQueueApi } from './JobQueueApi'

/** Adds jobs at fixed times, without the player asking for them. */
export class JobAutomationApi {
  constructor(
    private readonly jobQueue: Pick<JobQueueApi, 'jobAdd'>,
    private readonly vantor: Pick<VantorApi, 'systemsGet'>,
  ) {}

  /** Runs every day, so that deleted files leave the library even if the player never scans. */
  async systemsDeletedGamesCheck(): Promise<void> {
    const { data } = serviceContentOrThrow(await this.vantor.systemsGet())
    for (const systemCode of new Set(data.map(({ code }) => code)))
      this.jobQueue.jobAdd({ type: JobType.USER_FILES_SYNC_DELETED_BY_SYSTEM, systemCode })
  }
}
