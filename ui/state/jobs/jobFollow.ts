import { jobIdGet } from '../../../common/jobIdGet'
import type { Job, JobRequest } from '../../../common/records'

export interface JobFollowed {
  /** False when the queue holds an equal job already, whose end counts then. */
  isAdded: boolean
  /** Resolves when the job has ended. Rejects when it fails or is skipped, with the reason if there is one. */
  ended: Promise<void>
}

/** Adds a job and follows it to its end, also when that comes before the queue has answered. */
export async function jobFollow(request: JobRequest): Promise<JobFollowed> {
  const id = jobIdGet(request)
  const unsubscribes: (() => void)[] = []
  const unsubscribe = () => {
    for (const end of unsubscribes) end()
  }
  const ended = new Promise<void>((resolve, reject) => {
    const onFailed = (job: Job, reason?: string) => job.id === id && reject(new Error(reason))
    unsubscribes.push(
      ipc.apiJobQueue.onJobCompleted((job) => job.id === id && resolve()),
      ipc.apiJobQueue.onJobFailed(onFailed),
      ipc.apiJobQueue.onJobSkipped(onFailed),
    )
  }).finally(unsubscribe)
  // The caller may await `ended` only later, and until then a failure would count as an unhandled rejection.
  ended.catch(() => undefined)
  try {
    return { isAdded: (await ipc.apiJobQueue.jobAdd(request)) !== null, ended }
  } catch (error) {
    unsubscribe()
    throw error
  }
}

/** Adds a job and resolves when it has ended. Rejects when it fails. */
export const jobRun = async (request: JobRequest): Promise<void> => (await jobFollow(request)).ended
