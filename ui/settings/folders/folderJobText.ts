import { JobType, type SystemCodeType } from '../../../common/enumerations'
import type { Job } from '../../../common/records'
import { formatNumber } from '../../shell/kit/table/tableTexts'
import type { JobProgress } from '../../shell/stores/JobQueueStore'
import { jobStatusText } from '../../shell/titleBar/jobs/jobTexts'

/** What is being done with the files of a system's folders, and how far it is; null when nothing is. */
export function folderJobText(
  jobs: Job[],
  jobProgress: Record<string, JobProgress>,
  systemCode: SystemCodeType,
): string | null {
  const job = jobs.find(
    (queued) =>
      queued.systemCode === systemCode &&
      (queued.type === JobType.SYSTEM_GAMES_SCAN || queued.type === JobType.SYSTEM_GAMES_MATCH),
  )
  if (!job) return null
  const { stage, percent = 0, current = 0, total = 0 } = jobProgress[job.id] ?? {}
  const text = jobStatusText(job, stage)
  // At both ends the worker tells percents only, in the place of files.
  return percent > 0 && percent < 100 ? `${text} ${formatNumber(current)} / ${formatNumber(total)}` : text
}
