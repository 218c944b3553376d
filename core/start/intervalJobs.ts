import type { JobAutomationApi } from '../jobs/JobAutomationApi'
import type { JobQueueApi } from '../jobs/JobQueueApi'
import type { LoggerApi } from '../system/LoggerApi'
import type { SchedulerApi } from '../system/SchedulerApi'
import type { AppUpdates } from '../updates/AppUpdates'

const HOUR_SECONDS = 3600
const DAY_SECONDS = 24 * HOUR_SECONDS

interface IntervalParts {
  scheduler: SchedulerApi
  jobQueue: JobQueueApi
  jobAutomation: JobAutomationApi
  logger: LoggerApi
  updates: AppUpdates
}

/** Starts the core's periodic jobs. A job whose last run has not ended yet skips its turn. */
export function intervalJobsStart({ scheduler, jobQueue, jobAutomation, logger, updates }: IntervalParts) {
  const jobs: { id: string; seconds: number; runImmediately?: boolean; run(): Promise<void> }[] = [
    { id: 'queueProcess', seconds: 60, runImmediately: true, run: () => jobQueue.queueProcess() },
    { id: 'gamesDeleteCheck', seconds: DAY_SECONDS, run: () => jobAutomation.systemsDeletedGamesCheck() },
    { id: 'logsPurge', seconds: 15 * DAY_SECONDS, run: async () => logger.logsPurge() },
    { id: 'appUpdateCheck', seconds: HOUR_SECONDS, run: () => updates.appUpdateCheck() },
  ]
  for (const { id, seconds, runImmediately = false, run } of jobs) {
    const task = scheduler.asyncTaskCreate(id, run)
    const job = scheduler.jobAdd({ seconds, runImmediately }, task, { id, preventOverrun: true })
    scheduler.jobStart(job)
  }
}
