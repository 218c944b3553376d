import { Bell } from 'lucide-react'
import { useId, useRef, useState } from 'react'
import { isDialogOpen } from '../../../input/topLayers'
import { useTopLayer } from '../../../input/useTopLayer'
import { useJobQueue } from '../../../state/jobs/JobQueueProvider'
import { jobContextLabel } from '../../../state/jobs/jobTexts'
import { useLayout } from '../../../state/preferences/LayoutProvider'
import { JobCard } from './JobCard'

const CARDS_MAX = 2

/** A bell while the core has nothing to do, else the number of its jobs, with the first of them in a panel. */
export function JobQueueIndicator() {
  const { numJobs, isRunning } = useJobQueue().jobQueueInfo
  return (
    <div className="flex size-10 shrink-0 items-center justify-center">
      {isRunning || numJobs > 0 ? <ActiveQueue /> : <Bell size={20} strokeWidth={1.75} aria-hidden />}
    </div>
  )
}

/**
 * Mounted when the queue gets its first job, and unmounted when it is empty: the panel opens by itself once in between.
 */
function ActiveQueue() {
  const { jobQueueInfo, jobProgress } = useJobQueue()
  const { numJobs, jobs } = jobQueueInfo
  // Under a dialog nobody would see it, and it would take the dialog's Escape key. Screens with a minimal title bar show
  // their jobs themselves.
  const { titleBarMode } = useLayout()
  const [isOpen, setIsOpen] = useState(() => titleBarMode === 'default' && !isDialogOpen())
  const ref = useRef<HTMLDivElement>(null)
  const id = useId()
  const moreCount = numJobs - CARDS_MAX

  useTopLayer([ref], isOpen, () => setIsOpen(false), 'panel')

  return (
    <div ref={ref} className="relative">
      <button
        id={`${id}-button`}
        type="button"
        aria-haspopup="true"
        aria-expanded={isOpen}
        aria-controls={`${id}-panel`}
        className="relative flex size-[38px] items-center justify-center rounded-full font-bold text-bright text-compact tabular-nums transition-colors hover:bg-elevated"
        onClick={() => setIsOpen(!isOpen)}
      >
        <span className="absolute inset-0 animate-spin rounded-full border-2 border-amber-500/20 border-t-amber-500 [animation-duration:900ms]" />
        <span className="sr-only">Jobs: </span>
        {numJobs}
      </button>
      <section
        id={`${id}-panel`}
        aria-labelledby={`${id}-button`}
        className={`absolute top-full right-0 mt-5 w-[32rem] origin-top-right rounded-xl border border-elevated bg-menus p-3 shadow-floating transition-all duration-100 [app-region:no-drag] ${isOpen ? '' : 'pointer-events-none invisible scale-95 opacity-0'}`}
      >
        <ul className="flex flex-col gap-2">
          {jobs.slice(0, CARDS_MAX).map((job) => (
            <JobCard key={job.id} job={job} progress={jobProgress[job.id]} contextLabel={jobContextLabel(job)} />
          ))}
        </ul>
        <div className="mt-2 flex items-center justify-between pl-1 text-steel text-xs">
          <span>{moreCount > 0 ? `+${moreCount} more in queue` : '\u00a0'}</span>
          <button
            type="button"
            className="rounded-md px-3 py-1.5 font-medium text-primary transition-colors hover:bg-elevated hover:text-bright"
            onClick={() => setIsOpen(false)}
          >
            Close
          </button>
        </div>
      </section>
    </div>
  )
}
