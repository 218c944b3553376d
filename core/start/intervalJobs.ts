import type { LoggerApi } from '../logger/LoggerApi'
import type { SchedulerApi } from '../scheduler/SchedulerApi'
import type { AppUpdates } from '../updates/AppUpdates'

const HOUR_SECONDS = 3600
const DAY_SECONDS = 24 * HOUR_SECONDS

interface IntervalParts {
  scheduler: SchedulerApi
  logger: LoggerApi
  updates: AppUpdates
}

/** What the core does again and again while it runs. Each job skips a turn while its last one still runs. */
export function intervalJobsStart({ scheduler, logger, updates }: IntervalParts) {
  const jobs: { id: string; seconds: number; run(): Promise<void> }[] = [
    { id: 'logsPurge', seconds: 15 * DAY_SECONDS, run: async () => logger.logsPurge() },
    { id: 'appUpdateCheck', seconds: HOUR_SECONDS, run: () => updates.appUpdateCheck() },
  ]
  for (const { id, seconds, run } of jobs) {
    const task = scheduler.asyncTaskCreate(id, run)
    const job = scheduler.jobAdd({ seconds, runImmediately: false }, task, { id, preventOverrun: true })
    scheduler.jobStart(job)
  }
}
