import { JobType } from '../../common/enumerations'
import { serviceContentOrThrow } from '../../common/serviceAnswer'
import type { VantorApi } from '../api/VantorApi'
import type { JobQueueApi } from './JobQueueApi'

/** Adds the jobs that nobody asks for. */
export class JobAutomationApi {
  constructor(
    private readonly jobQueue: Pick<JobQueueApi, 'jobAdd'>,
    private readonly vantor: Pick<VantorApi, 'systemsGet'>,
  ) {}

  /** Run every day: the library follows the disk, also where nothing is scanned. */
  async systemsDeletedGamesCheck(): Promise<void> {
    const { data } = serviceContentOrThrow(await this.vantor.systemsGet())
    for (const systemCode of new Set(data.map(({ code }) => code)))
      this.jobQueue.jobAdd({ type: JobType.USER_FILES_SYNC_DELETED_BY_SYSTEM, systemCode })
  }
}
