import { createContext, type ReactNode, useContext, useEffect, useMemo } from 'react'
import type { JobQueueInfo } from '../../../common/records'
import { type JobProgress, useJobProgress, useJobQueueInfo, useJobQueueStore } from './JobQueueStore'

export interface JobQueueContextValue {
  jobQueueInfo: JobQueueInfo
  jobProgress: Record<string, JobProgress>
  activityRefresh(): Promise<void>
}

const JobQueueContext = createContext<JobQueueContextValue | null>(null)

export function JobQueueProvider({ children }: { children: ReactNode }) {
  const jobQueueInfo = useJobQueueInfo()
  const jobProgress = useJobProgress()
  const activityRefresh = useJobQueueStore((state) => state.refresh)
  useEffect(() => useJobQueueStore.getState().init(), [])
  const value = useMemo(
    () => ({ jobQueueInfo, jobProgress, activityRefresh }),
    [jobQueueInfo, jobProgress, activityRefresh],
  )
  return <JobQueueContext value={value}>{children}</JobQueueContext>
}

export function useJobQueue(): JobQueueContextValue {
  const value = useContext(JobQueueContext)
  if (!value) throw new Error('useJobQueue must be used within a JobQueueProvider')
  return value
}
