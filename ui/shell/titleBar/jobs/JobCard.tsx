/*
 * Shows one job of the queue as a list item with its title, count, progress bar and status line.
 * The job and its progress arrive separately, so a job may have no progress yet. The card then
 * reads queued, draws an empty track in place of the bar and shows 0%.
 */
import { countText } from '../../../../common/countText'
import { JobStatus } from '../../../../common/enumerations'
import type { Job } from '../../../../common/records'
import { formatNumber } from '../../../kit/format/formatters'
import { ProgressBar } from '../../../kit/ProgressBar'
import type { JobProgress } from '../../../state/jobs/JobQueueStore'
import { jobStatusText } from '../../../state/jobs/jobTexts'

interface JobCardProps {
  job: Job
  progress?: JobProgress
  /**
   * When it is undefined, the status line says GLOBAL.
   */
  contextLabel?: string
}

export function JobCard({ job, progress, contextLabel }: JobCardProps) {
  // The count needs both numbers. They are compared with undefined and not tested for truth, so a
  // job at 0 of 12 shows its count instead of queued.
  const { current, total } = progress ?? {}
  // Decides about the spinning ring alone; the count and the bar go by progress.
  const isRunning = job.status === JobStatus.RUNNING
  return (
    <li className="flex flex-col gap-2.5 rounded-lg border border-elevated bg-base px-4 py-3.5">
      <div className="flex items-center gap-3">
        <span
          className={`size-4 shrink-0 rounded-full border-2 ${isRunning ? 'animate-spin border-amber-500/25 border-t-amber-500' : 'border-muted'}`}
        />
        <span className="min-w-0 flex-1 truncate font-medium text-bright text-sm" title={job.titlePending}>
          {job.titlePending}
        </span>
        <span className="shrink-0 text-steel text-xs tabular-nums">
          {current !== undefined && total !== undefined ? (
            <>
              <span className="font-semibold text-accent">{formatNumber(current)}</span> / {countText(total, 'game')}
            </>
          ) : (
            'queued'
          )}
        </span>
      </div>
      {progress ? (
        <ProgressBar label={job.titlePending} value={progress.percent} size="sm" trackClassName="bg-elevated!" />
      ) : (
        <div className="h-1.5 rounded-full border border-elevated" />
      )}
      <div className="flex justify-between gap-4 font-semibold text-2xs text-steel uppercase tracking-wider">
        <span className="truncate">
          {jobStatusText(job, progress?.stage)} · {contextLabel ?? 'GLOBAL'}
        </span>
        <span className="tabular-nums">{Math.round(progress?.percent ?? 0)}%</span>
      </div>
    </li>
  )
}
