import type { SystemCodeType } from '../../common/enumerations'
import type { Job } from '../../common/records'
import { formatNumber } from '../kit/format/formatters'
import type { JobProgress } from '../state/jobs/JobQueueStore'
import { jobStatusText } from '../state/jobs/jobTexts'
import { SCAN_JOBS } from '../state/jobs/scanJobs'

/** The progress of the job that scans or matches a system's folders, as text; null when there is none. */
export function folderJobText(
  jobs: Job[],
  jobProgress: Record<string, JobProgress>,
  systemCode: SystemCodeType,
): string | null {
  const job = jobs.find((queued) => queued.systemCode === systemCode && SCAN_JOBS.includes(queued.type))
  if (!job) return null
  const { stage, current, total } = jobProgress[job.id] ?? {}
  const text = jobStatusText(job, stage)
  return current === undefined || total === undefined
    ? text
    : `${text} ${formatNumber(current)} / ${formatNumber(total)}`
}
