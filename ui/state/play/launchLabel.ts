import { JobStatus, JobType } from '../../../common/enumerations'
import type { Job } from '../../../common/records'
import type { JobProgress } from '../jobs/JobQueueStore'

/** While the newest save states of the game arrive, by the stage of that work. */
const PREFLIGHT_LABELS: Readonly<Record<string, string | undefined>> = {
  download: 'Syncing save states...',
  verify: 'Verifying save states...',
}

export const isLaunchJob = ({ type }: Pick<Job, 'type'>): boolean =>
  type === JobType.LAUNCH_PREFLIGHT_STATE || type === JobType.LAUNCH_EXEC

/** How far the launch of a game in the job queue is, for the player; null when the queue holds none. */
export function launchLabel(jobs: Job[], progress: Record<string, JobProgress>): string | null {
  const launchJobs = jobs.filter(isLaunchJob)
  if (launchJobs.length === 0) return null
  const running = launchJobs.find(({ status }) => status === JobStatus.RUNNING)
  // The launch waits for other work, such as a long scan.
  if (!running) return 'Preparing game...'
  if (running.type === JobType.LAUNCH_EXEC) return 'Launching game...'
  return PREFLIGHT_LABELS[progress[running.id]?.stage ?? ''] ?? 'Checking save states...'
}
