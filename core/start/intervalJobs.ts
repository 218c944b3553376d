import type { LoggerApi } from '../logger/LoggerApi'
import type { SchedulerApi } from '../scheduler/SchedulerApi'

const DAY_SECONDS = 86_400

/** What the core does again and again while it runs. Each job skips a turn while its last one still runs. */
export function intervalJobsStart(scheduler: SchedulerApi, logger: LoggerApi) {
  const jobs: { id: string; seconds: number; run(): Promise<void> }[] = [
    { id: 'logsPurge', seconds: 15 * DAY_SECONDS, run: async () => logger.logsPurge() },
  ]
  for (const { id, seconds, run } of jobs) {
    const task = scheduler.asyncTaskCreate(id, run)
    const job = scheduler.jobAdd({ seconds, runImmediately: false }, task, { id, preventOverrun: true })
    scheduler.jobStart(job)
  }
}
