import { JobStatus } from '../../../common/enumerations'
import { useJobQueueStore } from './JobQueueStore'
import { jobContextLabel, jobStatusText } from './jobTexts'

/** What is being done just now, as in "Installing Genesis Plus", and how far it is; null when nothing is. */
export function useJobRunning(): { text: string; percent: number } | null {
  const { jobQueueInfo, jobProgress } = useJobQueueStore()
  const job = jobQueueInfo.jobs.find(({ status }) => status === JobStatus.RUNNING)
  if (!job) return null
  const { stage, percent = 0 } = jobProgress[job.id] ?? {}
  return { text: [jobStatusText(job, stage), jobContextLabel(job)].filter(Boolean).join(' '), percent }
}
